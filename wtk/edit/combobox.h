#pragma once

#include <optional>

#include "wtk/edit/dropdownlist.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/textedit.h"

// The class behind IComboBox. Only its DropDownList needs more than that interface. The combo box's listeners
// are kept by the window notifier.
class ComboBox : public IComboBox {
public:
    ComboBox(IEnum* choicesOrNull, bool editable);
    ~ComboBox() override;

    void setEnum(IEnum* newChoices) override;
    void setTrackValueWidths(bool track) override { trackValueWidths = track; }
    void setSorted(bool sort) override { sorted = sort; }
    void setColumns(int newColumns) override;
    void setFallbackToFirst(bool fallback) override { fallbackToFirst = fallback; }
    bool isDroppedDown() const override { return list; }
    ITextEdit* getTextEdit() const override { return edit; }
    void setHint(const string& hint) override;
    void setOverlapArrow(bool overlap) override { overlapArrow = overlap; }
    void getSelection(unsigned* start, unsigned* end) override;
    void setSelection(unsigned start, unsigned end) override;
    void setValue(unsigned newValue) override;
    void selectFirst() override;
    bool getValue(unsigned* out) override;
    void reload() override;
    void addChangeListener(EventListener* listener) override;
    void removeChangeListener(EventListener* listener) override;
    void addKeyListener(EventListener* listener) override;
    void removeKeyListener(EventListener* listener) override;
    void addCloseListener(EventListener* listener) override;
    void setChoiceFinal(bool isFinal) override { choiceFinal = isFinal; }

    string getText() override { return edit ? edit->getText() : text; }
    void setText(const string& newText) override;
    void setBackground(const Color& color) override;
    void setForeground(const Color& color) override;
    void setEnabled(bool enabled) override;

    void realize(IWindow* parent) override;
    void destroyed() override;
    void* cast(unsigned id) override {
        return id == castId ? static_cast<IComboBox*>(this) : IWindow::cast(id);
    }
    void layout() override;
    Point computeSize(int width, int) override;
    void paint(IDC* dc) override;
    int getDialogCode(const MSG* message) override;
    void onFocus() override;
    void onFocusLost() override { setDroppedDown(false); }
    bool onKeyDown(int key, int flags) override;
    bool onChar(char c, int) override;
    bool onLButtonDown(int, const Point&) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }

    // For the list
    void setDroppedDown(bool open);
    void pick(unsigned picked); // closes the list and takes the value
    void placeList();

private:
    void removeList();
    void takeBack();
    void closeUnchosen();
    string getName();
    void showName(const string& name);
    void followSource(IEventSource* newSource);
    void onEnumEvent(IEnumEvent* event);
    void follow(IEnumEvent::EventType type, unsigned changed, bool more);
    void followWidths(IEnumEvent::EventType type, unsigned changed);
    void measureNames();
    std::optional<unsigned> neighbourValue(int delta);
    std::optional<unsigned> findTyped(char c);
    std::optional<unsigned> findByFirstChar(char c);

    Reference<IEnum> choices;
    Reference<IEventSource> source; // the event source of `choices`, while sourceListener listens to it
    const Reference<EventListener> sourceListener;
    const Reference<IWindow> arrow;
    const Reference<TextEdit> edit; // null when not editable
    Reference<DropDownList> list;   // while it is open
    bool fallbackToFirst = true, trackValueWidths = false, sorted = false, overlapArrow = false;
    bool choiceFinal = false;
    int columns = 0;
    Point widestName;      // 0, 0: not yet measured
    bool outgrown = false; // a name may need more room than the combo box has
    Color foreground;
    unsigned value;
    unsigned valueBefore; // the list was opened
    string text;          // the value's name, or what setText gave
    string typed;         // with letters that followed each other quickly, the last one at lastTyped
    DWORD lastTyped = 0;
};
