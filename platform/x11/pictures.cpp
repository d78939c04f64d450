/*
 * Makes surfaces to draw on and copies areas of them to X drawables. A new surface lies in shared
 * memory if the server can attach it and has once proved to see the same bytes; otherwise it is an
 * ordinary surface. Showing chooses the way by the surface's own type, not by the current state of
 * sharing. One refused attachment or failed proof ends sharing for all later surfaces. Shared
 * surfaces keep a reference to the connection, which must outlive them.
 */
#include "platform/x11/pictures.h"

#include <sys/ipc.h>
#include <sys/shm.h>
#include <xcb/shm.h>

#include <algorithm>
#include <cstring>
#include <random>

namespace {

constexpr int depth = 24;

// A surface in shared memory, which the server reads directly.
class SharedSurface : public Surface {
public:
    SharedSurface(Connection& connection, int width, int height, void* memory, xcb_shm_seg_t segment)
        : Surface(width, height, static_cast<std::uint32_t*>(memory)), segment(segment),
          connection(connection) {}
    // Ends both attachments, the server's and ours. The segment was marked for removal when it was
    // made, so the memory goes with the last of them.
    ~SharedSurface() override {
        xcb_shm_detach(connection.xcb, segment);
        shmdt(pixels);
    }

    const xcb_shm_seg_t segment;

private:
    Connection& connection;
};

} // namespace

Pictures::Pictures(Connection& connection) : connection(connection), shares(connection.has(&xcb_shm_id)) {}

std::unique_ptr<Surface> Pictures::create(int width, int height) {
    std::size_t size = std::size_t(width) * height * sizeof(std::uint32_t);
    // shmget refuses a size of zero, so an empty surface takes the same way out as a failure.
    int memory = shares && size ? shmget(IPC_PRIVATE, size, IPC_CREAT | 0600) : -1;
    if (memory < 0) return std::make_unique<Surface>(width, height);

    // If this fails, the && below stops before the server is asked: `shares` stays true, and the
    // next surface tries again.
    void* address = shmat(memory, nullptr, 0);
    xcb_shm_seg_t segment = xcb_generate_id(connection.xcb);
    // A server on another machine refuses to attach; `shares` then turns false, and we don't try again.
    bool attached = address != reinterpret_cast<void*>(-1) &&
                    (shares = connection.succeeds(xcb_shm_attach_checked(
                         connection.xcb, segment, static_cast<std::uint32_t>(memory), true)));
    // This waits for the server's answer, as some systems let nobody attach a marked segment. It
    // also runs after a failure, or the segment would outlive the program.
    shmctl(memory, IPC_RMID, nullptr); // the memory is freed when its last user detaches
    if (attached) {
        auto surface = std::make_unique<SharedSurface>(connection, width, height, address, segment);
        // Only the first shared surface is tested. If the test fails, leaving this block destroys
        // the surface, which detaches it, and an ordinary one is returned below.
        shares = isProven = isProven || isSeen(*surface);
        if (shares) return surface;
    } else if (address != reinterpret_cast<void*>(-1)) {
        shmdt(address);
    }
    return std::make_unique<Surface>(width, height);
}

// Whether the server sees what we write there. In a container it may know another program's memory under the
// number of ours, and attach that.
bool Pictures::isSeen(Surface& surface) {
    const xcb_pixmap_t copy = xcb_generate_id(connection.xcb);
    xcb_create_pixmap(connection.xcb, depth, copy, connection.root, 1, 1);
    // 24 random bits, as the fourth byte of a pixel carries no colour at this depth.
    const std::uint32_t mark = std::random_device()() & 0xFFFFFF;
    surface.pixels[0] = mark;
    show(copy, surface, Region(RECT{0, 0, 1, 1}));
    auto seen = connection.answer(
        xcb_get_image_reply, xcb_get_image(connection.xcb, XCB_IMAGE_FORMAT_Z_PIXMAP, copy, 0, 0, 1, 1, ~0u));
    xcb_free_pixmap(connection.xcb, copy);
    // The reply shows that the server has already read the pixel, so it can go back to zero, which
    // new shared memory holds.
    surface.pixels[0] = 0;
    // Differs from the mark in every bit, so a missing or short reply counts as not seen.
    std::uint32_t pixel = ~mark;
    if (seen && xcb_get_image_data_length(seen.get()) >= int(sizeof pixel))
        std::memcpy(&pixel, xcb_get_image_data(seen.get()), sizeof pixel);
    return (pixel & 0xFFFFFF) == mark;
}

void Pictures::show(xcb_drawable_t window, const Surface& surface, const Region& area) {
    if (!context) {
        // One context serves every drawable, even after the one it was made with is gone: X asks
        // only for the same root and depth.
        context = xcb_generate_id(connection.xcb);
        const std::uint32_t noExposures = 0;
        xcb_create_gc(connection.xcb, context, window, XCB_GC_GRAPHICS_EXPOSURES, &noExposures);
    }
    Region inside = area;
    // Keeps the rows read below, and the unsigned source coordinates, within the surface.
    inside.intersect(RECT{0, 0, surface.width, surface.height});
    auto* shared = dynamic_cast<const SharedSurface*>(&surface);
    for (auto& box : inside.rectangles()) {
        if (!shared) {
            send(window, surface, box);
            continue;
        }
        auto width = static_cast<std::uint16_t>(box.x2 - box.x1),
             height = static_cast<std::uint16_t>(box.y2 - box.y1);
        auto x = static_cast<std::int16_t>(box.x1), y = static_cast<std::int16_t>(box.y1);
        xcb_shm_put_image(connection.xcb, window, context, static_cast<std::uint16_t>(surface.width),
                          static_cast<std::uint16_t>(surface.height), static_cast<std::uint16_t>(x),
                          static_cast<std::uint16_t>(y), width, height, x, y, depth,
                          XCB_IMAGE_FORMAT_Z_PIXMAP, false, shared->segment, 0);
    }
}

// Sends as many rows at a time as one request may hold.
void Pictures::send(xcb_window_t window, const Surface& surface, const pixman_box32_t& box) {
    const std::size_t width = box.x2 - box.x1;
    // The limit counts units of four bytes, and a pixel is one unit, so this is a number of
    // pixels. Taking off the header's bytes as if they were units leaves some room to spare.
    const std::size_t most = xcb_get_maximum_request_length(connection.xcb) - sizeof(xcb_put_image_request_t);
    // With a limit of 65535 units and a header of 24 bytes, 65511 pixels remain: 65 rows at a
    // width of 1000.
    const int rows = static_cast<int>(std::max<std::size_t>(1, std::min<std::size_t>(most / width, 4096)));
    std::vector<std::uint32_t> pixels;
    for (int top = box.y1; top < box.y2; top += rows) {
        const int bottom = std::min(top + rows, box.y2);
        pixels.clear();
        // The request takes rows without gaps, so only the box's part of each row is copied.
        for (int y = top; y < bottom; ++y)
            pixels.insert(pixels.end(), surface.row(y) + box.x1, surface.row(y) + box.x2);
        xcb_put_image(connection.xcb, XCB_IMAGE_FORMAT_Z_PIXMAP, window, context,
                      static_cast<std::uint16_t>(width), static_cast<std::uint16_t>(bottom - top),
                      static_cast<std::int16_t>(box.x1), static_cast<std::int16_t>(top), 0, depth,
                      static_cast<std::uint32_t>(pixels.size() * 4),
                      reinterpret_cast<const std::uint8_t*>(pixels.data()));
    }
}
