#include <algorithm>
#include <map>
#include <unordered_map>

#include "platform/testing.h"
#include "platform/windows/window.h"

namespace {

// Never destroyed: static objects of the library release windows while the process ends.
std::unordered_map<HWND, std::unique_ptr<Window>>& windows() {
    static auto& windows = *new std::unordered_map<HWND, std::unique_ptr<Window>>;
    return windows;
}

std::map<std::string, std::unique_ptr<WindowClass>>& classes() {
    static auto& classes = *new std::map<std::string, std::unique_ptr<WindowClass>>;
    return classes;
}

void removeFromParent(Window& window) { std::erase(window.parent->children, &window); }

// Forgets the window without another message.
void forget(Window& window) {
    const HWND handle = window.handle;
    killTimersOf(handle);
    dropMessagesOf(handle);
    removeFromParent(window);
    windows().erase(handle);
}

void destroyOwned(HWND owner) {
    for (;;) {
        auto& tops = desktopRoot().children;
        auto owned = std::find_if(tops.begin(), tops.end(), [&](Window* top) { return top->owner == owner; });
        if (owned == tops.end()) return;
        DestroyWindow((*owned)->handle);
    }
}

std::vector<HWND> handlesOf(const std::vector<Window*>& windows) {
    std::vector<HWND> handles;
    for (Window* window : windows) handles.push_back(window->handle);
    return handles;
}

// First the window, then its children from the top down, while all of them still exist.
void tellDestruction(HWND handle) {
    SendMessageA(handle, WM_DESTROY, 0, 0);
    Window* window = findWindow(handle);
    if (!window) return;
    for (HWND child : handlesOf(window->children)) tellDestruction(child);
}

// The children go before their parent.
void removeTree(HWND handle) {
    Window* window = findWindow(handle);
    if (!window) return;
    for (HWND child : handlesOf(window->children)) removeTree(child);
    SendMessageA(handle, WM_NCDESTROY, 0, 0);
    if ((window = findWindow(handle))) forget(*window);
}

} // namespace

Window* findWindow(HWND handle) {
    auto found = windows().find(handle);
    if (found != windows().end()) return found->second.get();
    SetLastError(ERROR_INVALID_WINDOW_HANDLE);
    return nullptr;
}

Window& desktopRoot() {
    static auto& root = *new Window;
    return root;
}

WORD RegisterClassA(const WNDCLASSA* description) {
    auto& known = classes()[description->lpszClassName];
    if (known) {
        SetLastError(ERROR_CLASS_ALREADY_EXISTS);
        return 0;
    }
    known = std::make_unique<WindowClass>(WindowClass{description->lpszClassName, description->style,
                                                      description->lpfnWndProc, description->hIcon,
                                                      description->hCursor, description->hbrBackground});
    return static_cast<WORD>(0xC000 + classes().size());
}

HWND CreateWindowExA(DWORD exStyle, const char* className, const char* text, DWORD style, int x, int y,
                     int width, int height, HWND parentOrOwner, HMENU menuOrId, HMODULE module,
                     void* parameter) {
    if (testdesk::takeFailure("CreateWindowExA")) return 0;
    auto kind = classes().find(className);
    if (kind == classes().end()) {
        SetLastError(ERROR_CANNOT_FIND_WND_CLASS);
        return 0;
    }
    Window* parent = parentOrOwner ? findWindow(parentOrOwner) : nullptr;
    if (!parent && (parentOrOwner || (style & WS_CHILD))) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return 0;
    }

    const HWND handle = display().newWindowNumber();
    auto& window = *(windows()[handle] = std::make_unique<Window>());
    window.handle = handle;
    window.kind = kind->second.get();
    window.procedure = window.kind->procedure;
    window.style = style & ~WS_VISIBLE;
    window.exStyle = exStyle;
    window.parent = window.isTop() ? &desktopRoot() : parent;
    if (window.isTop())
        window.owner = parentOrOwner;
    else
        window.id = menuOrId;
    window.parent->children.insert(window.parent->children.begin(), &window);

    CREATESTRUCTA creation{
        parameter,        module,    menuOrId, parentOrOwner, height, width, y, x, static_cast<LONG>(style),
        text ? text : "", className, exStyle};
    const bool made = SendMessageA(handle, WM_NCCREATE, 0, reinterpret_cast<LPARAM>(&creation)) != 0 &&
                      SendMessageA(handle, WM_CREATE, 0, reinterpret_cast<LPARAM>(&creation)) != -1;
    Window* still = findWindow(handle);
    if (made && still) return handle;
    if (still) forget(*still);
    return 0;
}

BOOL DestroyWindow(HWND handle) {
    if (!findWindow(handle)) return false;
    destroyOwned(handle);
    tellDestruction(handle);
    removeTree(handle);
    return true;
}

BOOL IsWindow(HWND window) { return windows().contains(window); }
