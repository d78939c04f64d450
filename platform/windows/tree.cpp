/*
 * Holds the windows and their classes, and creates, destroys and answers questions about windows.
 * The table owns each Window by its handle; parents and children point to each other directly, so
 * forget must unlink a window before freeing it. DestroyWindow first destroys the owned windows,
 * then sends WM_DESTROY down the tree, and last removes the tree from the children upwards.
 * Messages in between may destroy anything, so the code carries handles across them and looks
 * windows up again.
 */
#include <algorithm>
#include <map>
#include <unordered_map>

#include "platform/edit/edit.h"
#include "platform/testing.h"
#include "platform/windows/window.h"

namespace {

// Never destroyed: static objects of the library release windows while the process ends.
std::unordered_map<HWND, std::unique_ptr<Window>>& windows() {
    static auto& windows = *new std::unordered_map<HWND, std::unique_ptr<Window>>;
    return windows;
}

using Classes = std::map<std::string, std::unique_ptr<WindowClass>>;

bool add(Classes& classes, const WNDCLASSA& kind) {
    // The lookup makes an empty entry for a new name, which is filled below. A known name keeps
    // its first class, so pointers that windows hold to it stay good.
    auto& known = classes[kind.lpszClassName];
    if (known) return false;
    known = std::make_unique<WindowClass>(WindowClass{kind.lpszClassName, kind.style, kind.lpfnWndProc,
                                                      kind.hIcon, kind.hCursor, kind.hbrBackground});
    return true;
}

Classes& classes() {
    static auto& classes = *new Classes;
    // The edit class is put in on first use, so a program finds it without registering it and
    // can't register another by that name.
    if (classes.empty()) add(classes, Edit::windowClass());
    return classes;
}

// Destroys the top windows that are owned by this window or by a child within it. They go before their owner.
void destroyOwned(HWND owner) {
    // Searches anew each time, because destroying a window sends messages that can change the
    // list. Windows already ending are passed over: DestroyWindow returns at once for them, and
    // the loop would find them for ever.
    for (;;) {
        auto& tops = desktopRoot().children;
        auto owned = std::find_if(tops.begin(), tops.end(),
                                  [&](Window* top) { return isWithin(top->owner, owner) && !top->isEnding; });
        if (owned == tops.end()) return;
        DestroyWindow((*owned)->handle);
    }
}

// Needed early because forget and removeTree call each other.
void removeTree(HWND handle);

// Removes the window without another message to it. Children and owned windows that were created during its
// destruction are destroyed too.
void forget(HWND handle) {
    destroyOwned(handle);
    Window* window = findWindow(handle);
    while (window && !window->children.empty()) {
        // removeTree ends in forget for the child, which takes it off this list, so the loop comes
        // to an end.
        removeTree(window->children.front()->handle);
        window = findWindow(handle);
    }
    if (!window) return;
    killTimersOf(handle);
    dropMessagesOf(handle);
    forgetFocusOf(handle);
    // Hiding it through rearrange exposes what it covered in its parent. This must happen while
    // the window still has its parent and its place in the list.
    rearrange(*window, [&] { window->style &= ~WS_VISIBLE; });
    if (window->onDisplay) display().destroy(handle);
    // The list holds plain pointers, so the window must leave it before the next line frees the
    // record.
    std::erase(window->parent->children, window);
    windows().erase(handle);
}

// Copies handles out, so that a walk survives messages that change the list or destroy windows in
// it.
std::vector<HWND> handlesOf(const std::vector<Window*>& windows) {
    std::vector<HWND> handles;
    for (Window* window : windows) handles.push_back(window->handle);
    return handles;
}

// Sends WM_DESTROY to the window, then to its children from the top down, while all of them still exist.
void tellDestruction(HWND handle) {
    SendMessageA(handle, WM_DESTROY, 0, 0);
    // The procedure may have destroyed the window while it handled the message.
    Window* window = findWindow(handle);
    if (!window) return;
    for (HWND child : handlesOf(window->children)) tellDestruction(child);
}

// Sends WM_NCDESTROY and removes the windows, the children before their parent.
void removeTree(HWND handle) {
    Window* window = findWindow(handle);
    if (!window) return;
    for (HWND child : handlesOf(window->children)) removeTree(child);
    SendMessageA(handle, WM_NCDESTROY, 0, 0);
    forget(handle);
}

// The size counts the closing zero: "Hello" into 4 bytes gives "Hel" and returns 3. With a size of
// 0 or less nothing is written.
int copyText(const std::string& text, char* buffer, int size) {
    if (size <= 0) return 0;
    const std::size_t length = std::min(text.size(), static_cast<std::size_t>(size - 1));
    std::copy_n(text.data(), length, buffer);
    buffer[length] = 0;
    return static_cast<int>(length);
}

} // namespace

