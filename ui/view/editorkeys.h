#pragma once

class CompactButtons;
class EventListener;
class IWindow;
class StaticBox;

// The small buttons at the end of a line, and the keys, with which the user adds and removes values. Optional
// fields and lists share them.

// An empty box in the place of an editor. A click, Insert or a typed character calls `open`, which must give
// the focus to the editor; the character is then passed on to the editor.
StaticBox* createPlaceholder(EventListener* open);

// The edit or combo box that is a view's widget or lies inside it; or null.
IWindow* findEditor(IWindow* widget);

// `remove` is called for Delete or Backspace in an editor without text, `insertOrNull` for Insert.
void addEditorKeys(IWindow* editor, EventListener* remove, EventListener* insertOrNull);

CompactButtons* createLineButtons(int picture, int disabledPicture, unsigned count);
