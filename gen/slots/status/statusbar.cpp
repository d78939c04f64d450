#include "gen/slots/status/statusbar.h"

#include <cctype>

#include "gen/type/citem.h"
#include "ui/objwin/objectpanewindow.h"
#include "ui/tablepane/itablepane.h"
#include "values/convertors/wrappers.h"

namespace {

// A bar doesn't follow the user who hides the passwords, so it never shows one.
IConvertor* withoutSecrets(IConvertor* text) {
    return text->getSecrecy() == Secrecy::None ? text : maskedConvertor(text, Secrecy::Full);
}

// The text of one item and its share of the bar, both with label and unit.
struct StatusField {
    explicit StatusField(ASlot* item)
        : convertor(withoutSecrets(item->getConvertor())), weight(item->getFieldWidth()) {}

    void addLabel(const string& name, int room) {
        convertor = prefixConvertor(convertor, name + ": ");
        weight += int(name.size()) + room;
    }
    void addUnit(const string& unit) {
        convertor = postfixConvertor(convertor, unit);
        weight += int(unit.size());
    }

    Reference<IConvertor> convertor;
    int weight;
};

constexpr int labelRoomInForm = 1, labelRoomInTable = 4;

} // namespace

SStatusBar& sstatusBar() { return declare<SStatusBar>(); }

SStatusBar& SStatusBar::add(ASlot& item) {
    item.readOnly = true;
    items.push_back(&item);
    return *this;
}

CItem& SStatusBar::ownItem() {
    if (!itemType) {
        itemType = &citem();
        itemType->reopens = false; // a saved window of this path may belong to another type
    }
    return *itemType;
}

SStatusBar& SStatusBar::path(unsigned first, unsigned second, unsigned third) {
    return path(::path(first, second, third));
}

SStatusBar& SStatusBar::path(const unsigned* numbers) {
    ownItem().path(numbers);
    return *this;
}

SStatusBar& SStatusBar::refresh(unsigned milliseconds) {
    ownItem().refreshPeriod = milliseconds;
    return *this;
}

SStatusBar& SStatusBar::track(unsigned getCommand) {
    ownItem().getCommand = getCommand;
    return *this;
}

// The bar gets its name last: addChild would hand the name down to nameless items, as their label.
void SStatusBar::realize(SlotMaster* master) {
    if (itemType) {
        if (!itemType->routerPath) refuseDeclaration({"sstatusBar has an item without a path"});
        for (ASlot* item : items) itemType->add(*item);
        itemType->realize();
    } else {
        for (ASlot* item : items) master->addChild(this, item);
    }
    name = "statusbar";
}

IConvertor* SStatusBar::createConvertor() { return items.empty() ? nullptr : items[0]->getConvertor(); }

void SStatusBar::addView(IObjectPane* pane, void* record, bool, Views&) {
    auto* window = castTo<ObjectPaneWindow>(pane);
    if (!window || itemType) return; // a command's window and a wizard take no status fields
    for (ASlot* item : items) {
        if (item->isOmitted(record) || !item->getConvertor()) continue; // an alias has no text
        StatusField field(item);
        if (item->name && !noLabels) field.addLabel(item->name, labelRoomInForm);
        if (item->unit) {
            const bool isWord = std::isalpha(static_cast<unsigned char>(item->unit[0]));
            field.addUnit(string(isWord ? " " : "") + item->unit);
        }
        window->addStatusField(item->shownIn(record), field.convertor, item->optional, field.weight);
    }
}

void SStatusBar::addColumn(ITablePane* pane) {
    if (!itemType) {
        for (ASlot* item : items) item->addColumn(pane);
        return;
    }
    // The holder is made only now. getObjectHolder finds the first holder that was made at a path, and that
    // must be the holder of the menu's own type at the path, not the bar's.
    if (!itemType->getHolder()) {
        itemType->init();
        itemType->start();
    }
    IObject* object = itemType->getObject(false);
    for (ASlot* item : items) {
        if (!item->getConvertor()) continue;
        StatusField field(item);
        if (item->name && !noLabels) field.addLabel(item->name, labelRoomInTable);
        if (item->unit) field.addUnit(item->unit);
        pane->addStatus(object, item->getMbr(), field.convertor, item->optional, field.weight);
    }
}