Window* findWindow(HWND handle) {
    auto found = windows().find(handle);
    if (found != windows().end()) return found->second.get();
    SetLastError(ERROR_INVALID_WINDOW_HANDLE);
    return nullptr;
}

// The root isn't in the table, so findWindow doesn't find it. Its handle stays 0, and it serves
// only as the parent of the top windows.
Window& desktopRoot() {
    static auto& root = *new Window;
    return root;
}

const Window& topOf(const Window& window) { return window.isTop() ? window : topOf(*window.parent); }

Window& topOf(Window& window) { return window.isTop() ? window : topOf(*window.parent); }

// A top window ends the climb; whether its owner is visible doesn't matter.
bool isShown(const Window& window) {
    return window.isVisible() && (window.isTop() || isShown(*window.parent));
}

bool acceptsInput(const Window& window) {
    return window.isEnabled() && (window.isTop() || acceptsInput(*window.parent));
}

bool isWithin(HWND handle, HWND ancestor) {
    // Looks in the table directly, because findWindow would set the error number for each top
    // window without an owner. The climb follows parents, not owners.
    auto found = windows().find(handle);
    if (found == windows().end() || !ancestor) return false;
    const Window& window = *found->second;
    return handle == ancestor || (!window.isTop() && isWithin(window.parent->handle, ancestor));
}

WORD RegisterClassA(const WNDCLASSA* kind) {
    // The count includes the edit class, so the first class registered by a program gets 0xC002.
    if (add(classes(), *kind)) return static_cast<WORD>(0xC000 + classes().size());
    SetLastError(ERROR_CLASS_ALREADY_EXISTS);
    return 0;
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
    // Fails when the given parent or owner no longer exists, and when a child is asked for without
    // a parent.
    if (!parent && (parentOrOwner || (style & WS_CHILD))) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return 0;
    }

    HWND handle = display().newWindowNumber();
    while (windows().contains(handle)) handle = display().newWindowNumber();
    // The record is allocated on its own, so this reference stays good when the table grows,
    // though not when the window is destroyed.
    auto& window = *(windows()[handle] = std::make_unique<Window>());
    window.handle = handle;
    window.kind = kind->second.get();
    window.procedure = window.kind->procedure;
    // The window starts hidden even if the style asks otherwise; the creation data below still
    // carries the full style. The style must be set before isTop is asked.
    window.style = style & ~WS_VISIBLE;
    window.exStyle = exStyle;
    window.parent = window.isTop() ? &desktopRoot() : parent;
    // The owner may itself be a child window. It is kept as a handle, to be looked up when needed.
    window.owner = window.isTop() ? parentOrOwner : 0;
    window.id = window.isTop() ? 0 : menuOrId;
    window.place = window.normalPlace = {x, y, x + std::max(width, 0), y + std::max(height, 0)};
    if (window.isTop())
        raise(window);
    else
        window.parent->children.push_back(&window); // below its older siblings

    CREATESTRUCTA creation{
        parameter,        module,    menuOrId, parentOrOwner, height, width, y, x, static_cast<LONG>(style),
        text ? text : "", className, exStyle};
    // WM_CREATE is sent only if WM_NCCREATE didn't return 0. Either answer can refuse the window.
    const bool made = SendMessageA(handle, WM_NCCREATE, 0, reinterpret_cast<LPARAM>(&creation)) != 0 &&
                      SendMessageA(handle, WM_CREATE, 0, reinterpret_cast<LPARAM>(&creation)) != -1;
    // The window may also have been destroyed by its own procedure during these messages; forget
    // then finds no record and returns.
    if (made && findWindow(handle)) return handle;
    forget(handle);
    return 0;
}

