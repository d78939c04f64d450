#pragma once

#include "base/ienum.h"
#include "wtk/dropdownlist.h"
#include "wtk/textedit.h"

// A choice from an enumeration, which it follows while that changes. The arrow opens the list; in the
// editable form people may also type, and what they type counts as a value only when it equals a name.
class ComboBox : public IWindow {
public:
    static constexpr unsigned castId = 9;

    ComboBox(IEnum* choicesOrNull, bool editable);
    ~ComboBox() override;

    virtual void setEnum(IEnum* newChoices);
    virtual void setTrackValueWidths(bool track) { trackValueWidths = track; } // grow for a new long name
    virtual void setSorted(bool sort) { sorted = sort; }                       // by name, in the list
    virtual void setColumns(int newColumns);                                   // at least so many characters
    virtual void setFallbackToFirst(bool fallback) { fallbackToFirst = fallback; } // when the value goes
    virtual bool isDroppedDown() const { return list; }
    virtual ITextEdit* getTextEdit() const { return edit; } // null when not editable
    virtual void setHint(const string& hint);
    virtual void setOverlapArrow(bool overlap) { overlapArrow = overlap; }
    virtual void getSelection(unsigned* start, unsigned* end);
    virtual void setSelection(unsigned start, unsigned end);
    virtual void setValue(unsigned newValue); // tells the change listeners in any case
    virtual void selectFirst();
    virtual bool getValue(unsigned* out); // false: the text is no name
    virtual void reload();
    // These are kept by the window notifier; a change comes as a WidgetEvent, a key as a MsgEvent.
    virtual void addChangeListener(EventListener* listener);
    virtual void removeChangeListener(EventListener* listener);
    virtual void addKeyListener(EventListener* listener);
    virtual void removeKeyListener(EventListener* listener);

    string getText() override { return edit ? edit->getText() : text; }
    void setText(const string& newText) override;
    void setBackground(const Color& color) override;
    void setForeground(const Color& color) override;
    void setEnabled(bool enabled) override;

    void realize(IWindow* parent) override;
    void destroyed() override;
    void* cast(unsigned id) override { return id == castId ? this : IWindow::cast(id); }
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
    void pick(unsigned picked); // closes it and takes the value

private:
    string getName();
    void showName(const string& name);
    void followSource(IEventSource* newSource);
    void onEnumEvent(IEnumEvent* event);
    void follow(IEnumEvent::EventType type, unsigned changed, bool more);
    void followWidths(IEnumEvent::EventType type, unsigned changed);
    void measureNames();
    void placeList();
    void move(long distance);
    unsigned findByFirstChar(char c);

    Reference<IEnum> choices;
    Reference<IEventSource> source; // of the choices, while `sourceListener` is there
    const Reference<EventListener> sourceListener;
    const Reference<IWindow> arrow;
    const Reference<TextEdit> edit; // null when not editable
    Reference<DropDownList> list;   // while it is open
    bool fallbackToFirst = true, trackValueWidths = false, sorted = false, overlapArrow = false;
    int columns = 0;
    Point widestName;      // 0, 0: not yet measured
    bool outgrown = false; // a name may need more room than there is
    Color foreground;
    unsigned value;
    string text; // the value's name, or what setText gave
};

ComboBox* createComboBox(IEnum* choicesOrNull, bool editable);
