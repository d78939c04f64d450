/*
 * Offers numbers that the router computes from the fields of a form. The first use looks for the
 * views by name, and if one is missing, a timer tries again once the form is built. From then on
 * each change in a view runs refresh(), which sends a request only if every view shows a value and
 * the values differ from those last sent. A good reply replaces the offered numbers and tells the
 * listeners. Callers without a form get a list that offers nothing but can name any number.
 */
#include "api/object/iobject.h"
#include "api/routing/handler.h"
#include "base/contains.h"
#include "base/listeners.h"
#include "base/textattrs.h"
#include "gen/holders/fieldview.h"
#include "gen/holders/formenums.h"
#include "gen/holders/functionholder.h"
#include "ui/objwin/iobjectpane.h"
#include "values/convertors/numbers.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/timer.h"

namespace {

// Offers nothing, and names every value by its digits.
class DecimalEnum : public IEnum {
public:
    void values(vector<unsigned>&) override {}
    bool name(unsigned value, string* out) override {
        if (out) *out = number2string(value, 10);
        return true;
    }
};

// Asks the router when it is first used, and again whenever the views that it watches show other values.
// It holds the pane, and the pane's views hold this list. The circle is broken when the window is destroyed:
// the pane then releases its views.
class QueryEnum : public DecimalEnum, public IEventSource {
public:
    // Splits the parameters: those with a name become sources to watch, and one without a name
    // stands for the object's id, which is read once, here.
    QueryEnum(const queryenum& query, IObject* object, IObjectPane* pane)
        : query(query), object(object), pane(pane) {
        for (auto [view, field] : query.params) {
            if (view)
                sources.push_back({view, field});
            else
                objectID = object->getID();
        }
    }
    ~QueryEnum() override {
        // The timer, the request and the views all call listeners that are bound to this object,
        // so each must let go before it is destroyed.
        removeTimer(builtListener, nullptr);
        getGlobalHandler()->cancel(replyListener);
        // The views are sure to be set only when isWatching is true; before that, some may be null
        // and none has the listener.
        for (Source& source : sources)
            if (isWatching) source.view->removeValueListener(viewListener);
    }

    // Gives the numbers of the last good reply, and none before the first. The call also starts
    // the watching, so a list that nobody uses sends no request.
    void values(vector<unsigned>& out) override {
        watchViews();
        out = offered;
    }
    bool name(unsigned value, string* out) override {
        watchViews();
        // A number that isn't offered has no name here, unlike in DecimalEnum.
        return contains(offered, value) && DecimalEnum::name(value, out);
    }
    unsigned attrs(unsigned value) override { return contains(marked, value) ? boldAttrs : plainAttrs; }

    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }

private:
    struct Source {
        const char* name;
        unsigned field;
        Reference<IView> view = {};
    };

    bool findViews();
    void watchViews();
    void onFormBuilt(IEvent*);
    void refresh(IEvent*);
    void onReply(IMessageEvent* event);

    const queryenum& query; // in the declaration, which is never freed
    const Reference<IObject> object;
    const Reference<IObjectPane> pane;
    unsigned objectID = noID;
    vector<Source> sources;
    // Once isWatching is true it stays so, and every source then has its view and our listener on
    // it.
    bool isWatching = false, hasAsked = false;
    vector<unsigned> lastAsked; // what the views showed at the last request
    vector<unsigned> offered, marked;
    Listeners listeners;
    const Reference<EventListener> viewListener = bindMember(this, &QueryEnum::refresh);
    const Reference<EventListener> builtListener = bindMember(this, &QueryEnum::onFormBuilt);
    const Reference<EventListener> replyListener = bindMember(this, &QueryEnum::onReply);
};

// Can be called repeatedly: views found earlier are kept. Without any sources the result is true,
// and the request can go out at once.
bool QueryEnum::findViews() {
    for (Source& source : sources)
        if (!source.view) source.view = pane->findView(source.name);
    return std::all_of(sources.begin(), sources.end(),
                       [](const Source& source) { return source.view.get(); });
}

void QueryEnum::watchViews() {
    if (isWatching) return;
    if (!findViews()) { // a view may come further down in a form that is still being filled
        // values() and name() may come here many times before the form is complete; the check
        // keeps it to one timer.
        if (!hasTimer(builtListener, nullptr)) addTimer(0, builtListener, nullptr, false);
        return;
    }
    // Set before the listeners are added, so that a nested call returns at once and adds none
    // twice.
    isWatching = true;
    removeTimer(builtListener, nullptr);
    for (Source& source : sources) source.view->addValueListener(viewListener);
    refresh(nullptr);
}

void QueryEnum::onFormBuilt(IEvent*) {
    if (!castTo<IWindow>(pane)->isRealized()) return; // the form has gone
    for (Source& source : sources) {
        // By now the form is complete, so a view still missing was left out of it. findFieldView()
        // can make one for the record's value; null means that the declaration names a field that
        // doesn't exist.
        if (!source.view) source.view = findFieldView(pane, object, source.name);
        if (!source.view) refuseDeclaration({"unknown view <", source.name, ">"});
    }
    watchViews();
}

// Collects the values in the order of the sources. After a request with {3, 7}, an event that
// leaves the views at 3 and 7 sends nothing, while {3, 8} sends a new request.
void QueryEnum::refresh(IEvent*) {
    nv::message request;
    vector<unsigned> shown;
    for (Source& source : sources) {
        const auto* value = static_cast<const unsigned*>(source.view->getValue());
        // An incomplete question isn't sent. lastAsked and the offered numbers stay, so a view
        // that returns to its former value causes no new request.
        if (!value || *value == noID) return;
        shown.push_back(*value);
        request.setU32(nv::u32_id(source.field).tag(), *value);
    }
    // hasAsked is needed for a query without sources: `shown` and lastAsked are then both empty,
    // and comparing them alone would hold back even the first request.
    if (std::exchange(hasAsked, true) && shown == lastAsked) return;
    lastAsked = shown;
    if (objectID != noID) request.setU32(STD_ID, objectID);
    getGlobalHandler()->cancel(replyListener); // a late answer to the question before must not win
    getGlobalHandler()->request(query.command, query.path, request, replyListener, 0);
}

void QueryEnum::onReply(IMessageEvent* event) {
    const nv::message reply = event->getMessage();
    // After an error the numbers of the last good reply stay on offer.
    if (isError(reply)) return;
    offered = reply.getU32Array(nv::u32_array_id(query.valuesField).tag());
    const unsigned markedTag = nv::u32_array_id(query.markedField).tag();
    if (query.markedField != noID && reply.hasArray(markedTag)) marked = reply.getU32Array(markedTag);
    // Keeps this list alive in case a listener releases the last other reference to it during
    // tell().
    const Reference<IEnum> self = this;
    listeners.tell(createEnumEvent(IEnumEvent::Settled, noID));
}

} // namespace

CEnum* cenum(const queryenum& list) {
    const queryenum* kept = &declare<queryenum>(list);
    // The inner holder serves callers without a form, such as tables, with a DecimalEnum.
    return formHolderOf(holderOf([] { return new DecimalEnum; }), [=](IObject* object, IObjectPane* pane) {
        return new QueryEnum(*kept, object, pane);
    });
}
