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
        if (!(GetWindowLongA(window, GWL_STYLE) & WS_CHILD)) break; // a top window: its "parent" is its owner
    }
    return 0;
}

// The drop target under the dragged data. The target is told when the data enters, moves, leaves or is
// dropped; during any of these calls it may revoke its registration.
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
            // No target, or it was revoked during leave().
            if (entered == targets().end()) return DROPEFFECT_NONE;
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

    // Returns the drop's effect: DROPEFFECT_NONE when the target refused the data at the last move or refuses
    // it now.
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

// The worker is an invisible window. It holds the mouse capture during our drags, and receives the news of
// every drag, ours or another program's, as WM_DRAGNEWS.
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

// A drag that this program started. At each event it asks the source whether the drag goes on, then asks the
// target what a drop would do, and passes that effect to the source.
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
    std::unique_ptr<DragImage> image; // null: the source gave no picture, or the button was released
    Below below;
    bool outside = false; // over another program's window
    std::deque<MSG> input;
    DWORD keys = MK_LBUTTON; // as of the last handled message; the real state may be newer
    POINT mouse{};
    bool asking = false; // inside QueryContinueDrag, where the source may run a whole message loop
    std::optional<HRESULT> result;
};

Drag* current = nullptr;

// The data that was last dropped on another program. It is kept for a while (letGoAfter): that program may
// still read the data, and open the files that it names.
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
            PostQuitMessage(static_cast<int>(message.wParam)); // pass the quit on to the outer loops
            finish(DRAGDROP_S_CANCEL);
        }
    }
    takeAllInput(nullptr);
    if (GetCapture() == worker()) ReleaseCapture();
    return *result;
}

// Queues the input, and handles it later under a posted message: the code that input triggers must not run
// inside GetMessageA.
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
            ask(message.message == WM_CANCELMODE ||
                (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE));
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
    if (message == WM_MOUSEMOVE && current) { // sent while the mouse rests, to ask the target again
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

// Called from inside the display's event handling, so it only posts a message: the targets are asked when
// that message is handled.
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
