#pragma once

#include "base/ieventsource.h"
#include "base/listeners.h"
#include "ui/view/iview.h"
#include "wtk/window/iwindow.h"

// What all kinds of views share: the name, a row in the label, the nesting of enable and show, and the value
// listeners. Widgets and lists may outlive a view, and its value listeners may end it, so every listener that
// leads to a view is made with `on` or `guard`: those keep it alive for the call, and do nothing once it is
// gone.
class FieldView : public IView {
public:
    explicit FieldView(const string& name);
    ~FieldView() override;

    IWindow* getLabel() override { return createViewLabel(name + ":"); }
    void store() final { write(false); }
    void storeTentatively() final { write(true); }
    void update() override { loadOverEdits(noEdit); }
    bool isModified() override { return label && label->isModified(row); }
    void enable() override;
    void disable() override;
    bool isActive() override { return isEnabled() && isVisible(); }
    void show() override;
    void hide() override;
    bool isValid() override { return state < IViewLabel::ChangedInvalid; }
    void reportError(string&, string&) override {}
    void addValueListener(EventListener* listener) override { valueListeners.add(listener); }
    void removeValueListener(EventListener* listener) override { valueListeners.remove(listener); }
    void setNew(bool newValue) override { fresh = newValue; }
    EditNumber getLastEdit() override { return isTouched() ? lastEdit : noEdit; }

protected:
    using State = IViewLabel::State;
    using enum IViewLabel::State;

    virtual void write(bool /*tentative*/) {} // both kinds of storing
    // A part that is suspended by itself is treated as its group would treat it.
    static void writePart(IView* part, bool tentative);
    static bool isPartModified(IView* part) { return !part->isSuspended() && part->isModified(); }

    // When the counts cross.
    virtual void enabledChanged(bool enabled);
    virtual void visibleChanged(bool visible);
    bool isEnabled() const { return enableCount >= 0; }
    bool isVisible() const { return showCount > 0; }
    void passEnableCount(IView* part) const; // to one that is made late

    void joinLabel(IWindow* windowOrNull);
    void setState(State newState);
    void setEdited(State newState = Changed); // for each change by the user, also of a touched view
    bool isTouched() const { return state == Changed || state == ChangedInvalid; } // also while disabled
    bool isNew() const { return fresh; }
    bool mustStore() const { return isTouched() || isNew(); }
    void tellValueListeners();

    void reportExpected(const string& what, string& title, string& text); // and focuses the widget
    void nameReport(string& title, string& text) const; // that of a part, which may have no name of its own

    EventListener* guard(EventListener* listener);
    template<class Kind, class Event> EventListener* on(void (Kind::*handler)(Event*)) {
        return guard(bindMember(static_cast<Kind*>(this), handler));
    }
    void follow(IEventSource* sourceOrNull, EventListener* listener); // one at a time, while the view lives

    // Meanwhile no listener of this view is called: some widgets also tell of what the program does to them.
    class Muted {
    public:
        explicit Muted(FieldView* view) : view(view) { ++view->mutes; }
        ~Muted() { --view->mutes; }

    private:
        FieldView* const view;
    };

    const string name;
    Reference<IWindow> labelWindow, widget; // either may be null

private:
    struct Life : IBase {
        FieldView* view; // clears it when it dies
    };

    const Reference<Life> life = new Life;
    Reference<IViewLabel> label;
    int row = 0;
    State state = Clean;
    EditNumber lastEdit = noEdit;
    int enableCount = 0, showCount = 1, mutes = 0;
    bool fresh = false;
    Listeners valueListeners;
    Reference<IEventSource> source;
    Reference<EventListener> sourceListener;
};

bool isLastOfChange(IEvent* event); // false for an event of a list that says that more will follow
