#include "gen/slots/compound/autoset.h"

#include "api/object/iobject.h"
#include "api/object/savechange.h"
#include "api/owners/iobjectholder.h"
#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/showerror.h"
#include "base/listeners.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/ctype.h"
#include "gen/type/genericpacker.h"
#include "gen/type/question.h"
#include "gen/type/views.h"
#include "ui/view/finalchoice.h"

namespace {

[[noreturn]] void refuse(const Slot& autoset) {
    refuseDeclaration({"sautoset <", autoset.name, "> needs a path, and a slot with an id"});
}

// A type realizes children after all its own slots, so the wrapped slot has neither an offset nor parts yet
// when the SAutoset is realized. This second child is realized after the wrapped slot, and copies its offset
// to the SAutoset.
class MemberFinder : public Slot {
public:
    explicit MemberFinder(Slot* wrapped) : wrapped(wrapped) {}

    void realize(SlotMaster* master) override {
        CType* const type = master->getType();
        const auto travels = [this](Slot* each) { return each && each->binder && each->liesIn(*wrapped); };
        if (std::none_of(type->slots.begin(), type->slots.end(), travels)) refuse(*parent);
        type->shareMember(parent, wrapped);
        parent->formPart = wrapped->hidden ? FormPart::none : wrapped->formPart;
    }
    bool isAlias() override { return true; }

private:
    Slot* const wrapped;
};

class AutosetListener : public EventListener {
public:
    AutosetListener(const SAutoset& autoset, IObject* object, IView* editor)
        : autoset(autoset), object(object), editor(editor) {}

    void onEvent(IEvent*) override {
        if (isBusy || !hasChange()) return;
        isBusy = true;
        askFirst(autoset.label(), textOf(autoset.question),
                 [self = Reference<AutosetListener>(this), kept = Reference<IView>(editor)](bool yes) {
                     self->onAnswer(yes);
                 });
    }

private:
    bool hasChange() { return editor->isValid() && editor->isModified(); }

    void onAnswer(bool yes) {
        if (yes && hasChange()) send();
        if (autoset.question) editor->load();
        isBusy = false;
    }

    void send() {
        IObjectHolder* const holder = getObjectHolder(autoset.setPath);
        const Reference<IObject> item = holder ? holder->getObject() : nullptr;
        const Reference<IRecordCopy> before = item ? copyFields(item) : nullptr;
        editor->store();
        nv::message request;
        static_cast<GenericPacker*>(object->getPacker())->packPart(*autoset.slot, request, object);
        const Reference<EventListener> noted = before ? noteSentChange(item, before) : nullptr;
        const auto onReply = [self = Reference<AutosetListener>(this), item,
                              noted](const nv::message& reply) {
            tell(noted, createObjectEvent(item, isError(reply)));
            if (isError(reply)) self->onRefused(reply);
        };
        if (holder)
            holder->storeFields(request, bindReply(onReply));
        else
            requestInTurn(CMD_SET, autoset.setPath, request, bindReply(onReply), Deed::change);
    }

    // Fetches the router's value again. The object may be a section (smessage) of an item; a section's owner
    // fetches nothing, so the item's holder is looked up by the path.
    void onRefused(const nv::message& reply) {
        IObjectOwner* owner = object->getOwner();
        IObjectHolder* holder = castTo<IObjectHolder>(owner);
        if (!holder) holder = getObjectHolder(autoset.setPath);
        if (holder)
            holder->fetch(0);
        else if (owner)
            owner->refresh(object, 0);
        showError(string("Couldn't change ") + autoset.slot->label(), reply);
    }

    const SAutoset& autoset;
    const Reference<IObject> object;
    IView* const editor; // keeps this listener alive; may be gone when a reply comes, which doesn't use it
    bool isBusy = false; // blocks re-entry: the editor also fires when it loads or its list changes
};

} // namespace

SAutoset& sautoset(const char* name) { return declareSlot<SAutoset>(name); }

void SAutoset::realize(SlotMaster* master) {
    setPath = master->getType()->routerPath;
    if (!slot || !setPath) refuse(*this);
    master->addChild(this, slot);
    master->addChild(this, &declare<MemberFinder>(slot));
}

member SAutoset::getMbr() { return slot->getMbr(); }

IConvertor* SAutoset::createConvertor() { return slot->getConvertor(); }

void SAutoset::addView(IObjectPane* pane, void* record, bool readOnly, Views& views) {
    if (slot->isOmitted(record)) return;
    slot->addView(pane, record, isLocked(slot, record, readOnly), views);
    IView* editor = views.find(slot);
    if (!editor) return;
    views.add(this, editor);
    vector<IView*> parts{editor};
    for (unsigned i = 0; i < parts.size(); ++i) {
        if (auto* list = dynamic_cast<IFinalChoice*>(parts[i])) list->takeOnlyFinalChoices();
        parts[i]->collectParts(parts);
    }
    editor->addValueListener(new AutosetListener(*this, static_cast<IObject*>(record), editor));
}
