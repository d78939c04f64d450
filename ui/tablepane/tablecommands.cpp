#include "ui/tablepane/tablecommands.h"

#include "api/message/message.h"
#include "api/object/saveattribute.h"
#include "api/routing/refusals.h"
#include "ui/comments/comments.h"
#include "ui/tablepane/categorychoice.h"
#include "wtk/widget/imenu.h"

bool isDynamic(IObject* object) { return getAttribute(object, dynamicAttribute, false); }

void TableCommands::setMap(IGenericMap* newMap) {
    map = newMap;
    kinds.clear();
    if (IObjectFactory* factory = map ? map->getFactory() : nullptr) factory->listKinds(kinds);
}

bool TableCommands::hasAttribute(unsigned attribute) const {
    IPacker* packer = map ? map->getPacker() : nullptr;
    return packer && packer->has(attribute);
}

// The selection

vector<Reference<IObject>> TableCommands::findAll(const vector<unsigned>& keys) const {
    vector<Reference<IObject>> objects;
    for (unsigned key : keys)
        if (IObject* object = map ? map->find(key) : nullptr) objects.push_back(object);
    return objects;
}

vector<Reference<IObject>> TableCommands::findSelected() const {
    vector<unsigned> keys;
    table->getSelection(keys);
    return findAll(keys);
}

TableCommands::Selection TableCommands::examineSelection() const {
    if (!map) return {};
    vector<unsigned> keys;
    Selection selection{.count = table->getSelection(keys)};
    for (unsigned key : keys) {
        IObject* object = map->find(key);
        if (!object) continue;
        selection.hasRemovable |= object->canRemove();
        selection.hasChangeable |= !isDynamic(object);
        if (selection.hasRemovable && selection.hasChangeable) break;
    }
    return selection;
}

// Adding

IMenu* TableCommands::createKindMenu(unsigned firstId) const {
    if (kinds.size() < 2) return nullptr;
    IMenu* menu = createPopupMenu();
    for (unsigned i = 0; i < kinds.size(); ++i) menu->addItem(firstId + i, kinds[i].name, false);
    return menu;
}

Reference<IObject> TableCommands::createObject(unsigned kindIndex) const {
    if (!map) return nullptr;
    const Reference<IObject> plain = map->create(nv::message(), noID);
    if (!plain || kindIndex >= kinds.size()) return plain;
    const Reference<IObject> object = map->getFactory()->createKind(kinds[kindIndex].kind);
    if (!object) return nullptr;
    object->setOwner(plain->getOwner()); // a view of other maps knows to which of them a new object belongs
    object->setID(noID);
    return object;
}

void TableCommands::add(unsigned kindIndex) {
    const Reference<IObject> object = createObject(kindIndex);
    if (!object) return;
    category.adopt(object);
    openWindow(object, nullptr);
}

// Changing. An answer or an error box may come before a call returns and replace `map`, so the loops work on
// references of their own.

void TableCommands::remove() {
    const CommandOnRows command("Couldn't remove");
    const Reference<IGenericMap> from = map;
    for (IObject* object : findSelected()) from->remove(object, nullptr);
}

void TableCommands::setEnabled(bool enabled) {
    const CommandOnRows command("Couldn't change");
    for (IObject* object : findSelected())
        if (!isDynamic(object)) saveAttribute(object, enabledAttribute, enabled);
}

void TableCommands::openComment() {
    const vector<Reference<IObject>> selected = findSelected();
    if (!selected.empty()) openCommentFor(selected[0]);
}

// Each row in turn goes right before `key`, so they keep their order. No move depends on another: when the
// router refuses one, the other rows still come to the place that the user chose.
void TableCommands::moveBefore(unsigned key) {
    vector<unsigned> keys;
    table->getSelectionInRowOrder(keys);
    const Reference<IGenericMap> within = map;
    const vector<Reference<IObject>> moved = findAll(keys);
    const CommandOnRows command("Couldn't move");
    for (IObject* object : moved) within->move(object, key, nullptr);
}

void TableCommands::refresh() {
    if (map) map->refreshAll(0);
}

void TableCommands::activate(IRowEvent* event) {
    IObject* object = event->getItem();
    if (!object) return;
    if (!event->isOnComment())
        openWindow(object, nullptr);
    else if (!isDynamic(object))
        openCommentFor(object);
}
