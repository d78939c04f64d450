#include "wtk/window/nullwindow.h"

#include "base/listeners.h"
#include "wtk/window/events.h"

static bool handlesNews = false;

namespace {

class NullWindow : public IWindow {
public:
    NullWindow(unsigned message, EventListener* listener) : message(message), listener(listener) {
        setVisible(false);
    }

    void realize(IWindow* parent) override {
        static const bool registered = createWindowClass("kestrune_null", 0, 0, nullptr, 0, 0);
        static_cast<void>(registered);
        createWindow(parent, "kestrune_null", 0, 0, nullptr);
    }

    bool onMsg(unsigned arrived, unsigned wParam, long lParam, long* result) override {
        if (arrived != message) return false;
        const News news;
        tell(listener, createMsgEvent(this, wParam, lParam));
        *result = 0;
        return true;
    }

private:
    const unsigned message;
    const Reference<EventListener> listener;
};

} // namespace

bool isHandlingNews() { return handlesNews; }
News::News() : before(std::exchange(handlesNews, true)) {}
News::~News() { handlesNews = before; }

IWindow* createNullWindow(unsigned message, EventListener* listener) {
    auto* window = new NullWindow(message, listener);
    window->create(nullptr);
    return window;
}
