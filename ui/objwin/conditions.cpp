#include "ui/objwin/conditions.h"

#include "base/eventlistener.h"
#include "base/predicate.h"
#include "wtk/window/iwindow.h"

class Conditions::Condition : public ViewCondition {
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

    bool evaluate(); // of a root: switches its views, and answers whether it had to

private:
    struct Trigger {
        Reference<IView> view;
        Predicate* predicate;

        bool holds() const {
            if (!view->isActive()) return false;
            const void* value = view->getValue();
            return !value || predicate->test(value);
        }
    };

    void onValue(IEvent*);
    bool holds() const;
    void govern(IView* view) const;

    const Reference<Conditions> all;
    Condition* const root; // holds this one, as the first of the alternatives
    const bool hides;
    const Reference<EventListener> listener = bindMember(this, &Condition::onValue);
    vector<Trigger> triggers;
    Reference<Condition> alternative;

    // Of a root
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

bool Conditions::Condition::evaluate() {
    if (holds() == state) return false;
    state = !state;
    for (IView* view : views) govern(view);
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
    return roots.back();
}

// No chain is longer than the conditions are many; the bound ends those that govern each other in a circle.
void Conditions::retest() {
    if (std::exchange(testing, true)) return;
    const vector<Reference<Condition>> tested = roots;
    bool changed = true;
    for (unsigned round = 0; changed && round < tested.size(); ++round) {
        changed = false;
        for (Condition* root : tested) changed |= root->evaluate();
    }
    testing = false;
}

void Conditions::clear() {
    const vector<Reference<Condition>> leaving = std::move(roots);
    window = nullptr;
}
