/*
 * Connects a table's toolbar and keys to its commands. Visibility follows what the map offers,
 * while enabling follows the selection and the permissions, examined anew at each update. Keys
 * take the same path as clicks: onKey looks up the button and has the toolbar click it, and
 * onButton runs the command. F5 is the exception, having no button. For large selections the
 * update waits for a timer, and a shortcut key carries out a waiting update first.
 */
#include "ui/tablepane/editbar.h"

#include <utility>

#include "api/object/iobject.h"
#include "wtk/bars/toolbar.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/widget/imenu.h"

namespace {

// In the order in which they stand; each group ends with a gap.
enum Item : int {
    // showButtonsOfMap counts from addButton to copyGap, so the values must run without holes
    // between these two.
    addButton = 1,
    removeButton,
    addGap,
    enableButton,
    disableButton,
    enableGap,
    commentButton,
    commentGap,
    filterButton,
    filterGap,
    copyButton,
    pasteButton,
    copyGap,
};

constexpr int noPicture = 0;
// The constructor unpacks the fields by position, so their order matters.
constexpr struct {
    Item item;
    const char* tooltip;
    int icon, disabledBitmap;
} buttons[] = {
    {addButton, "Add", 2100, 2120},         {removeButton, "Remove", 2101, 2121},
    {enableButton, "Enable", 2103, 2123},   {disableButton, "Disable", 2104, 2124},
    {commentButton, "Comment", 2105, 2125}, {filterButton, "Filter", 2115, noPicture},
    {copyButton, "Copy", 2111, 2127},       {pasteButton, "Paste", 2112, noPicture},
};

constexpr struct {
    int key;
    Item item;
} shortcuts[] = {
    {VK_INSERT, addButton}, {'A', addButton},    {VK_DELETE, removeButton},    {'R', removeButton},
    {VK_ADD, enableButton}, {'E', enableButton}, {VK_SUBTRACT, disableButton}, {'D', disableButton},
    {'C', commentButton},   {'F', filterButton},
};

constexpr unsigned firstKindChoice = 1;
constexpr unsigned manyRows = 100;

void showItems(Toolbar* toolbar, std::initializer_list<Item> items) {
    for (Item item : items) toolbar->setButtonVisible(item, true);
}

} // namespace

// The buttons and gaps are added first, since the calls that show and enable them address them by
// item.
EditBar::EditBar(Toolbar* toolbar, ITable* table, TableCommands& commands)
    : toolbar(toolbar), table(table), commands(commands) {
    const Reference<EventListener> buttonListener = bindMember(this, &EditBar::onButton);
    for (const auto& [item, tooltip, icon, disabledBitmap] : buttons) {
        toolbar->addIconButton(item, tooltip, getLibraryIcon(icon),
                               disabledBitmap == noPicture ? nullptr : getBitmapIcon(disabledBitmap));
        toolbar->setButtonListener(item, buttonListener);
    }
    for (Item gap : {addGap, enableGap, commentGap, filterGap, copyGap}) toolbar->addSeparator(gap);
    toolbar->setButtonToggle(filterButton);
    showButtonsOfMap();
    updateStates();

    const Reference<EventListener> keyListener = bindMember(this, &EditBar::onKey);
    for (const auto& shortcut : shortcuts) table->addKeyHandler(shortcut.key, keyListener, nullptr);
    table->addKeyHandler(VK_F5, keyListener, nullptr);
}

EditBar::~EditBar() {
    // Otherwise the timer would call updateStatesNow on a bar that no longer exists.
    cancelUpdate();
    for (const auto& button : buttons) toolbar->removeButtonListener(button.item);
}

// Resetting the id lets updateStates start a timer again.
void EditBar::cancelUpdate() { removeTimerByID(std::exchange(updateTimer, noTimer)); }

// Which are shown

