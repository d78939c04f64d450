/*
 * Moves plain text between strings and the Windows clipboard. Each function opens the clipboard
 * for the given window and closes it before returning, since other programs can't open it
 * meanwhile.
 */
#include "wtk/exchange/clipboardtext.h"

#include <algorithm>
#include <cstring>

#include "platform/codepage.h"
#include "platform/exchange.h"
#include "wtk/window/iwindow.h"

static HGLOBAL createBlock(const string& text) {
    // One byte more for the NUL that ends CF_TEXT.
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE | GMEM_DDESHARE, text.size() + 1);
    void* bytes = block ? GlobalLock(block) : nullptr;
    if (!bytes) return 0;
    std::memcpy(bytes, text.c_str(), text.size() + 1);
    GlobalUnlock(block);
    return block;
}

bool copyText(IWindow* window, const string& text) {
    if (text.empty() || !OpenClipboard(window->getHandle())) return false;
    const HGLOBAL block = createBlock(text);
    // The block comes first, so that running out of memory doesn't empty the clipboard. Once
    // SetClipboardData succeeds the system owns the block; otherwise it is still ours to free.
    const bool copied = block && EmptyClipboard() && SetClipboardData(CF_TEXT, block);
    if (block && !copied) GlobalFree(block);
    CloseClipboard();
    return copied;
}

bool pasteText(IWindow* window, string& text) {
    if (!pasteMarkedText(window, text)) return false;
    std::replace(text.begin(), text.end(), missingLetter, '?');
    return true;
}

bool pasteMarkedText(IWindow* window, string& text) {
    if (!OpenClipboard(window->getHandle())) return false;
    const HGLOBAL block = GetClipboardData(CF_MARKEDTEXT);
    const auto* bytes = block ? static_cast<const char*>(GlobalLock(block)) : nullptr;
    if (bytes) {
        // The search for the NUL stops at the block's end, as another program may have left it
        // out: 8 bytes holding "abc" and a NUL give 3 characters, 8 bytes without a NUL give all
        // 8.
        text = string(bytes, unsigned(strnlen(bytes, GlobalSize(block))));
        GlobalUnlock(block);
    }
    CloseClipboard();
    return bytes;
}
