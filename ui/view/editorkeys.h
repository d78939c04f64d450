#pragma once

class CompactButtons;
class EventListener;
class IWindow;
class StaticBox;

// How values are added and taken away, alike in options and in lists: by small buttons at the end of a line,
// and by keys.

// An empty box in the place of an editor. A click, Insert or a character tells `open`, which gives the focus
// to the editor; the character is then typed there.
StaticBox* createPlaceholder(EventListener* open);

// The edit or combo box that stands for a view's widget, or null.
IWindow* findEditor(IWindow* widget);

// `remove` hears of Delete and Backspace where there is no text left for them, `insert` of Insert.
void addEditorKeys(IWindow* editor, EventListener* remove, EventListener* insertOrNull);

CompactButtons* createLineButtons(int picture, int disabledPicture, unsigned count);
