#pragma once

#include <optional>

#include "base/ieventsource.h"
#include "base/listeners.h"
#include "ui/view/iview.h"
#include "wtk/window/iwindow.h"

// What all kinds of views share: the name, a row in the label, the counting of nested enable and show calls,
// and the value listeners. Widgets and lists of names may outlive a view, and a value listener may destroy
// it. So every listener that calls into a view is made with `on` or `guard`: such a listener keeps the view
// alive during the call, and does nothing once the view is gone.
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
    void setRevealed(bool isRevealed) override { revealed += isRevealed ? 1 : -1; }
    EditNumber getLastEdit() override { return isTouched() ? lastEdit : noEdit; }
    void loadAsEdit() override;

protected:
    using State = IViewLabel::State;
    using enum IViewLabel::State;

    virtual void write(bool /*tentative*/) {} // does both store and storeTentatively
    // Stores an inner view. A suspended inner view is loaded instead, as a group would do.
    static void writePart(IView* part, bool tentative);
    static bool isPartModified(IView* part) { return !part->isSuspended() && part->isModified(); }

    // Called when nested enable/disable or show/hide calls really change the view's state.
    virtual void enabledChanged(bool enabled);
    virtual void visibleChanged(bool visible);
    bool isEnabled() const { return enableCount >= 0; }
    bool isVisible() const { return showCount > 0; }
    void passEnableCount(IView* part) const; // brings a part made later to this view's enable count

    // For a view whose load may take editors away. While the user has a list open in `part`, the load must
    // wait: this view then loads itself once the list is closed, over no edit made since.
    bool waitsForList(IWindow* part);

    void joinLabel(IWindow* windowOrNull);
    void setState(State newState);
    void setEdited(State newState = Changed); // call for every edit by the user, not only the first
    // Whether the user has edited the view. Unlike isModified, this stays true while the view is disabled.
    bool isTouched() const { return state == Changed || state == ChangedInvalid; }
    bool isNew() const { return fresh || revealed; } // it stores what it shows, edited or not
    bool mustStore() const { return isTouched() || isNew(); }
    void tellValueListeners();

    void reportExpected(const string& what, string& title, string& text); // and focuses the widget
    // Puts this view's name into the error report of an inner view that has no name.
    void nameReport(string& title, string& text) const;

    EventListener* guard(EventListener* listener);
    template<class Kind, class Event> EventListener* on(void (Kind::*handler)(Event*)) {
        return guard(bindMember(static_cast<Kind*>(this), handler));
    }
    // Listens to the source, in place of the source before, until the view dies.
    void follow(IEventSource* sourceOrNull, EventListener* listener);

    // While a Muted exists, the listeners made with `on` or `guard` are not called. Some widgets report the
    // program's changes as if the user had made them.
    class Muted {
    public:
        explicit Muted(FieldView* view) : view(view) { ++view->mutes; }
        ~Muted() { --view->mutes; }

    private:
        FieldView* const view;
    };

    const string name;
    Reference<IWindow> labelWindow, widget; // either may be null
    bool fresh = false;                     // see setNew
    int revealed = 0;                       // the nested calls of setRevealed

private:
    struct Life : IBase {
        FieldView* view; // the view clears this pointer when it dies
    };

    void loadLate(IEvent*);

    const Reference<Life> life = new Life;
    Reference<IViewLabel> label;
    int row = 0;
    State state = Clean;
    EditNumber lastEdit = noEdit;
    int enableCount = 0, showCount = 1, mutes = 0;
    std::optional<EditNumber> lateLoad; // while a load waits: the last edit that it may overwrite
    Listeners valueListeners;
    Reference<IEventSource> source;
    Reference<EventListener> sourceListener;
};

bool isLastOfChange(IEvent* event); // false for an IEnumEvent that says that more events follow
