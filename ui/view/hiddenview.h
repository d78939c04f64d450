#pragma once

#include "base/listeners.h"
#include "ui/view/iview.h"

// A view without widgets, which is never changed and never wrong. It lets conditions and other views follow
// a value that the form doesn't show: its listeners hear of each load.
class HiddenView : public IView {
public:
    explicit HiddenView(void* value) : value(value) {}

    IWindow* getLabel() override { return nullptr; }
    IWindow* createWidgets(IWindow*) override { return nullptr; }
    void load() override;
    void store() override {}
    bool isModified() override { return false; }
    void enable() override {}
    void disable() override {}
    bool isActive() override { return true; }
    bool isValid() override { return true; }
    void reportError(string&, string&) override {}

    void* getValue() override { return value; }
    void addValueListener(EventListener* listener) override { listeners.add(listener); }
    void removeValueListener(EventListener* listener) override { listeners.remove(listener); }

private:
    void* const value; // in the record, which outlives the view
    Listeners listeners;
};
