// The tools that run until they are finished or cancelled.
#include <algorithm>

#include "demo/data/office.h"

namespace sample {
namespace {

// A reply each second. The last row also carries the state of the whole.
void ping(const nv::message& arguments, unsigned seconds, nv::message& fields) {
    const unsigned wanted = arguments.getU32(17) ? arguments.getU32(17) : noID; // packets
    const unsigned count = std::min(seconds + 1, wanted);
    vector<nv::bytes> rows(count);
    for (unsigned i = 0; i < count; ++i) {
        nv::message row;
        row.setU32(STD_ID, i + 1);
        row.setU32(1, arguments.getU32(1)); // host
        row.setU32(3, arguments.getU32(3, 56));
        row.setU32(4, 10 + i % 5); // milliseconds
        row.setU32(5, 64);
        row.setU32(15, i);
        if (i + 1 == count) {
            row.setU32(100, 10);
            row.setU32(101, 10 + std::min(i, 4u) / 2);
            row.setU32(102, 10 + std::min(i, 4u));
            row.setU32(103, 0); // lost
        }
        row.flatten(rows[i]);
    }
    fields.setMessageArray(STD_OBJS, rows);
    if (count == wanted) fields.setBool(STD_FINISHED, true);
}

// Runs for ten seconds.
void testBandwidth(const nv::message&, unsigned seconds, nv::message& fields) {
    constexpr unsigned running = 5, done = 8;
    const unsigned long long rate = 90000000 + seconds * 1000000;
    fields.setU64Array(11, {rate});
    fields.setU64(62, rate);
    fields.setU64(63, rate);
    fields.setU32(72, 0); // lost packets
    fields.setU32(20, seconds < 10 ? running : done);
    if (seconds >= 10) fields.setBool(STD_FINISHED, true);
}

} // namespace

void addTools(DemoRouter& router) {
    router.tools.push_back({{22}, CMD_START, CMD_GETALL, CMD_CANCEL, ping});
    router.tools.push_back({{29}, CMD_START, CMD_POLL, CMD_CANCEL, testBandwidth});
    router.tools.push_back({{29}, 2, 1, 3, testBandwidth});
}

} // namespace sample
