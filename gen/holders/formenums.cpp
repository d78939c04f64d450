/*
 * Makes value lists that depend on a form's object. Both holders build a new list in getFor() and
 * leave callers without a form to the base's plain list. Either list passes its calls to another
 * enumeration through inner(). One has that enumeration fixed at construction and narrows it by
 * conditions; the other looks it up from the id that a view shows, keeps it, and drops it as soon
 * as the view changes.
 */
#include "gen/holders/formenums.h"

#include "api/container/iobjectmap.h"
#include "api/object/iobject.h"
#include "base/listeners.h"
#include "base/predicate.h"
#include "gen/holders/fieldview.h"
#include "gen/holders/forwardingenum.h"
#include "gen/holders/functionholder.h"
#include "ui/objwin/iobjectpane.h"

namespace {

class FilteredEnum : public ForwardingEnum {
public:
    FilteredEnum(IEnum* names, IObject* object, const vector<enumfilter::Entry>& entries)
        : names(names), object(object), entries(entries) {}

    // The conditions are tested at each call, so the result follows the object's present state.
    void values(vector<unsigned>& out) override {
        for (auto [value, condition] : entries)
            if (!condition || condition->test(object)) out.push_back(value);
    }
    // The forwarding version would answer for `names`, whose values aren't limited to the entries.
    bool offers(unsigned value) override { return IEnum::offers(value); }

private:
    IEnum* inner() override { return names; }

    const Reference<IEnum> names;
    const Reference<IObject> object;
    const vector<enumfilter::Entry>& entries; // in the declaration, which is never freed
};

// The list of a remapenum. It holds the pane, and the pane's views hold the list. The circle is broken when
// the window is destroyed: the pane then releases its views.
class FollowingEnum : public ForwardingEnum, public IEventSource {
public:
    FollowingEnum(CEnum* base, IObjectMap* objects, IObjectPane* pane, IView* view)
        : base(base), objects(objects), pane(pane), view(view) {
        view->addValueListener(viewListener);
    }
    ~FollowingEnum() override {
        dropList();
        view->removeValueListener(viewListener);
    }

    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }

private:
    // Reads the id in the view, finds that object in the map and asks `base` for its list. The
    // list is kept until dropList(); a null result isn't, so the next call tries again.
    IEnum* inner() override {
        if (list) return list;
        const auto* id = static_cast<const unsigned*>(view->getValue());
        IObject* chosen = objects && id ? objects->find(*id) : nullptr;
        list = chosen ? base->getFor(chosen, pane) : nullptr;
        listSource = list ? list->getEventSource() : nullptr;
        // Changes inside the chosen object's list must reach our own listeners too, since they
        // only know this object as the source.
        if (listSource) listSource->addListener(listListener);
        return list;
    }
    void dropList() {
        // This must come before listSource is cleared, or the old list would go on calling this
        // one.
        if (listSource) listSource->removeListener(listListener);
        listSource = nullptr;
        list = nullptr;
    }
    void onViewChanged(IEvent*) {
        // The old list goes first: a listener that asks for values during the event then gets
        // those of the new choice.
        dropList();
        tellListeners(createEnumEvent(IEnumEvent::Settled, noID));
    }
    void tellListeners(IEvent* event) {
        // A listener may release the last reference to this list while tell() is still working on
        // its member.
        const Reference<IEnum> self = this;
        listeners.tell(event);
    }

    CEnum* const base;
    const Reference<IObjectMap> objects; // may be null
    const Reference<IObjectPane> pane;
    const Reference<IView> view;
    Reference<IEnum> list; // of the chosen object, once somebody has asked
    Reference<IEventSource> listSource;
    Listeners listeners;
    const Reference<EventListener> viewListener = bindMember(this, &FollowingEnum::onViewChanged);
    const Reference<EventListener> listListener = bindMember(this, &FollowingEnum::tellListeners);
};

} // namespace

CEnum* cenum(const enumfilter& list) {
    // Each FilteredEnum refers to the entries instead of copying them, so they need a copy that
    // outlives the caller's argument.
    const enumfilter* kept = &declare<enumfilter>(list);
    return formHolderOf(list.base, [=](IObject* object, IObjectPane* pane) {
        return new FilteredEnum(kept->base->getFor(object, pane), object, kept->entries);
    });
}

CEnum* cenum(const remapenum& list) {
    return formHolderOf(list.base, [=](IObject* object, IObjectPane* pane) -> IEnum* {
        // Without a pane or a view there is no id to follow, so the form gets no list.
        IView* view = pane ? findFieldView(pane, object, list.view) : nullptr;
        return view ? new FollowingEnum(list.base, getObjectMap(list.path), pane, view) : nullptr;
    });
}
