#include <deque>
#include <map>
#include <optional>
#include <utility>

#include "platform/exchange/data.h"
#include "platform/exchange/dragimage.h"
#include "platform/loop.h"
#include "platform/windows/window.h"

namespace {

std::map<HWND, Held<IDropTarget>>& targets() {
    static auto* registered = new std::map<HWND, Held<IDropTarget>>;
    return *registered;
}

bool initialized = false;

HWND targetAt(POINT screen) {
    for (HWND window = WindowFromPoint(screen); window; window = GetParent(window)) {
        if (targets().contains(window)) return window;
        if (!(GetWindowLongA(window, GWL_STYLE) & WS_CHILD)) break; // its owner lies elsewhere
    }
    return 0;
}

// The target that the data is over now. It is told when the data comes, moves, leaves or drops; any of these
// may end its registration.
class Below {
public:
    DWORD moveTo(HWND next, IDataObject* data, DWORD keys, POINT screen, DWORD allowed) {
        DWORD effect = allowed;
        HRESULT result = S_OK;
        if (next == window && target) {
            result = Held(target)->DragOver(keys, screen, &effect);
        } else {
            leave();
            const auto entered = targets().find(next);
            if (entered == targets().end()) return DROPEFFECT_NONE; // also one that ended meanwhile
            window = next;
            target = entered->second;
            result = Held(target)->DragEnter(data, keys, screen, &effect);
        }
        return answer = SUCCEEDED(result) ? effect & allowed : DROPEFFECT_NONE;
    }

    void leave() {
        auto left = std::exchange(target, {});
        window = 0;
        answer = DROPEFFECT_NONE;
        if (left) left->DragLeave();
    }

    // What came of it: no effect when the target refused, before or now.
    DWORD drop(IDataObject* data, DWORD keys, POINT screen) {
        DWORD effect = answer;
        if (!effect) {
            leave();
            return DROPEFFECT_NONE;
        }
        auto taker = std::exchange(target, {});
        window = 0;
        answer = DROPEFFECT_NONE;
        return SUCCEEDED(taker->Drop(data, keys, screen, &effect)) ? effect : DROPEFFECT_NONE;
    }

private:
    HWND window = 0;
    Held<IDropTarget> target;
    DWORD answer = DROPEFFECT_NONE;
};

// A window that nobody sees: it has the mouse during our drags, and hears of those of other programs.
constexpr UINT WM_DRAGNEWS = WM_APP;
constexpr UINT letGoTimer = 1, letGoAfter = 60'000;

LRESULT workerProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

HWND worker() {
    static HWND window = 0;
    if (IsWindow(window)) return window;
    WNDCLASSA description{};
    description.lpfnWndProc = workerProcedure;
    description.lpszClassName = "kestrun_drag";
    RegisterClassA(&description);
    return window = CreateWindowExA(0, description.lpszClassName, "", WS_POPUP, 0, 0, 0, 0, 0, 0, nullptr,
                                    nullptr);
}

// Our drag. Each event asks the source whether it goes on, then the target what it would do, and tells the
// source that.
class Drag {
public:
    Drag(IDataObject* data, IDropSource* source, DWORD allowed)
        : data(data), source(source), allowed(allowed), image(takeDragImage(data)) {}

    HRESULT run();
    void ask(bool escape = false);
    void handleInput();

    const Held<IDataObject> data;
    DWORD effect = DROPEFFECT_NONE;

private:
    void takeInput();
    DWORD findEffect();
    void finish(HRESULT how);