BOOL DestroyWindow(HWND handle) {
    Window* window = findWindow(handle);
    if (!window) return false;
    if (std::exchange(window->isEnding, true)) return true; // called again from one of its own messages
    // The owned windows go first, while their owner is still whole.
    destroyOwned(handle);
    tellDestruction(handle);
    // Another window is activated while this one still exists, after WM_DESTROY and before
    // WM_NCDESTROY.
    activateAfter(handle);
    removeTree(handle);
    return true;
}

BOOL IsWindow(HWND window) { return windows().contains(window); }

BOOL IsWindowVisible(HWND handle) {
    const Window* window = findWindow(handle);
    return window && isShown(*window);
}

BOOL EnableWindow(HWND handle, BOOL enabled) {
    Window* window = findWindow(handle);
    if (!window) return false;
    const bool wasDisabled = !window->isEnabled();
    // Acts only when the state really changes: enabling a disabled window flips the flag and sends
    // WM_ENABLE, enabling it again does neither.
    if (wasDisabled != !enabled) {
        window->style ^= WS_DISABLED;
        SendMessageA(handle, WM_ENABLE, enabled != 0, 0);
    }
    return wasDisabled;
}

BOOL IsWindowEnabled(HWND handle) {
    const Window* window = findWindow(handle);
    return window && window->isEnabled();
}

long GetWindowLongA(HWND handle, int index) {
    const Window* window = findWindow(handle);
    if (!window) return 0;
    switch (index) {
    case GWL_WNDPROC:
        return reinterpret_cast<long>(window->procedure);
    case GWL_STYLE:
        return static_cast<LONG>(window->style);
    case GWL_EXSTYLE:
        return static_cast<LONG>(window->exStyle);
    case GWL_USERDATA:
        return window->userData;
    default:
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
}

long SetWindowLongA(HWND handle, int index, long value) {
    // Reading the old value first also checks the index: for an unknown one the error number is
    // set there, the switch below matches nothing, and 0 is returned.
    const long before = GetWindowLongA(handle, index);
    Window* window = findWindow(handle);
    if (!window) return 0;
    switch (index) {
    case GWL_WNDPROC:
        window->procedure = reinterpret_cast<WNDPROC>(value);
        break;
    case GWL_STYLE:
        // Only the flags are stored: nothing is repainted here, and the display isn't told.
        window->style = static_cast<DWORD>(value);
        break;
    case GWL_EXSTYLE:
        window->exStyle = static_cast<DWORD>(value);
        break;
    case GWL_USERDATA:
        window->userData = value;
        break;
    }
    return before;
}

long GetClassLongA(HWND handle, int index) {
    const Window* window = findWindow(handle);
    return window && index == GCL_HBRBACKGROUND ? window->kind->background : 0;
}

int GetClassNameA(HWND handle, char* buffer, int size) {
    const Window* window = findWindow(handle);
    return window ? copyText(window->kind->name, buffer, size) : 0;
}

int GetWindowTextLengthA(HWND handle) {
    const Window* window = findWindow(handle);
    return window ? static_cast<int>(window->text.size()) : 0;
}

int GetWindowTextA(HWND handle, char* buffer, int size) {
    const Window* window = findWindow(handle);
    // Reads the stored text without a message, whereas SetWindowTextA sends WM_SETTEXT and leaves
    // the answer to the window's procedure.
    return window ? copyText(window->text, buffer, size) : 0;
}

BOOL SetWindowTextA(HWND window, const char* text) {
    return findWindow(window) && SendMessageA(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text)) != 0;
}

HWND GetParent(HWND handle) {
    const Window* window = findWindow(handle);
    if (!window) return 0;
    // For a top window this is its owner, or 0 if it has none.
    return window->isTop() ? window->owner : window->parent->handle;
}

HWND GetTopWindow(HWND handle) {
    // A handle of 0 asks for the uppermost top window.
    const Window* window = handle ? findWindow(handle) : &desktopRoot();
    return window && !window->children.empty() ? window->children.front()->handle : 0;
}

HWND GetWindow(HWND handle, UINT relation) {
    Window* window = findWindow(handle);
    if (!window || relation != GW_HWNDNEXT) return 0;
    auto& siblings = window->parent->children;
    // A window is in its parent's list as long as it exists, so the search succeeds and the step
    // past it is valid. The uppermost comes first, so the next one lies beneath.
    auto next = std::find(siblings.begin(), siblings.end(), window) + 1;
    return next == siblings.end() ? 0 : (*next)->handle;
}
