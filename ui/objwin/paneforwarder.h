#pragma once

#include "ui/objwin/iobjectpane.h"

// A window that declarations fill as if it were an object pane: it forwards every call to the pane inside it.
class PaneForwarder : public IObjectPane {
public:
    void setMargins(const Insets& margins) override;
    void addView(const char* name, IView* view, const string& unit) override;
    void addConditionalView(IView* view, ViewCondition* condition, const string& unit) override;
    void registerView(const char* name, IView* view) override;
    void addSeparator() override;
    void addWide(IWindow* widget) override;
    void addPersistent(IPersistent* part) override;
    IView* findView(const char* name) override;
    ViewCondition* createCondition(bool hide) override;
    IObject* setObject(IObject* object) override;
    IObject* attachObject(IObject* object, const unsigned* path, unsigned command) override;
    bool isModified() override;
    void reload() override;
    void update() override;
    bool apply(bool showErrors) override;
    bool waitForValidation(EventListener* listener) override;
    void cancelValidation() override;
    void addTab(const string& title, IBase* page) override;
    void newTab(const string& title, unsigned order) override;
    void useTab(const string& title) override;
    void selectTab(int index) override;
    void newGridCell() override;
    DeckView* addDeck(IView* selector) override;
    DeckView* addDeck(IObject* object, const member& field) override;
    DeckView* addDeckTab(const string& title, IView* selector) override;
    DeckView* addDeckTab(const string& title, IObject* object, const member& field) override;
    ObjectGrid* addGrid(const string& title, unsigned columns) override;
    CollapsibleSection* addSection(const string& title, bool* expanded) override;
    void setDeck(DeckView* deck) override;

protected:
    virtual IObjectPane* getInnerPane() = 0;
};
