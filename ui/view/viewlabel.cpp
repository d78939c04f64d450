#include "ui/view/viewlabel.h"

#include "base/listeners.h"
#include "wtk/widget/label.h"
#include "wtk/window/events.h"

Color getLabelColor(IViewLabel::State state) {
    if (state == IViewLabel::Clean) return SysColor(COLOR_WINDOWTEXT);
    return state == IViewLabel::Changed ? Color(0, 0, 255) : Color(255, 0, 0);
}

void LabelRows::enable() {
    if (++enableCount == 0) changed();
}

void LabelRows::disable() {
    if (--enableCount == -1) changed();
}

int LabelRows::addRow() {
    states.push_back(Clean);
    ++enableCount;
    return int(states.size()) - 1;
}

IViewLabel::State& LabelRows::at(int row) {
    check(unsigned(row) < states.size());
    return states[row];
}

void LabelRows::setState(int row, State state) {
    if (std::exchange(at(row), state) != state && isEnabled()) changed();
}

bool LabelRows::isModified(int row) {
    return (at(row) == Changed || at(row) == ChangedInvalid) && isEnabled();
}

bool LabelRows::isInvalid(int row) { return at(row) >= ChangedInvalid; }

IViewLabel::State LabelRows::getWorstState() const {
    if (enableCount < 0 || states.empty()) return Clean;
    return std::min(ChangedInvalid, *std::max_element(states.begin(), states.end()));
}

Color LabelRows::getColor() const {
    return enableCount < 0 ? SysColor(COLOR_GRAYTEXT) : getLabelColor(getWorstState());
}

void* InnerLabel::cast(unsigned id) {
    if (id == IViewLabel::castId) return static_cast<IViewLabel*>(this);
    return real ? real->cast(id) : nullptr;
}

void InnerLabel::changed() { tell(changeListener, createEvent()); }

namespace {

class ViewLabel : public Label, public LabelRows {
public:
    using Label::Label;

    void* cast(unsigned id) override {
        return id == IViewLabel::castId ? static_cast<IViewLabel*>(this) : Label::cast(id);
    }

private:
    void changed() override { setForeground(getColor()); }
};

class StaticLabelAdapter : public LabelRows {
public:
    explicit StaticLabelAdapter(IStatic* label) : label(label) {}

    void* cast(unsigned id) override {
        return id == castId ? static_cast<IViewLabel*>(this) : label->cast(id);
    }

private:
    void changed() override { label->setForeground(getColor()); }

    const Reference<IStatic> label;
};

} // namespace

IWindow* createViewLabel(const string& text) { return new ViewLabel(text); }

IViewLabel* getViewLabel(IWindow* label) {
    if (auto* own = castTo<IViewLabel>(label)) return own;
    auto* text = castTo<IStatic>(label);
    return text ? new StaticLabelAdapter(text) : nullptr;
}
