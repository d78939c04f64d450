#pragma once

#include <string>
#include <vector>

#include "base/ienum.h"
#include "base/listeners.h"
#include "tests/wtk/windowtest.h"
#include "ui/view/iviewgroup.h"
#include "ui/view/views.h"
#include "values/convertors/accessors.h"
#include "values/convertors/addresses.h"
#include "values/convertors/choices.h"
#include "values/convertors/numbers.h"
#include "values/convertors/text.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/widget/checkbox.h"

namespace viewtest {

using namespace testdesk;

constexpr unsigned none = 0xFFFFFFFF;

// A list of the router's, which comes and changes while a form is open.
class Names : public IEnum, public IEventSource {
public:
    using Entries = std::vector<std::pair<unsigned, const char*>>;
    explicit Names(const Entries& entries = {}) : entries(entries) {}

    void values(vector<unsigned>& out) override;
    bool name(unsigned value, string* out) override;
    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }

    void add(unsigned value, const char* name, bool more = false);
    void remove(unsigned value);
    void tell(IEnumEvent::EventType type, unsigned value = none, bool more = false);

    Entries entries;
    Listeners listeners;
};

inline Names* interfaces() { return new Names({{1, "ether1"}, {2, "ether2"}, {3, "bridge"}}); }
inline IConvertor* anyText() { return textConvertor(0, none); }
inline IConvertor* numbers(unsigned min = 0, unsigned max = 100) {
    return numberConvertor(10, min, max, none, min);
}
unsigned ip(const char* text);

IViewFactory* elements(std::function<IView*(void*)> create);
IView* numberList(vector<unsigned>* list, unsigned min = 0, unsigned max = 30, bool shared = false);

// A frame whose only child fills it.
class FormFrame : public FrameWindow {
public:
    void layout() override;
    Point computeSize(int width, int height) override;
};

IView* placeView(FieldPane* pane, IView* view); // as the windows on objects do
void findBelow(IWindow* root,
               const std::function<void(IWindow*)>& visit); // what is shown, in the order of Tab
void clickOn(IWindow* window);
void replaceText(IWindow* edit, const std::string& text); // with mouse and keys

// A form in a frame on the desktop.
struct Form {
    Form();
    ~Form() { close(); }

    IView* add(IView* view); // and loads it
    void close();

    // What the first invalid field says, as "title|text"; empty when the form was stored.
    std::string apply();

    template<class Kind> std::vector<Kind*> all() {
        std::vector<Kind*> found;
        findBelow(frame, [&](IWindow* window) {
            if (auto* one = dynamic_cast<Kind*>(window)) found.push_back(one);
        });
        return found;
    }
    ITextEdit* edit(unsigned index = 0) { return all<ITextEdit>().at(index); }
    CheckBox* box(unsigned index = 0) { return all<CheckBox>().at(index); }
    IComboBox* combo(unsigned index = 0) { return all<IComboBox>().at(index); }
    std::string texts(); // of all edits, with ',' behind each
    std::string ticks(); // of all boxes: 'x' or '-'

    void pick(unsigned row, unsigned index = 0);              // from the open list of a combo box
    void pressButton(unsigned index = 0, bool lower = false); // of the small ones at the ends of lines

    // As painted: "black", "blue", "red" or "grey"; of the first label when there is no window.
    std::string color(IWindow* window = nullptr);

    EventListener* countEvents() {
        return bindFunction([this](IEvent*) { ++events; });
    }
    int takeEvents() { return std::exchange(events, 0); }

    const Reference<IWindow> frame = new FormFrame;
    const Reference<FieldPane> pane = createFieldPane();
    Reference<IViewGroup> group = groupView(nullptr, nullptr);
    int events = 0;
};

class ViewTest : public WindowTest, protected Form {};

} // namespace viewtest