    const Held<IDropSource> source;
    const DWORD allowed;
    std::unique_ptr<DragImage> image; // null: the source gave none, or the user has let go
    Below below;
    bool outside = false; // over another program's window
    std::deque<MSG> input;
    DWORD keys = MK_LBUTTON; // by the last message: the mouse may be ahead of it
    POINT mouse{};
    bool asking = false; // the source may run the whole message loop before it answers
    std::optional<HRESULT> result;
};

Drag* current = nullptr;

// On another program, which may still read it, and open the files that it names
Held<IDataObject>& dropped() {
    static auto* data = new Held<IDataObject>;
    return *data;
}

HRESULT Drag::run() {
    InnerLoop inner;
    mouse = lastMousePosition();
    SetCapture(worker());
    takeInput();
    ask();
    while (!result) {
        MSG message;
        if (GetMessageA(&message, 0, 0, 0)) {
            DispatchMessageA(&message);
        } else {
            PostQuitMessage(static_cast<int>(message.wParam)); // for the loops outside
            finish(DRAGDROP_S_CANCEL);
        }
    }
    takeAllInput(nullptr);
    if (GetCapture() == worker()) ReleaseCapture();
    return *result;
}

// The input waits for a message of its own: what it starts must not run inside of GetMessageA.
void Drag::takeInput() {
    takeAllInput([this](const MSG& message) {
        input.push_back(message);
        PostMessageA(worker(), WM_DRAGNEWS, static_cast<WPARAM>(DragNews::input), 0);
    });
}

void Drag::handleInput() {
    while (!input.empty() && !asking && !result) {
        const MSG message = input.front();
        input.pop_front();
        if (message.message <= WM_SYSKEYUP) {
            keys &= ~(MK_SHIFT | MK_CONTROL);
            keys |=
                (GetKeyState(VK_SHIFT) < 0 ? MK_SHIFT : 0) | (GetKeyState(VK_CONTROL) < 0 ? MK_CONTROL : 0);
            ask(message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE);
        } else {
            keys = static_cast<WORD>(message.wParam);
            mouse = message.pt;
            ask();
        }
    }
}

void Drag::ask(bool escape) {
    if (asking || result) return;
    asking = true;
    if (!(keys & MK_LBUTTON)) image.reset(); // the source may take long to finish its data
    takeAllInput(nullptr);
    const HRESULT answer = source->QueryContinueDrag(escape, keys);
    takeInput();
    asking = false;
    if (answer != S_OK) return finish(answer);
    if (image) image->showAt(mouse);
    effect = findEffect();
    const bool usesOurs = source->GiveFeedback(effect) == DRAGDROP_S_USEDEFAULTCURSORS;
    if (usesOurs) SetCursor(LoadCursorA(nullptr, effect ? IDC_ARROW : IDC_NO));
}

DWORD Drag::findEffect() {
    const auto theirs = otherPrograms().dragTo(mouse, allowed);
    outside = theirs.has_value();
    if (!outside) return below.moveTo(targetAt(mouse), data.get(), keys, mouse, allowed);
    below.leave();
    return *theirs;
}

void Drag::finish(HRESULT how) {
    result = how;
    if (how != DRAGDROP_S_DROP) effect = DROPEFFECT_NONE;
    if (outside && effect) {
        dropped() = data;
        SetTimer(worker(), letGoTimer, letGoAfter, nullptr);
        otherPrograms().drop();
        return;
    }
    otherPrograms().leaveDrag();
    if (how == DRAGDROP_S_DROP)
        effect = below.drop(data.get(), keys, mouse);
    else
        below.leave();
}

// Another program's drag over our windows
struct Visit {
    Held<IDataObject> data;
    Below below;
    POINT screen{};
    DWORD allowed = 0;
    bool moveIsPosted = false;
};

Visit& visit() {
    static auto* only = new Visit;
    return *only;
}

void visitorMoved() {
    Visit& now = visit();
    now.moveIsPosted = false;
    if (!now.data) {
        now.data = Held<IDataObject>::adopt(foreignData(
            otherPrograms().dragged(), [](Content content) { return otherPrograms().readDragged(content); }));
    }
    const Held data = now.data;
    otherPrograms().answerDrag(
        now.below.moveTo(targetAt(now.screen), data.get(), MK_LBUTTON, now.screen, now.allowed));
}

void visitorDropped() {
    const Held data = std::exchange(visit().data, {});
    otherPrograms().finishDrop(visit().below.drop(data.get(), 0, visit().screen));
}

LRESULT workerProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_MOUSEMOVE && current) { // sent: the data rests over a target that wants to go on
        current->ask();
        return 0;
    }
    if (message == WM_TIMER && wParam == letGoTimer) {
        KillTimer(window, letGoTimer);
        dropped() = {};
        return 0;
    }
    if (message != WM_DRAGNEWS) return DefWindowProcA(window, message, wParam, lParam);
    switch (static_cast<DragNews>(wParam)) {
    case DragNews::input:
        if (current) current->handleInput();
        break;
    case DragNews::answered:
        if (current) current->ask();
        break;
    case DragNews::moved:
        visitorMoved();
        break;
    case DragNews::dropped:
        visitorDropped();
        break;
    case DragNews::left:
        visit().below.leave();
        visit().data = {};
        break;
    }
    return 0;
}

} // namespace

Held<IDataObject> offeredByDrag() { return current ? current->data : dropped(); }

// Comes from within the display: the targets are asked when the message's turn comes.
void hearOfDrag(DragNews news, POINT screen, DWORD allowed) {
    if (news == DragNews::moved) {
        visit().screen = screen;
        visit().allowed = allowed;
        if (std::exchange(visit().moveIsPosted, true)) return;
    }
    PostMessageA(worker(), WM_DRAGNEWS, static_cast<WPARAM>(news), 0);
}

HRESULT OleInitialize(void*) {
    initialized = true;
    provideClass(CLSID_DragDropHelper, createDragImageHelper);
    return S_OK;
}

HRESULT RegisterDragDrop(HWND window, IDropTarget* target) {
    if (!initialized) return CO_E_NOTINITIALIZED;
    if (!target) return E_INVALIDARG;
    if (!IsWindow(window)) return DRAGDROP_E_INVALIDHWND;
    if (!targets().emplace(window, Held(target)).second) return DRAGDROP_E_ALREADYREGISTERED;
    worker();
    otherPrograms();
    return S_OK;
}

HRESULT RevokeDragDrop(HWND window) {
    auto target = targets().extract(window);
    if (target) return S_OK;
    return IsWindow(window) ? DRAGDROP_E_NOTREGISTERED : DRAGDROP_E_INVALIDHWND;
}

HRESULT DoDragDrop(IDataObject* data, IDropSource* source, DWORD allowed, DWORD* effect) {
    if (!data || !source || !effect) return E_INVALIDARG;
    if (!initialized) return CO_E_NOTINITIALIZED;
    if (current) return DRAGDROP_S_CANCEL;
    Drag drag(data, source, allowed);
    current = &drag;
    dropped() = {};
    const HRESULT result = drag.run();
    current = nullptr;
    *effect = drag.effect;
    return result;
}
