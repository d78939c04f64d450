#include "ui/objwin/conditions.h"

#include "base/contains.h"
#include "base/eventlistener.h"
#include "base/predicate.h"
#include "ui/view/focuskeeper.h"
#include "wtk/window/iwindow.h"

class Conditions::Condition : public ViewCondition, public ViewSwitch {
public:
    Condition(Conditions* all, Condition* rootOrNull, bool hides)
        : all(all), root(rootOrNull ? rootOrNull : this), hides(hides) {}
    ~Condition() override {
        for (const Trigger& trigger : triggers) trigger.view->removeValueListener(listener);
    }

    void addTrigger(IView* view, Predicate* predicate) override;
    ViewCondition* orElse() override;
    void addView(IView* view) override;
    void keepValues() override { root->suspends = true; }

    // Used only on a root: the first condition of a chain of alternatives
    const ViewList& getSwitchedViews() override { return views; }
    bool isOn() override { return state; }
    bool wasOn(const WasActive& wasActive) override;

    bool evaluate(); // for a root: switches its views if the result has changed; answers whether it has

private:
    struct Trigger {
        Reference<IView> view;
        Predicate* predicate;

        bool accepts(const void* value) const { return !value || predicate->test(value); }
        bool holds() const { return view->isActive() && accepts(view->getValue()); }
    };

    void onValue(IEvent*);
    bool holds() const;
    void govern(IView* view) const;

    const Reference<Conditions> all;
    Condition* const root; // the first of the chain of alternatives; it keeps this condition alive
    const bool hides;
    const Reference<EventListener> listener = bindMember(this, &Condition::onValue);
    vector<Trigger> triggers;
    Reference<Condition> alternative;

    // Used only on a root
    vector<Reference<IView>> views;
    bool state = true;
    bool suspends = false;
};

void Conditions::Condition::addTrigger(IView* view, Predicate* predicate) {
    view->addValueListener(listener);
    triggers.push_back({view, predicate});
    onValue(nullptr);
}

ViewCondition* Conditions::Condition::orElse() {
    if (!alternative) alternative = new Condition(all, root, hides);
    return alternative;
}

void Conditions::Condition::addView(IView* view) {
    root->views.push_back(view);
    if (!root->state) root->govern(view);
}

void Conditions::Condition::onValue(IEvent*) {
    const Reference<Condition> kept = root;
    if (root->evaluate()) all->retest();
}

bool Conditions::Condition::holds() const {
    return std::all_of(triggers.begin(), triggers.end(), [](auto& trigger) { return trigger.holds(); }) ||
           (alternative && alternative->holds());
}

bool Conditions::Condition::wasOn(const WasActive& wasActive) {
    const auto held = [&](const Trigger& trigger) {
        IView* const view = trigger.view;
        return wasActive(view) &&
               trigger.accepts(view->getLastEdit() == noEdit ? view->getValue() : view->getRecordValue());
    };
    return std::all_of(triggers.begin(), triggers.end(), held) ||
           (alternative && alternative->wasOn(wasActive));
}

bool Conditions::Condition::evaluate() {
    if (holds() == state) return false;
    state = !state;
    const FocusKeeper keeper(all->window);
    for (IView* view : views) govern(view);
    for (unsigned i = 0; state && i < views.size(); ++i) views[i]->followTwins();
    if (hides && all->window && all->window->isRealized()) all->window->relayout();
    return true;
}

void Conditions::Condition::govern(IView* view) const {
    if (suspends) state ? view->resume() : view->suspend();
    if (hides)
        state ? view->show() : view->hide();
    else
        state ? view->enable() : view->disable();
}

Conditions::Conditions(IWindow* window) : window(window) {}

Conditions::~Conditions() = default;

ViewCondition* Conditions::create(bool hide) {
    roots.push_back(new Condition(this, nullptr, hide));
    switches.push_back(roots.back().get());
    return roots.back();
}

// A chain of conditions that trigger each other settles within as many rounds as there are conditions, and
// one more shows what they have revealed. The limit also stops conditions that switch each other in a circle.
void Conditions::retest() {
    if (std::exchange(testing, true)) return;
    const vector<Reference<Condition>> tested = roots;
    bool changed = true;
    for (unsigned round = 0; changed && round <= tested.size(); ++round) {
        changed = false;
        for (Condition* root : tested) changed |= root->evaluate();
        if (!changed) changed = reveal();
    }
    testing = false;
}

// While a save is unanswered, the record holds what it carries. So a view that was revealed stays so until it
// is switched off, or loaded after the answer.
bool Conditions::reveal() {
    ViewList added, kept, left;
    for (IView* view : findSwitchedOnByUser(switches))
        if (!contains(revealed, view)) added.push_back(view);
    const vector<IView*> off = findSwitchedOff(switches);
    for (IView* view : revealed) (view->isActive() && !contains(off, view) ? kept : left).push_back(view);
    revealed = kept;
    revealed.insert(revealed.end(), added.begin(), added.end());
    revealViews(left, false);
    revealViews(added, true);
    return !added.empty();
}

void Conditions::concealAll() {
    for (IView* view : std::exchange(revealed, {})) view->setRevealed(false);
}

void Conditions::clear() {
    const vector<Reference<Condition>> leaving = std::move(roots);
    const ViewSwitches leavingToo = std::move(switches);
    const ViewList revealedOnes = std::move(revealed);
    window = nullptr;
}

void Conditions::spareToldValues(const std::function<void()>& store) {
    const Reference<Conditions> kept = this;
    const ViewList spared = findSwitchedOffAsTold(switches);
    for (IView* view : spared) view->suspend();
    sparing = true;
    store();
    sparing = false;
    for (IView* view : spared) view->resume();
}
