/*
 * Builds the context menu for a table's rows and carries out the item that was picked. fill gives
 * the items their ids, and run finds the action from the range in which an id lies, so the two
 * must agree on the ranges in Command. The map's own commands go to TableCommands, while added
 * entries are told to their listeners.
 */
#include "ui/tablepane/rowmenu.h"

#include "api/object/iobject.h"
#include "base/listeners.h"
#include "ui/comments/comments.h"
#include "ui/tablepane/itablepane.h"
#include "wtk/widget/imenu.h"

namespace {

// Kinds count up from 0x2000 and added entries from 0x4000, so the third kind has id 0x2002. More
// than 0x2000 kinds would run into the ids of the entries.
enum Command : int {
    selectAllCommand = ITableMenuHooks::firstCommand,
    addCommand,
    removeCommand,
    enableCommand,
    disableCommand,
    commentCommand,
    firstKind = 0x2000,
    firstItem = 0x4000,
};

constexpr unsigned separatorId = 0xFFFFFFFF;

} // namespace

void RowMenu::addItem(const string& text, EventListener* listener, bool needsRow) {
    items.push_back({text, listener, needsRow});
}

void RowMenu::fill(IRowEvent* target, IMenu* menu) const {
    IObject* object = target->getItem();
    if (!commands.isReadOnly()) addCommands(object, menu);
    bool isFirst = true;
    // A skipped entry still uses up its index. If entry 0 needs a row and there is none, entry 1
    // keeps the id 0x4001, which run turns back into index 1.
    for (unsigned i = 0; i < items.size(); ++i) {
        if (items[i].needsRow && !object) continue;
        // The separator waits for the first entry that is really shown, so a menu without entries
        // doesn't end in a stray line.
        if (std::exchange(isFirst, false)) menu->addSeparator(separatorId);
        menu->addItem(firstItem + i, items[i].text, false);
        auto* command = dynamic_cast<IRowCommand*>(items[i].listener.get());
        if (command && !command->isOffered()) menu->enableItem(firstItem + i, false);
    }
}

void RowMenu::addCommands(IObject* object, IMenu* menu) const {
    if (commands.mayRemove() || commands.hasAttribute(enabledAttribute) ||
        commands.hasAttribute(commentAttribute)) {
        menu->addSeparator(separatorId);
        menu->addItem(selectAllCommand, "Select All\tCtrl+A", false);
    }
    if (commands.mayAdd()) {
        menu->addSeparator(separatorId);
        if (const Reference<IMenu> kinds = commands.createKindMenu(firstKind))
            menu->addSubmenu(addCommand, "Add", kinds);
        else
            menu->addItem(addCommand, "Add\tA", false);
    }
    if (object) addRowCommands(object, menu);
}

void RowMenu::addRowCommands(IObject* object, IMenu* menu) const {
    if (commands.mayRemove()) {
        menu->addSeparator(separatorId);
        menu->addItem(removeCommand, "Remove\tR", false);
    }
    // A dynamic row can still get Remove above, but none of the commands that change its fields.
    if (isDynamic(object) || !commands.mayChange()) return;
    if (commands.hasAttribute(enabledAttribute)) {
        menu->addItem(enableCommand, "Enable\tE", false);
        menu->addItem(disableCommand, "Disable\tD", false);
    }
    if (commands.hasAttribute(commentAttribute)) menu->addItem(commentCommand, "Comment\tC", false);
}

void RowMenu::run(IRowEvent* target, int id) {
    // The higher range has to be tested first, since an entry's id is also above firstKind. The
    // index is checked because the list may have been emptied after the menu was filled.
    if (id >= firstItem) {
        if (unsigned(id - firstItem) < items.size()) tell(items[id - firstItem].listener, target);
    } else if (id >= firstKind) {
        commands.add(id - firstKind);
    } else if (id == addCommand) {
        commands.add(0);
    } else if (id == selectAllCommand) {
        table->selectAll();
    } else if (IObject* object = target->getItem()) {
        runRowCommand(object, id);
    }
}

// The row may have gone while the menu was open.
void RowMenu::runRowCommand(IObject* object, int id) {
    if (id == removeCommand) commands.remove();
    if (id == enableCommand || id == disableCommand) commands.setEnabled(id == enableCommand);
    if (id == commentCommand && object->hasID()) openCommentFor(object);
}
