#pragma once

#include "base/eventlistener.h"
#include "ui/view/iview.h"
#include "wtk/drawing/geometry.h"
#include "wtk/window/iwindow.h"

// The states of a label's rows, apart from the window that shows their colour.
class LabelRows : public IViewLabel {
public:
    void enable() override;
    void disable() override;
    bool isEnabled() override { return enableCount >= 0; }
    int addRow() override;
    void setState(int row, State state) override;
    bool isModified(int row) override;
    bool isInvalid(int row) override;

    State getWorstState() const; // Clean, Changed or ChangedInvalid; Clean while it is disabled

protected:
    virtual void changed() = 0;
    Color getColor() const;

private:
    State& at(int row);

    vector<State> states;
    int enableCount = -1;
};

// The label that a view gives to an editor inside it. Casts to a window go on to the real label, but the
// editor's rows are kept here. So the outer view decides whether they colour the real label, and they vanish
// with the editor.
class InnerLabel : public IWindow, public LabelRows {
public:
    InnerLabel(IWindow* realOrNull, EventListener* changeListener)
        : real(realOrNull), changeListener(changeListener) {}

    void* cast(unsigned id) override;

private:
    void changed() override;

    const Reference<IWindow> real;
    const Reference<EventListener> changeListener;
};

Color getLabelColor(IViewLabel::State state);
