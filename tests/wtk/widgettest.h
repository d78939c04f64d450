/*
 * Gives widget tests a host window, a shared event counter and access to the pixels of the screen.
 * A test shows its widget in the host, sends input through testdesk and then compares pixels or
 * takes the count.
 */
#pragma once

#include "base/eventlistener.h"
#include "tests/wtk/pixels.h"
#include "tests/wtk/windowtest.h"
#include "wtk/edit/textselection.h"
#include "wtk/exchange/clipboardtext.h"

// Widgets in a window on the desktop. Their places are those on the screen.
class WidgetTest : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow;
    int events = 0;

    template<class Widget> Widget* show(Widget* widget, const Rect& place) {
        host->add(widget);
        widget->setBounds(nullptr, place, 0);
        // Finishes pending work such as painting before the test goes on.
        testdesk::settle();
        return widget;
    }
    template<class Widget> Widget* showNatural(Widget* widget, const Point& corner) {
        return show(widget, {corner, widget->computeSize(0, 0)});
    }

    // Each call makes a new listener, but they all add to the same counter.
    EventListener* countEvents() {
        return bindFunction([this](IEvent*) { ++events; });
    }
    int takeEvents() { return std::exchange(events, 0); }

    string getCopied() {
        string copied;
        pasteText(host, copied);
        return copied;
    }

    static std::uint32_t pixel(int x, int y) {
        testdesk::settle();
        return testdesk::screen().at(x, y);
    }

    ~WidgetTest() override { host->destroy(); }
};

// GoogleTest finds this by its name and uses it to print selections in failure messages.
inline void PrintTo(const TextSelection& selection, std::ostream* out) {
    *out << selection.anchor << ".." << selection.end;
}
