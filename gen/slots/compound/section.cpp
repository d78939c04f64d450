#include "gen/slots/compound/section.h"

#include <functional>

#include "api/object/iobject.h"
#include "api/object/passwords.h"
#include "api/object/savechange.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/standaloneowner.h"
#include "gen/slots/kit/valueslot.h"
#include "gen/type/views.h"
#include "ui/objwin/iobjectpane.h"
#include "ui/view/hiddenview.h"

namespace {

using Nested = Reference<IObject>;

// Passes everything on to the section's own object. Subclasses say where its fields lie in a message.
class SectionBinder : public CompositeBinder, public IPasswordKeeper {
public:
    void unpack(const nv::message& message, void* nested) override {
        const Nested object = objectIn(nested);
        read(message, [&](const nv::message& fields) {
            object->unpack(fields);
            if (!isSavedWithin(object)) object->getOwner()->changed(object);
        });
    }
    void pack(nv::message& message, void* nested) override {
        write(message, [&](nv::message& fields) { objectIn(nested)->pack(fields); });
    }

    void packPasswords(nv::message& message, void* nested) override {
        write(message, [&](nv::message& fields) { ::packPasswords(objectIn(nested), fields); });
    }
    // The section's passwords are fields of an object of their own (IRecordCopy).
    bool isEdited(void*) override { return false; }
    void setEdited(void*, bool) override {}

protected:
    using Reader = std::function<void(const nv::message&)>;
    using Writer = std::function<void(nv::message&)>;

private:
    // The unanswered changes then have yet to be laid over the values, and whoever does so tells the
    // listeners.
    static bool isSavedWithin(IObject* object) {
        while (object && !isBeingSaved(object)) object = findOuterObject(object);
        return object;
    }
    static IObject* objectIn(void* nested) { return *static_cast<Nested*>(nested); }

    virtual void read(const nv::message& message, const Reader& reader) = 0;
    virtual void write(nv::message& message, const Writer& writer) = 0;
};

class SameMessageBinder : public SectionBinder {
public:
    bool has(const nv::message&) override { return false; }

private:
    void read(const nv::message& message, const Reader& reader) override { reader(message); }
    void write(nv::message& message, const Writer& writer) override { writer(message); }
};

class SubMessageBinder : public SectionBinder {
public:
    explicit SubMessageBinder(nv::message_id field) : field(field) {}

    bool has(const nv::message& message) override { return message.hasField(field.tag()); }
    bool isFor(unsigned key) override { return key == id2unsigned(field); }

private:
    void read(const nv::message& message, const Reader& reader) override {
        if (has(message)) reader(innerOf(message));
    }
    // Other sections may have written into the same field.
    void write(nv::message& message, const Writer& writer) override {
        nv::message inner = has(message) ? innerOf(message) : nv::message();
        writer(inner);
        message.setMessageBytes(field.tag(), flattened(inner));
    }
    nv::message innerOf(const nv::message& message) const {
        return nv::message(*message.findMessageBytes(field.tag()));
    }

    const nv::message_id field;
};

// Stands for the section among the views of the outer object. When the section's condition hides or disables
// this view, all the section's views follow.
class SectionView : public HiddenView {
public:
    SectionView(Nested& inRecord, const Views& views)
        : HiddenView(nullptr), inRecord(inRecord), shown(inRecord), views(views) {}

    void load() override { takeBack(); }
    void store() override { takeBack(); }
    EditNumber getLastEdit() override { return views.getLastEdit(); }
    void loadOverEdits(EditNumber) override { takeBack(); } // the edits are those of its views

    void show() override { forAll(&IView::resume, &IView::show); }
    void hide() override { forAll(&IView::suspend, &IView::hide); }
    void enable() override { forAll(&IView::resume, &IView::enable); }
    void disable() override { forAll(&IView::suspend, &IView::disable); }

private:
    // Resetting the outer record gives it a new nested object, but the views stay bound to the old object,
    // `shown`. So `shown` takes the new object's values, and replaces it in the record.
    void takeBack() {
        if (inRecord == shown) return;
        shown->setToDefaults();
        shown->getCType()->getLayout().copy(shown, inRecord);
        inRecord = shown;
        shown->getOwner()->changed(shown);
    }
    void forAll(void (IView::*first)(), void (IView::*then)()) {
        for (IView* view : views) {
            if (!view) continue;
            (view->*first)();
            (view->*then)();
        }
    }

    Nested& inRecord; // the outer object outlives the view
    const Nested shown;
    const Views views;
};

} // namespace

SMessage& SMessage::id(nv::message_id field) { return bound(*this, new SubMessageBinder(field)); }

SMessage& SMessage::add(Slot& slot) {
    nestedType->add(slot);
    return *this;
}

SMessage& SMessage::add(SlotCondition& condition) {
    nestedType->add(condition);
    return *this;
}

void SMessage::realize(SlotMaster* master) {
    if (!binder) field(new SameMessageBinder);
    if (!master->getType()) refuseDeclaration({"section <", name, "> must be a slot of a type"});
    nestedType->routerPath = master->getType()->routerPath;
    nestedType->realize();
    section = nestedType;
    master->allocateFor<Nested>(this, true);
    master->registerSlot(this, false, false);
}

void SMessage::ctor(void* record) {
    giveStandaloneOwner(*new (memberIn(record)) Nested(nestedType->create()), static_cast<IObject*>(record));
}

void* SMessage::remap(void* record) { return valueIn<Nested>(record).get(); }

void SMessage::dtor(void* record) { valueIn<Nested>(record).~Nested(); }

void SMessage::copy(void* toRecord, const void* fromRecord) {
    nestedType->getLayout().copy(valueIn<Nested>(toRecord), valueIn<Nested>(fromRecord));
}

void SMessage::addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    Nested& nested = valueIn<Nested>(record);
    IObject* const outer = pane->setObject(nested);
    const Reference<IView> section =
        new SectionView(nested, nestedType->addViews(pane, nested, readOnlyWindow));
    pane->setObject(outer);
    pane->addView(name, section, {});
    views.add(this, section);
}

SMessage& smessage() { return declareSlot<SMessage>(nullptr); }
