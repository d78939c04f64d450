#pragma once

#include "ui/objwin/rows.h"
#include "ui/objwin/viewgroups.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/navigation.h"

// A view that holds groups of other views, as a grid or a deck does. Storing and validating go to the groups
// that are shown. getLabel answers the window that holds all the inner views, the same window at every call.
template<class Interface> class NestingView : public Interface {
public:
    IWindow* createWidgets(IWindow*) override { return nullptr; }

    void store() override { getShownGroups().each(&IViewGroup::store); }
    void storeTentatively() override { getShownGroups().each(&IViewGroup::storeTentatively); }
    bool isModified() override { return getShownGroups().isModified(); }

    void enable() override {}
    void disable() override {}
    bool isActive() override { return true; }
    void show() override { shown.show(this->getLabel()); }
    void hide() override { shown.hide(this->getLabel()); }

    bool isValid() override {
        const bool valid = getShownGroups().validate(errorTitle, errorText);
        wrongField = valid ? nullptr : IWindow::getFocusWindow();
        return valid;
    }
    void reportError(string& title, string& text) override {
        title = errorTitle;
        text = errorText;
        if (const Reference<IWindow> field = std::move(wrongField)) revealAndFocus(field);
    }
    bool isValidating(EventListener* done) override { return getShownGroups().isValidating(done); }
    void cancelValidation() override { getShownGroups().each(&IViewGroup::cancelValidation); }

protected:
    virtual const ViewGroups& getShownGroups() = 0;

private:
    ShowCount shown;
    string errorTitle, errorText;
    Reference<IWindow> wrongField; // remembered, since checking a later view may move the focus
};
