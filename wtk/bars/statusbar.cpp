#include "wtk/bars/statusbar.h"

#include "base/listeners.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

namespace {

class StatusBar : public IStatusBar {
public:
    void setMargins(const Insets& newMargins) override { margins = newMargins; }
    void addField(unsigned id) override;
    void removeField(unsigned id) override;
    void removeAllFields() override;
    void setFieldText(unsigned id, const string& text) override { change(id, &Field::text, text); }
    void setFieldColor(unsigned id, const Color& color) override { change(id, &Field::color, color); }
    void setFieldWidth(unsigned id, int weight) override { change(id, &Field::weight, weight); }
    void setFieldListener(unsigned id, EventListener* listener) override;
    void removeFieldListener(unsigned id, EventListener* listener) override;

    void* cast(unsigned id) override { return id == castId ? this : IStatusBar::cast(id); }
    void realize(IWindow* parent) override { createLightweight(parent); }
    string getText() override;
    void layout() override;
    Point computeSize(int width, int) override;
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point& point) override;
    bool onLButtonDblClick(int, const Point& point) override;

private:
    struct Field {
        unsigned id;
        string text = {};
        Color color = {};
        int weight = 6;
        Rect bounds = {};
        Reference<EventListener> listener = {};

        int getTextWidth() const { return bounds.width() - 4; }
    };

    Field* findField(unsigned id);
    Field* findField(const Point& point);
    template<class T> void change(unsigned id, T Field::*property, const T& value);
    void fieldsChanged();

    vector<Field> fields; // from left to right
    Insets margins;
};

StatusBar::Field* StatusBar::findField(unsigned id) {
    for (Field& field : fields)
        if (field.id == id) return &field;
    return nullptr;
}

StatusBar::Field* StatusBar::findField(const Point& point) {
    const Rect area = getClientAreaBounds();
    if (point.y < area.top + 2 || point.y > area.bottom - 2) return nullptr;
    for (Field& field : fields)
        if (field.bounds.includes(point)) return &field;
    return nullptr;
}

template<class T> void StatusBar::change(unsigned id, T Field::*property, const T& value) {
    Field* field = findField(id);
    if (!field || field->*property == value) return;
    field->*property = value;
    fieldsChanged();
}

void StatusBar::fieldsChanged() {
    layout();
    invalidate(false);
}

string StatusBar::getText() {
    string all;
    for (const Field& field : fields) all += &field == fields.begin() ? field.text : "\t" + field.text;
    return all;
}

void StatusBar::addField(unsigned id) {
    fields.push_back({.id = id});
    fieldsChanged();
}

void StatusBar::removeField(unsigned id) {
    Field* field = findField(id);
    if (!field) return;
    fields.erase(field);
    fieldsChanged();
}

void StatusBar::removeAllFields() {
    fields.clear();
    fieldsChanged();
}

void StatusBar::setFieldListener(unsigned id, EventListener* listener) {
    const Reference<EventListener> kept = listener;
    if (Field* field = findField(id)) field->listener = listener;
}

void StatusBar::removeFieldListener(unsigned id, EventListener* listener) {
    Field* field = findField(id);
    if (field && field->listener.get() == listener) field->listener = nullptr;
}

bool StatusBar::onLButtonDblClick(int, const Point& point) {
    if (const Field* field = findField(point))
        tell(field->listener, createWindowEvent(this, WM_LBUTTONDBLCLK, 0));
    return true;
}

// The fields share the width by their weights; the last field also takes what rounding leaves.
void StatusBar::layout() {
    Rect area = getClientAreaBounds();
    area.narrow(margins);
    int total = 0;
    for (const Field& field : fields) total += field.weight;
    const int spare = std::max(0, area.width() - 3 - 6 * int(fields.size()));
    int x = area.left;
    for (Field& field : fields) {
        const int share = total > 0 ? spare * field.weight / total : 0;
        const int width = &field == &fields.back() ? area.right - x - 1 : share + 4;
        field.bounds = {{x, area.top}, {width, area.height()}};
        x += width + 2;
    }
}

Point StatusBar::computeSize(int width, int) {
    const int offered = std::max(width, 0);
    if (fields.empty()) return {offered, 0};
    const Point letter = widgets::measureText(this, "X") + Point(6, 6);
    return {std::max(offered, int(fields.size()) * letter.x + 6), letter.y};
}

void StatusBar::paint(IDC* dc) {
    widgets::fillFace(dc, getClientAreaBounds());
    for (const Field& field : fields) {
        dc->selectPen(createPen(SysColor(COLOR_BTNSHADOW)));
        dc->drawTopLeftLines(field.bounds);
        dc->selectPen(createPen(SysColor(COLOR_BTNFACE).brightness(140)));
        dc->drawBottomRightLines(field.bounds);
        widgets::startText(dc, field.color);
        dc->drawText(field.bounds.corner() + Point(3, 3), field.text, field.getTextWidth(), true);
    }
}

// A field whose text is cut shows the whole text in a tooltip.
IWindow* StatusBar::getTooltipWindow(const Point& point) {
    const Field* field = findField(point);
    if (!field || widgets::measureText(this, field->text).x < field->getTextWidth()) return nullptr;
    return widgets::createTooltipFor(field->text);
}

class StatusText : public IStatusText {
public:
    StatusText(IStatusBar* bar, unsigned id) : bar(bar), id(id) {}
    void setText(const string& text) override { bar->setFieldText(id, text); }

private:
    const Reference<IStatusBar> bar;
    const unsigned id;
};

} // namespace

IStatusBar* createStatusBar() { return new StatusBar; }

IStatusText* createStatusText(IStatusBar* bar, unsigned id) { return new StatusText(bar, id); }
