#pragma once

#include <optional>

#include "base/listeners.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/edit/itextedit.h"
#include "wtk/edit/textselection.h"
#include "wtk/panes/istatic.h"

// The single-line field. When the focus comes from another field, all its text is selected. Who comes back
// from another window or program finds the caret and the selection as he left them.
class TextEdit : public ITextEdit, public IStatic {
public:
    TextEdit();

    // For passwords, where the user can't see that a letter was lost: each typed or pasted character that the
    // field can't take is put into the text as `missingLetter` (platform/codepage.h).
    void markMissingLetters() { marksMissing = true; }

    void setColumns(int newColumns) override;
    void setRows(int) override {}
    void setFont(IFont* newFont) override;
    void setEditable(bool newEditable) override;
    bool isEditable() override { return editable; }
    void setPasswordChar(char shown) override;
    void setHint(const string& newHint) override { hint = newHint; }
    void setOwner(IWindow* newOwner) override { owner = newOwner; }
    void addChangeListener(EventListener* listener) override { changeListeners.add(listener); }
    void removeChangeListener(EventListener* listener) override { changeListeners.remove(listener); }
    void addCharListener(EventListener* listener) override { charListeners.add(listener); }
    void removeCharListener(EventListener* listener) override { charListeners.remove(listener); }
    void addKeyListener(EventListener* listener) override { keyListeners.add(listener); }
    void removeKeyListener(EventListener* listener) override { keyListeners.remove(listener); }
    void addFocusListener(EventListener* listener) override { focusListeners.add(listener); }
    void removeFocusListener(EventListener* listener) override { focusListeners.remove(listener); }
    void addFocusLostListener(EventListener* listener) override { focusLostListeners.add(listener); }
    void removeFocusLostListener(EventListener* listener) override { focusLostListeners.remove(listener); }
    void setSelection(unsigned start, unsigned end) override;
    void getSelection(unsigned* start, unsigned* end) override;
    void setTooltipSource(ITooltipSource* source) override { tooltipSource = source; }
    void cut() override;
    void copy() override;
    void paste() override;
    void clear() override;

    string getText() override { return text; }
    void setText(const string& newText) override;
    void setForeground(const Color& color) override;
    void setBackground(const Color& color) override;

    void realize(IWindow* parent) override { createLightweight(parent); }
    void destroyed() override;
    void* cast(unsigned id) override;
    void layout() override;
    Point computeSize(int width, int) override;
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point&) override;
    ICursor* getCursor(const Point&) override { return getSystemCursor(IDC_IBEAM); }
    int getDialogCode(const MSG* message) override;
    bool onMsg(unsigned message, unsigned wParam, long lParam, long*) override;
    void onFocus() override;
    void onFocusLost() override;
    bool onKeyDown(int key, int flags) override;
    bool onChar(char c, int) override;
    bool onLButtonDown(int, const Point& point) override;
    bool onLButtonDblClick(int, const Point&) override;
    bool onLButtonUp(int, const Point&) override;
    bool onMouseMove(int, const Point& point) override;
    bool onRButtonDown(int, const Point& point) override;
    bool onRButtonUp(int, const Point& point) override;

private:
    // What is to be seen
    string getShownText() const;
    int getOffset(unsigned position) const { return position ? extents[position - 1] : 0; }
    int getX(unsigned position) const; // from the left edge of the field
    unsigned findPosition(const Point& point);
    unsigned getVisibleEnd();
    unsigned findWordBefore(unsigned position) const; // its start
    void showChange(); // call after every change to the text or to how it is shown
    void scrollToCaret();
    void paintHint(IDC* dc, const Rect& area);
    void paintSelection(IDC* dc, const Rect& area, int y);

    // Editing
    void replace(unsigned from, unsigned to, std::string_view with); // puts the caret behind the new text
    void tellChanged();
    void type(char c);
    string readClipboard();            // the first line of the clipboard's text
    bool moveCaret(unsigned position); // with Shift held, extends the selection
    bool copySelection();              // returns whether it put anything on the clipboard

    int columns = 5;
    Point measured; // 0, 0: not yet measured
    Color foreground, background;
    Reference<IFont> font;
    IWindow* owner = nullptr; // not held: see setOwner
    char passwordChar = 0;
    bool marksMissing = false;
    string hint;
    Reference<ITooltipSource> tooltipSource;

    string text;
    vector<int> extents;       // the shown text's width in pixels up to and including each character
    unsigned firstVisible = 0; // the character at the left edge
    TextSelection selection;
    std::optional<TextSelection> left; // what the selection was when the user left the window
    bool hasCaret = false; // set by a click, setSelection or the focus; the caret is at selection.end
    bool editable = true;
    bool dragging = false; // the mouse is selecting text
    Listeners changeListeners, charListeners, keyListeners, focusListeners, focusLostListeners;
};
