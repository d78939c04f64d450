#pragma once

#include "ui/view/hiddenview.h"
#include "wtk/window/iwindow.h"

// A view that edits nothing, and shows or hides what it stands for as its conditions say.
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

// One widget across the whole row, or beside the label of the tuple that it is a part of.
class WideView : public PassiveView {
public:
    explicit WideView(IWindow* widget) : widget(widget) {}

    IWindow* getLabel() override { return widget; }
    IWindow* createWidgets(IWindow* label) override { return label == widget ? nullptr : widget.get(); }

protected:
    void setShown(bool shown) override { widget->setVisible(shown); }

    const Reference<IWindow> widget;
};
