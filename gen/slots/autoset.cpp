#include "gen/slots/autoset.h"

#include "api/object/iobject.h"
#include "api/owners/iobjectholder.h"
#include "api/routing/handler.h"
#include "api/routing/showerror.h"
#include "gen/type/ctype.h"
#include "gen/type/question.h"
#include "gen/type/views.h"

namespace {

// A type places children after all its own slots. This one comes behind the wrapped slot, and then tells the
// parent where that has its member.
class MemberFinder : public Slot {
public:
    explicit MemberFinder(Slot* wrapped) : wrapped(wrapped) {}

    void realize(SlotMaster* master) override { master->getType()->shareMember(parent, wrapped); }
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
        editor->store();
        nv::message request;
        autoset.slot->binder->pack(request, autoset.slot->memberIn(object));
        const auto onReply = [self = Reference<AutosetListener>(this)](const nv::message& reply) {
            if (isError(reply)) self->onRefused(reply);
        };
        if (IObjectHolder* holder = getObjectHolder(autoset.setPath))
            holder->storeFields(request, bindReply(onReply));
        else
            getGlobalHandler()->request(CMD_SET, autoset.setPath, request, bindReply(onReply), 0);
    }

    // The object may be a section of the item, whose own owner fetches nothing.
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
    IView* const editor; // which keeps the listener; a reply may come later, and doesn't touch it
    bool isBusy = false; // the editor also tells of its loads, and of changes of its list
};

} // namespace

SAutoset& sautoset(const char* name) { return declareSlot<SAutoset>(name); }

void SAutoset::realize(SlotMaster* master) {
    setPath = master->getType()->routerPath;
    if (!slot || !slot->binder || !setPath)
        refuseDeclaration({"sautoset <", name, "> needs a path, and a slot with an id"});
    master->addChild(this, slot);
    master->addChild(this, &declare<MemberFinder>(slot));
}

member SAutoset::getMbr() { return slot->getMbr(); }

IConvertor* SAutoset::createConvertor() { return slot->getConvertor(); }

void SAutoset::addView(IObjectPane* pane, void* record, bool readOnly, Views& views) {
    slot->addView(pane, record, readOnly, views);
    IView* editor = views.find(slot);
    if (!editor) return;
    views.add(this, editor);
    editor->addValueListener(new AutosetListener(*this, static_cast<IObject*>(record), editor));
}
