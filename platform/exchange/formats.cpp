/*
 * Numbers the clipboard formats that are registered by name, and reads the path lists of CF_HDROP
 * blocks. A format's number is 0xC000 plus the place of its name in one list for the whole
 * process, so names must never be removed or reordered. Both readers of dropped files rest on
 * pathsOf, whose views point into the block and must be copied before it changes or goes.
 */
#include <algorithm>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

#include "platform/exchange.h"

static constexpr UINT firstRegistered = 0xC000, lastRegistered = 0xFFFF;

static std::vector<std::string>& registeredNames() {
    static auto* names = new std::vector<std::string>;
    return *names;
}

UINT RegisterClipboardFormatA(const char* name) {
    auto& names = registeredNames();
    if (!name || !*name || names.size() > lastRegistered - firstRegistered) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    auto found = std::find(names.begin(), names.end(), name);
    // Worked out before the name is added, since adding may invalidate `found`. The third new name
    // gets 0xC002, and so does each later call with that name.
    UINT format = firstRegistered + static_cast<UINT>(found - names.begin());
    if (found == names.end()) names.emplace_back(name);
    return format;
}

int GetClipboardFormatNameA(UINT format, char* buffer, int size) {
    auto& names = registeredNames();
    // Done before the checks, so that a failed call leaves an empty string.
    if (size > 0) *buffer = 0;
    if (format < firstRegistered || format - firstRegistered >= names.size() || size <= 0) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    std::size_t copied = names[format - firstRegistered].copy(buffer, size - 1);
    buffer[copied] = 0;
    return static_cast<int>(copied);
}

// The paths in a CF_HDROP block; none when the block is no such list. A list that is cut short gives the
// paths that are complete.
static std::vector<std::string_view> pathsOf(HGLOBAL files) {
    auto* bytes = static_cast<const char*>(GlobalLock(files));
    std::size_t size = GlobalSize(files);
    DROPFILES header;
    if (!bytes || size < sizeof header) return {};
    std::memcpy(&header, bytes, sizeof header);
    // An offset beyond the block would make the subtraction below wrap around to a huge size.
    if (header.fWide || header.pFiles > size) return {};

    std::vector<std::string_view> paths;
    std::string_view rest(bytes + header.pFiles, size - header.pFiles);
    // An empty string ends the list, and so does a missing zero: "a\0bc\0\0" gives "a" and "bc",
    // but "a\0bc" only "a".
    for (std::size_t end; (end = rest.find('\0')) != rest.npos && end > 0; rest.remove_prefix(end + 1))
        paths.push_back(rest.substr(0, end));
    return paths;
}

std::vector<std::string> listDroppedFiles(HGLOBAL files) {
    const auto paths = pathsOf(files);
    return {paths.begin(), paths.end()};
}

UINT DragQueryFileA(HGLOBAL files, UINT index, char* buffer, UINT size) {
    auto paths = pathsOf(files);
    if (index == 0xFFFFFFFF) return static_cast<UINT>(paths.size());
    if (index >= paths.size()) return 0;
    // The length leaves out the closing zero, so the caller's buffer needs one byte more.
    if (!buffer) return static_cast<UINT>(paths[index].size());
    if (!size) return 0;
    std::size_t copied = paths[index].copy(buffer, size - 1);
    buffer[copied] = 0;
    return static_cast<UINT>(copied);
}
