/*
 * Arranges views on several pages and shows the first one whose case accepts the current value of
 * a source. An event from the source, a load and an update all end in select(), which finds the
 * case, turns the page and then marks its views as revealed or no longer so. Loading reaches the
 * groups of all pages, whereas getShownGroups hands out those of the current page alone. Filling
 * has a fixed order: a case must be begun first, and views, grids and separators then land on the
 * newest page.
 */
#include "ui/objwin/deckview.h"

#include <cstring>
#include <functional>
#include <optional>

#include "api/object/iobject.h"
#include "base/contains.h"
#include "ui/objwin/nestingview.h"
#include "ui/objwin/viewswitch.h"
#include "ui/view/focuskeeper.h"
#include "wtk/panes/deckpane.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/tabs/tabpane.h"

namespace {

class ViewValueSource : public ValueSource {
public:
    explicit ViewValueSource(IView* view) : view(view) {}
    void addListener(EventListener* listener) override { view->addValueListener(listener); }
    void removeListener(EventListener* listener) override { view->removeValueListener(listener); }
    const void* getValue() override { return view->getValue(); }
    // If the user has changed the view from 1 to 2, getValue gives 2 and this gives 1, the value
    // in the record. Without an edit both are the same.
    const void* getToldValue() override {
        return view->getLastEdit() == noEdit ? view->getValue() : view->getRecordValue();
    }
    EditNumber getLastEdit() override { return view->getLastEdit(); }

private:
    const Reference<IView> view;
};

// Reads the value straight from the object's memory. It inherits the defaults for edits, so the
// told value equals the current one and a deck with this source reveals nothing.
class MemberValueSource : public ValueSource {
public:
    MemberValueSource(IObject* object, unsigned offset) : object(object), offset(offset) {}
    void addListener(EventListener* listener) override {
        if (owner) owner->addListener(object, listener);
    }
    void removeListener(EventListener* listener) override {
        if (owner) owner->removeListener(object, listener);
    }
    const void* getValue() override { return reinterpret_cast<const char*>(object.get()) + offset; }

private:
    const Reference<IObject> object;
    // Must be declared after `object`, from which it is initialized. It may be null; then nobody
    // tells of changes, and the deck looks at the value again only when it is loaded, updated or
    // selected.
    const Reference<IObjectOwner> owner = object->getOwner();
    const unsigned offset;
};

using DeckMatch = std::function<bool(const void* value)>;

struct DeckCase : IBase {
    explicit DeckCase(const DeckMatch& matches) : matches(matches) {}
    EditNumber getLastEdit() const { return groups.getLastEdit(); }

    const DeckMatch matches;
    const Reference<FieldPane> page = createPage(0);
    ViewList views;
    ViewList revealed; // all views, and their parts, while only an edit of the user has turned to this page
    ViewGroups groups; // first for the deck's object, then for other objects with fields on the page
};

class Deck : public NestingView<DeckView> {
public:
    Deck(IObject* object, ValueSource* source, ITabPane* tabs, int tabIndex);
    // The listener captures a bare `this`, and the source may live longer than the deck.
    ~Deck() override { source->removeListener(sourceListener); }

    void addCase(const vector<unsigned>& values) override;
    void addCase(bool (*accepts)(const void*)) override { beginCase(accepts); }
    void addCase(bool (*accepts)(const void*, void*), void* context) override {
        beginCase([=](const void* value) { return accepts(value, context); });
    }
    ObjectGrid* addGrid(const string& title, unsigned columns) override;
    void addView(IView* view, const string& unit) override;
    void addConditionalView(IView* view, ViewCondition* condition, const string& unit) override;
    void addSeparator() override { addSeparatorRow(getNewestCase()->page); }
    IObject* setObject(IObject* other) override;
    void select() override;

    IWindow* getLabel() override { return pages; }
    void load() override { refresh(&IViewGroup::load); }
    void update() override { refresh(&IViewGroup::update); }
    void storeTentatively() override {
        // Notes the page before its views are stored, for loadOverEdits to compare with. With no
        // page shown this is noCase, which still differs from an empty optional.
        sentCase = current;
        NestingView::storeTentatively();
    }
    void setNew(bool isNowNew) override;
    EditNumber getLastEdit() override { return getLastEditOf(cases); }
    void loadOverEdits(EditNumber last) override;

private:
    static constexpr int noCase = -1;

    const ViewGroups& getShownGroups() override { return current == noCase ? none : cases[current]->groups; }
    DeckCase* getNewestCase();
    void beginCase(const DeckMatch& matches);
    int findCase(const void* value);
    void reveal();
    void refresh(void (IViewGroup::*operation)());

    const Reference<IObject> object;
    const Reference<ValueSource> source;
    const Reference<EventListener> sourceListener = bindFunction([this](IEvent*) { select(); });
    const Reference<DeckPane> pages = createDeckPane();
    const Reference<ITabPane> tabs;
    const int tabIndex;

