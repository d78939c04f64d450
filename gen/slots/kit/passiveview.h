#pragma once

#include "ui/view/hiddenview.h"
#include "wtk/window/iwindow.h"

// A view that edits nothing. Conditions can show and hide it, which it passes on through setShown.
class PassiveView : public HiddenView {
public:
    PassiveView() : HiddenView(nullptr) {}

    void show() override {
        if (++showings == 1) setShown(true);
    }
    void hide() override {
        if (--showings == 0) setShown(false);
    }

protected:
    virtual void setShown(bool shown) = 0;

private:
    int showings = 1;
};

// A single widget across the whole row. As a part of a tuple, it stands beside the tuple's label instead.
class WideView : public PassiveView {
public:
    explicit WideView(IWindow* widget) : widget(widget) {}

    IWindow* getLabel() override { return widget; }
    IWindow* createWidgets(IWindow* label) override { return label == widget ? nullptr : widget.get(); }

protected:
    void setShown(bool shown) override { widget->setVisible(shown); }

    const Reference<IWindow> widget;
};