void EditBar::showButtonsOfMap() {
    toolbar->setButtonMenu(addButton, commands.createKindMenu(firstKindChoice));
    if (!commands.getMap()) {
        for (int item = addButton; item <= copyGap; ++item)
            toolbar->setButtonVisible(item, item == filterButton || item == filterGap);
        return;
    }
    toolbar->setButtonVisible(addButton, commands.hasAdd());
    toolbar->setButtonVisible(removeButton, commands.hasRemove());
    toolbar->setButtonVisible(addGap, commands.hasAdd() || commands.hasRemove());
    // Read-only is tested only here, so it keeps back Enable, Disable and Comment, while Add and
    // Remove go by hasAdd and hasRemove.
    if (commands.isReadOnly()) return;
    if (commands.hasAttribute(enabledAttribute)) showItems(toolbar, {enableButton, disableButton, enableGap});
    if (commands.hasAttribute(commentAttribute)) showItems(toolbar, {commentButton, commentGap});
}

void EditBar::showCopyButton() { showItems(toolbar, {copyButton, copyGap}); }

void EditBar::showPasteButton() { showItems(toolbar, {pasteButton, copyGap}); }

void EditBar::showFilterBar(bool shows) {
    isFilterShown = shows;
    toolbar->setButtonDown(filterButton, shows); // the keys don't switch a toggle button
    table->setFilterBarVisible(shows);
}

bool EditBar::isDoubleClick(int button) {
    // Both values are replaced at every call, so a third quick press counts as a repeat too. The
    // unsigned difference stays right when the tick count wraps: from 0xFFFFFFF0 to 0x10 it is 32
    // ms.
    const DWORD now = GetTickCount(), before = std::exchange(pressedAt, now);
    return std::exchange(lastButton, button) == button && now - before <= GetDoubleClickTime();
}

// Which are enabled

// A polled map sends an event for every row every second. With a large selection the update is put off, so
// that the selection is examined once for all those events.
void EditBar::updateStates() {
    // The count is from the last examination: with 99 rows the states are set at once, with 100
    // they wait. After a drop from 500 to 1 the next update still waits, and once it has run,
    // later ones don't.
    if (selectedCount < manyRows)
        updateStatesNow(nullptr);
    else if (updateTimer == noTimer)
        updateTimer = addTimer(0, bindMember(this, &EditBar::updateStatesNow), nullptr, false);
}

void EditBar::updateStatesNow(IEvent*) {
    cancelUpdate();
    const TableCommands::Selection selection = commands.examineSelection();
    const bool changeable = selection.hasChangeable && commands.mayChange();
    selectedCount = selection.count;
    toolbar->setButtonEnabled(addButton, commands.mayAdd());
    toolbar->setButtonEnabled(removeButton, selection.hasRemovable && commands.mayRemove());
    toolbar->setButtonEnabled(enableButton, changeable);
    toolbar->setButtonEnabled(disableButton, changeable);
    toolbar->setButtonEnabled(commentButton, changeable && selection.count == 1);
    toolbar->setButtonEnabled(copyButton, selection.count > 0);
}

// Pressing

void EditBar::onButton(ToolbarEvent* event) {
    // Asked for every button, so that Copy, Remove, Copy in quick succession isn't a repeat.
    const bool again = isDoubleClick(event->getButtonId()); // files would travel twice
    switch (event->getButtonId()) {
    case addButton:
        // A choice of 3 becomes 2. With 0 the difference is -1, which is raised to 0.
        return commands.add(std::max<int>(0, event->getChoice() - int(firstKindChoice)));
    case removeButton:
        return commands.remove();
    case enableButton:
        return commands.setEnabled(true);
    case disableButton:
        return commands.setEnabled(false);
    case commentButton:
        return commands.openComment();
    case filterButton:
        return showFilterBar(!isFilterShown);
    case copyButton:
        return again ? void() : table->copy();
    case pasteButton:
        return again ? void() : table->paste();
    }
}

void EditBar::onKey(IKeyEvent* event) {
    if (event->getKey() == VK_F5) return commands.refresh();
    // Brings the buttons up to date with the current selection before one of them is clicked.
    if (updateTimer != noTimer) updateStatesNow(nullptr);
    // Every key but F5 was registered from this table, so the search finds an entry.
    const Item item =
        std::ranges::find(shortcuts, event->getKey(), [](auto& known) { return known.key; })->item;
    const Reference<Toolbar> kept = toolbar; // the pane may be closed while the button's menu is open
    kept->clickButton(item);
}
