// How a type fills forms and tables.

#include "api/container/igenericmap.h"
#include "api/message/message.h"
#include "api/message/protocol.h"
#include "api/object/iobject.h"
#include "api/owners/iobjectholder.h"
#include "api/routing/showerror.h"
#include "base/iconvertor.h"
#include "gen/type/condition.h"
#include "gen/type/ctype.h"
#include "gen/type/formentry.h"
#include "gen/type/genericpacker.h"
#include "ui/objwin/windows.h"
#include "ui/tablepane/itablepane.h"
#include "wtk/winmgr/windowmanager.h"

// The slots without a parent, in the order of their indexes. A hidden slot that overrides another is not
// moved in `slots`, but has the other's index, and so replaces it here.
vector<Slot*> CType::topLevelSlots() const {
    vector<Slot*> byIndex(slots.size());
    for (Slot* each : slots)
        if (each && !each->parent) byIndex[each->index] = each;
    byIndex.erase(std::remove(byIndex.begin(), byIndex.end(), nullptr), byIndex.end());
    return byIndex;
}

void CType::addColumns(ITablePane* pane) {
    for (Slot* each : topLevelSlots()) each->addColumn(pane);
}

static void addTriggers(ViewCondition* watcher, const SlotCondition* chain, const Views& views) {
    for (; chain; chain = chain->orCondition) {
        if (chain->isDecidedOnce()) continue;
        // A term with an owner is skipped: its slot's index belongs to another type, not to these views.
        for (const SlotCondition::Term& term : chain->terms)
            if (IView* view = term.slot && !term.owner ? views.find(term.slot) : nullptr)
                watcher->addTrigger(view, term.predicate);
        if (chain->orCondition) watcher = watcher->orElse();
    }
}

// Makes the view of each alias a twin (IView::addTwin) of the original slot's view, and of the views of that
// slot's other aliases.
static void joinTwins(CType& type, const Views& views) {
    for (Slot* alias : type.slots) {
        IView* const view = alias && alias->isAlias() ? views.find(alias) : nullptr;
        if (!view) continue;
        const Slot* const original = type.slot(alias->label());
        if (!original) continue; // headings count as aliases too
        for (Slot* other : type.slots)
            if (other && views.find(other) &&
                (other->isAlias() ? type.slot(other->label()) : other) == original)
                view->addTwin(views.find(other));
        // An original inside a tuple, an option or the like is stored by the view of that whole field.
        for (Slot* whole = original->parent; dynamic_cast<ASlot*>(whole); whole = whole->parent)
            if (IView* const wholeView = views.find(whole)) view->addTwin(wholeView);
    }
}

Views CType::addViews(IObjectPane* pane, IObject* record, bool readOnlyForm) {
    if (namePrefix && !readOnlyForm && !record->hasID()) {
        // A link may have named the new object. A copy can't have the name of its original.
        string* const newName = memberPtr<string>(record, nameSlot->getMbr());
        if (newName && (newName->empty() || record->isCopy())) *newName = uniqueName(namePrefix);
    }

    vector<ViewCondition*> watchers; // kept by the pane; one for each condition, null unless that is live
    for (const SlotCondition* each : conditions) {
        watchers.push_back(each->isLive() ? pane->createCondition(each->hideViews) : nullptr);
        if (watchers.back() && each->keepsValues) watchers.back()->keepValues();
    }

    Views views(slots.size());
    for (Slot* each : topLevelSlots()) {
        if (views.find(each) || each->isOmitted(record)) continue;
        each->addView(pane, record, readOnlyForm || (each->cond && each->cond->locks(record)), views);
    }

    for (unsigned i = 0; i < slots.size(); ++i) {
        const Slot* each = slots[i];
        if (!each || unsigned(each->index) != i || !each->cond || !views.find(each)) continue;
        ViewCondition* watcher = watchers[each->cond->index];
        if (watcher && (!readOnlyForm || each->cond->hideViews)) watcher->addView(views.find(each));
    }
    for (const SlotCondition* each : conditions)
        if (ViewCondition* watcher = watchers[each->index]) addTriggers(watcher, each, views);
    joinTwins(*this, views);
    return views;
}

// Whether the router permits the user what a form of the record is for: to add it, or to change it.
static bool isSavePermitted(IObject* record) {
    IObjectOwner* const owner = record->getOwner();
    auto* const map = record->hasID() ? nullptr : castTo<IGenericMap>(owner);
    return map ? map->isAddPermitted() : owner->isSetPermitted();
}

bool CType::opensReadOnly(IObject* record) const {
    for (const CType* level = this; level; level = level->base)
        if (level->roCondition && level->roCondition->holdsAny(record)) return true;
    IObjectOwner* owner = record->getOwner();
    return readOnly || (owner && owner->hasPolicies() && !isSavePermitted(record));
}

// An owner asks the router for the user's rights only when it is first needed, so its first form opens before
// the answer comes. If the user then turns out not to be allowed to edit, the form is replaced by a read-only
// form.
template<class Owner> static void renewIfForbidden(IWindow* form, IObject* record, Owner* ownerOrNull) {
    const Reference<Owner> owner = ownerOrNull;
    if (!owner || owner->hasPolicies()) return;
    const Reference<EventListener> onPolicies = bindFunction([=](IEvent*) {
        if (!isSavePermitted(record)) renewWindow(form); // which holds the record
    });
    owner->addPolicyListener(onPolicies);
    form->addDestroyListener(bindFunction([=](IEvent*) { owner->removePolicyListener(onPolicies); }));
}

// An object that is named after another one is called differently once that one is renamed.
static void followName(IWindow* form, IObject* record, Slot* nameSlot) {
    IConvertor* const text = nameSlot ? nameSlot->getConvertor() : nullptr;
    const Reference<IEventSource> names = text ? text->getEventSource() : nullptr;
    if (!names || form->getText() != record->getName()) return; // a field may stand in the title
    const Reference<EventListener> onRenamed = bindFunction([=](IEvent*) {
        if (const string name = record->getName(); name != form->getText()) form->setText(name);
    });
    names->addListener(onRenamed);
    form->addDestroyListener(bindFunction([=](IEvent*) { names->removeListener(onRenamed); }));
}

IBase* CType::createWindow(IObject* record, bool embedded) {
    if (record->getName().empty()) return nullptr;
    const bool readOnlyForm = opensReadOnly(record);
    auto* const item = castTo<IObjectHolder>(record->getOwner());
    if (readOnlyForm && item && item->isOrder()) { // there is nothing to read in it
        showError("Couldn't open " + record->getName(), makeError(ERROR_NOTALLOWED));
        return nullptr;
    }
    ObjectPaneWindow* window = createObjectWindow(record, paneColumns, readOnlyForm, embedded);
    const Views views = addViews(window, record, readOnlyForm);
    if (!readOnlyForm && item) window->registerView(nullptr, new FormEntry(record, views));
    window->reload();
    if (!embedded) followName(castTo<IWindow>(window), record, nameSlot);
    if (!readOnlyForm) {
        if (packer) {
            const auto onClosed = [packer = packer, record, form = packer->formOpened(record)](IEvent*) {
                packer->formClosed(record, form);
            };
            castTo<IWindow>(window)->addDestroyListener(bindFunction(onClosed));
        }
        renewIfForbidden(castTo<IWindow>(window), record, item);
        renewIfForbidden(castTo<IWindow>(window), record, castTo<IGenericMap>(record->getOwner()));
    }
    return window;
}

void CType::addOpenButton(ITablePane* pane) {
    if (IObject* object = getObject(false)) pane->addButton(object, typeName ? typeName : "", nullptr);
}
