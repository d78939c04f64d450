#include <cstdint>
#include <cstring>

#include "base/check.h"
#include "platform/codepage.h"
#include "platform/exchange.h"
#include "platform/x11/contents.h"

// What other programs put on the clipboard or drop: text and lists of files in each of their forms, and
// blocks that claim to be such a list.

static bool isEachLocal(const std::string& paths) {
    bool isLocal = true;
    for (std::size_t start = 0; start < paths.size(); start = paths.find('\0', start) + 1) {
        isLocal &= paths[start] == '/';
        check(paths[start] == '/' || paths.find("://", start) < paths.find('\0', start));
    }
    return isLocal;
}

static void tryForm(const ContentForm& form, const std::string& theirs) {
    const std::string ours = form.decode(theirs);
    if (form.content == Content::files) {
        check(ours.empty() || ours.back() == '\0');
        // Only files of this machine are given to other programs.
        if (isEachLocal(ours)) check(form.decode(form.encode(ours)) == ours);
    } else {
        for (std::size_t line = ours.find('\n'); line != ours.npos; line = ours.find('\n', line + 1))
            check(line > 0 && ours[line - 1] == '\r');
    }
}

static void tryBlock(const std::string& bytes) {
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    std::memcpy(GlobalLock(block), bytes.data(), bytes.size());
    const UINT count = DragQueryFileA(block, 0xFFFFFFFF, nullptr, 0);
    for (UINT i = 0; i < count; ++i) {
        std::string path(DragQueryFileA(block, i, nullptr, 0) + 1, 'x');
        check(DragQueryFileA(block, i, path.data(), UINT(path.size())) == path.size() - 1);
        check(std::strlen(path.c_str()) == path.size() - 1);
    }
    GlobalFree(block);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string bytes(reinterpret_cast<const char*>(data), size);
    for (const ContentForm& form : contentForms) tryForm(form, bytes);
    tryBlock(bytes);
    check(fromUtf8(toUtf8(bytes)) == bytes);
    return 0;
}
