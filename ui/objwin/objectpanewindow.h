#pragma once

#include "base/reference.h"
#include "ui/objwin/iobjectpane.h"

class IConvertor;

// A window around one object pane, which declarations fill as if it were that pane, and to which they add
// buttons and status fields. What a kind of window has no room for does nothing there. The cast to IWindow
// gives its frame.
class ObjectPaneWindow : public IObjectPane {
public:
    static constexpr unsigned castId = 1006;

    // Shows the view's widgets in the caption, after a title that stays from then on.
    virtual void setTitleView(const char* name, IView* view, const string& title);

    // A field of the status bar for a value of the current object. Weight 0: as wide as the others.
    virtual void addStatusText(void* value); // of a string
    virtual void addStatusField(void* value, IConvertor* convertor, bool onlyIfSet, int weight);
    virtual void addToStatusRow(IWindow* widget) = 0;

    // Answers the id, which the window chooses when it is 0. Without a listener it is a gap.
    virtual int addButton(EventListener* listener, const string& text, int id);
    virtual void setButtonEnabled(int id, bool enabled);
    virtual void setButtonVisible(int id, bool visible);

    // All that is asked of the pane goes to the pane.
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
    explicit ObjectPaneWindow(IObjectPane* pane) : pane(pane) {}

    const Reference<IObjectPane> pane;
};