    vector<Reference<DeckCase>> cases;
    // getShownGroups returns a reference, so the empty list has to live as long as the deck.
    const ViewGroups none = {};
    int current = noCase;
    std::optional<int> sentCase;       // the case shown at the last save, until the router accepts that save
    IViewGroup* addingGroup = nullptr; // the newest case's group that addView adds to
    bool isNew = false;
};

Deck::Deck(IObject* object, ValueSource* source, ITabPane* tabs, int tabIndex)
    : object(object), source(source), tabs(tabs), tabIndex(tabIndex) {
    source->addListener(sourceListener);
}

// Filling

void Deck::addCase(const vector<unsigned>& values) {
    // The values are copied into the function because it stays in the case after this call. It
    // reads four bytes through an untyped pointer, which findCase has already found not to be
    // null.
    beginCase([values](const void* value) {
        unsigned number;
        std::memcpy(&number, value, sizeof number);
        return contains(values, number);
    });
}

// The case's group listens to no owner: the group that holds the deck hears of changes and updates the deck,
// which passes the update on.
void Deck::beginCase(const DeckMatch& matches) {
    auto* added = new DeckCase(matches);
    cases.push_back(added);
    added->groups.setNew(isNew);
    addingGroup = added->groups.add(object, nullptr);
    added->page->setVisible(false);
    pages->add(added->page);
    // The first case becomes current at once, so a page is chosen before the source is first
    // asked. Later cases leave the choice alone.
    if (current != noCase) return;
    current = 0;
    pages->setCurrent(current);
}

// Stops a declaration that adds something before its first addCase.
DeckCase* Deck::getNewestCase() {
    check(!cases.empty());
    return cases.back();
}

ObjectGrid* Deck::addGrid(const string& title, unsigned columns) {
    ObjectGrid* grid = createObjectGrid(object, title, columns);
    addView(grid, "");
    return grid;
}

void Deck::addView(IView* view, const string& unit) {
    FieldPane* page = getNewestCase()->page;
    addingGroup->add(nullptr, view);
    // The case lists its views besides the group, since select and reveal go through them page by
    // page.
    getNewestCase()->views.push_back(view);
    addRow(page, view, unit);
}

void Deck::addConditionalView(IView* view, ViewCondition* condition, const string& unit) {
    // The view gets its row first, because a condition that does not hold disables or hides the
    // view as soon as it is added.
    addView(view, unit);
    condition->addView(view);
}

// Views added from now on belong to the other object, until the next call or the next case, which
// starts again with the deck's own object. The answer is the previous object, so that the caller
// can switch back.
IObject* Deck::setObject(IObject* other) {
    IViewGroup* added = getNewestCase()->groups.add(other, other->getOwner());
    return std::exchange(addingGroup, added)->getObject();
}

void Deck::setNew(bool isNowNew) {
    isNew = isNowNew;
    for (DeckCase* one : cases) one->groups.setNew(isNew);
}

// Choosing the page

int Deck::findCase(const void* value) {
    // The first match wins: with cases {1, 2} and {2, 3}, the value 2 gives page 0, and 5 gives
    // noCase. A null value gives noCase without asking any case.
    for (unsigned i = 0; value && i < cases.size(); ++i)
        if (cases[i]->matches(value)) return int(i);
    return noCase;
}

void Deck::select() {
    const int chosen = findCase(source->getValue());
    const bool turns = chosen != current;
    // Has to run while `current` still names the page that is being left, since getShownGroups
    // goes by it.
    if (turns) cancelValidation();
    const FocusKeeper keeper(pages);
    current = chosen;
    pages->setCurrent(current);
    if (tabs) tabs->setTabShown(tabIndex, current != noCase);
    // Goes through a copy, so that the loop does not depend on the list staying unchanged during
    // the calls.
    if (turns && current != noCase)
        for (IView* view : ViewList(cases[current]->views)) view->followTwins();
    // Needed even if the page stays: a save or a load can change the told value alone.
    reveal();
}

// A page is revealed while it is current but the told value would choose another. If the user
// turns from page 0 to page 1, `told` is 0 and page 1 is revealed; once the told value chooses
// page 1 too, it no longer is.
void Deck::reveal() {
    const int told = findCase(source->getToldValue());
    for (int i = 0; i < int(cases.size()); ++i) {
        const Reference<DeckCase> page = cases[i];
        const bool isRevealed = i == current && i != told;
        // A filled list stands for the revealed state, so views are told only when that state
        // changes. The list also ensures that the views told later are the same ones as before.
        if (isRevealed == !page->revealed.empty()) continue;
        if (isRevealed) page->revealed = withParts(page->views);
        revealViews(isRevealed ? page->revealed : std::exchange(page->revealed, {}), isRevealed);
    }
}

// Hidden pages are refreshed as well, and before the choice, so a page that select turns to
// already has its new values.
void Deck::refresh(void (IViewGroup::*operation)()) {
    for (DeckCase* one : cases) one->groups.each(operation);
    select();
}

// A save carries only the page that is shown. If the user has turned to another page since the save, the
// edits on that page were never sent, and so must be kept.
void Deck::loadOverEdits(EditNumber last) {
    // Say page 0 was sent with `last` 5, and the user then turned to page 1 with edit 7. Page 1 is
    // spared and gets noEdit, while page 0 gets 5. The comparison of edits makes sure that the
    // user turned the page, and not a newly told value.
    const bool showsUnsent = sentCase && current != *sentCase && source->getLastEdit() > last;
    const int spared = showsUnsent ? current : noCase;
    sentCase.reset();
    for (int i = 0; i < int(cases.size()); ++i) cases[i]->groups.loadOverEdits(i == spared ? noEdit : last);
    select();
}

} // namespace

ValueSource* createViewValueSource(IView* selector) { return new ViewValueSource(selector); }

ValueSource* createMemberValueSource(IObject* object, const member& field) {
    // The cases made from lists of values read exactly this many bytes, so a smaller field would
    // bring in its neighbours' bytes.
    check(field.type && field.type->size == sizeof(unsigned));
    return new MemberValueSource(object, field.offset);
}

DeckView* createDeckView(IObject* object, ValueSource* source, ITabPane* tabsOrNull, int tabIndex) {
    return new Deck(object, source, tabsOrNull, tabIndex);
}
