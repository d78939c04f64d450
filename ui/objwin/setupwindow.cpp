#include "api/object/iobject.h"
#include "api/owners/isetupmanager.h"
#include "ui/objwin/conditions.h"
#include "ui/objwin/framedwindow.h"
#include "ui/objwin/windows.h"
#include "wtk/panes/surroundedpane.h"
#include "wtk/tabs/tabpane.h"

namespace {

enum Button { backButton, nextButton, gap, cancelButton };

// A wizard, with an object pane for each step. Declarations fill the pane that was added last.
class SetupWindow : public PaneForwarder {
public:
    explicit SetupWindow(ISetupManager* manager);
    void* cast(unsigned id) override {
        return id == castId ? static_cast<IObjectPane*>(this) : frame->cast(id);
    }

    void registerView(const char* name, IView* view) override { addView(name, view, ""); }
    ViewCondition* createCondition(bool hide) override {
        return pages.empty() ? conditions->create(hide) : PaneForwarder::createCondition(hide);
    }
    void newTab(const string& title, unsigned) override;
    void selectTab(int index) override;

    bool isModified() override;
    void reload() override;
    void update() override;
    bool apply(bool showErrors) override;
    bool waitForValidation(EventListener*) override { return false; }
    void cancelValidation() override {}

    // Not allowed in a wizard
    void setMargins(const Insets&) override { check(false); }
    IObject* setObject(IObject*) override { failCheck(__FILE__, __LINE__); }
    IObject* attachObject(IObject*, const unsigned*, unsigned) override { failCheck(__FILE__, __LINE__); }
    void addTab(const string&, IBase*) override { check(false); }
    void useTab(const string&) override { check(false); }
    void newGridCell() override { check(false); }

private:
    // Rows before the first tab go to the top of it: a condition may leave an earlier tab out, but not its
    // rows.
    IObjectPane* getInnerPane() override {
        if (pages.empty()) pages.push_back(new ObjectPane(object, plainLayout));
        return pages.back();
    }
    ObjectPane* getCurrentPage() const {
        return unsigned(current) < pages.size() ? pages[current].get() : nullptr;
    }
    void addButton(Button id, const char* text, void (SetupWindow::*handler)(IEvent*));
    void enableButtons(bool enabled);

    void onBack(IEvent*) { manager->back(); }
    void onNext(IEvent*);
    void onCancel(IEvent*) { frame->destroy(); }
    void onReply(ISetupStepEvent* event);
    void showStep();
    void onDestroyed(IEvent*);

    const Reference<ISetupManager> manager;
    const Reference<IObject> object;
    const Reference<ISurroundedPane> frame;
    const Reference<ITabPane> pageHolder = createOneTabPane();
    const Reference<Toolbar> toolbar = createToolbar(false, 16);
    const Reference<IStatusBar> statusBar = createStatusBar();
    // Declarations make their conditions before the first page, for the views of all pages.
    const Reference<Conditions> conditions = new Conditions(pageHolder);
    Reference<EventListener> replyListener; // holds the window until the frame goes

    vector<Reference<ObjectPane>> pages; // of the steps 1, 2, ...
    int current = -1;
    Reference<ObjectPane> sentPage; // the page last sent, which keeps its edits until the router accepts them
    EditNumber sentEdit = noEdit;   // the last one on it that was sent
};

SetupWindow::SetupWindow(ISetupManager* manager)
    : manager(manager), object(manager->getObject()), frame(createFrameFor(object, 0)) {
    frame->addDestroyListener(bindCounted(this, &SetupWindow::onDestroyed));
    manager->restart();
    replyListener = bindCounted(this, &SetupWindow::onReply);
    manager->setStateListener(replyListener);

    SurroundedPane* body = createSurroundedPane(0, 0);
    frame->setCenter(body);
    body->setCenter(pageHolder);
    body->setBottom(toolbar);
    toolbar->setMargins({5, 6, 5, 5});
    addButton(backButton, "Back", &SetupWindow::onBack);
    addButton(nextButton, "Next", &SetupWindow::onNext);
    toolbar->addTrailingSeparator(gap);
    addButton(cancelButton, "Cancel", &SetupWindow::onCancel);
    toolbar->setDefaultButton(nextButton);
    frame->setBottom(statusBar);
    statusBar->addField(0);

    selectTab(int(manager->getStep()) - 1);
    enableButtons(true);
}

void SetupWindow::addButton(Button id, const char* text, void (SetupWindow::*handler)(IEvent*)) {
    toolbar->addTrailingButton(id, text, nullptr, nullptr, "");
    toolbar->setButtonListener(id, bindCounted(this, handler));
}

void SetupWindow::enableButtons(bool enabled) {
    toolbar->setButtonEnabled(backButton, enabled && !manager->isFirstStep());
    toolbar->setButtonEnabled(nextButton, enabled);
}

void SetupWindow::onDestroyed(IEvent*) {
    manager->clearStateListener(std::exchange(replyListener, nullptr));
    conditions->clear();
    toolbar->removeAllListeners();
}

// The pages

void SetupWindow::newTab(const string& title, unsigned) {
    if (unsigned(pageHolder->getCount()) == pages.size())
        pages.push_back(new ObjectPane(object, plainLayout));
    pageHolder->addTab(title, pages.back()->getWindow(), 0);
}

void SetupWindow::selectTab(int index) {
    if (std::exchange(current, index) != index) pageHolder->select(index);
}

bool SetupWindow::isModified() {
    return std::any_of(pages.begin(), pages.end(), [](ObjectPane* page) { return page->isModified(); });
}

void SetupWindow::reload() {
    if (unsigned(pageHolder->getCount()) < pages.size()) newTab({}, 0);
    for (ObjectPane* page : pages) page->reload();
    conditions->retest();
}

void SetupWindow::update() {
    for (ObjectPane* page : pages) page->update();
}

bool SetupWindow::apply(bool showErrors) {
    return std::all_of(pages.begin(), pages.end(), [=](ObjectPane* page) { return page->apply(showErrors); });
}

// The steps

void SetupWindow::onNext(IEvent*) {
    const Reference<ObjectPane> page = getCurrentPage();
    if (!page) return;
    const bool unchanged = !page->isModified();
    if (!page->validate(true)) return;
    page->storeTentatively();
    sentEdit = page->getLastEdit();
    sentPage = page;
    enableButtons(false);
    manager->next(unchanged);
}

void SetupWindow::onReply(ISetupStepEvent* event) {
    const Reference<ObjectPane> answered = std::move(sentPage);
    const string text = event->getText();
    if (event->isClose()) {
        frame->destroy();
        showMessageBox(object->getName(), text.empty() ? "Setup has completed successfully" : text, nullptr);
    } else if (!text.empty()) {
        enableButtons(true);
        showMessageBox(object->getName(), text, nullptr);
    } else {
        if (answered) answered->reloadOverEdits(sentEdit);
        showStep();
    }
}

void SetupWindow::showStep() {
    const unsigned step = manager->getStep();
    if (step == 0 || step > pages.size()) {
        frame->destroy();
        showMessageBox(object->getName(), "The router asks for a step that this setup does not have",
                       nullptr);
        return;
    }
    selectTab(int(step) - 1);
    getCurrentPage()->update();
    statusBar->setFieldText(0, manager->getStepTitle());
    enableButtons(true);
}

} // namespace

IObjectPane* createSetupWindow(ISetupManager* manager) { return new SetupWindow(manager); }

IObjectPane* createSetupWindow(IObject* object) {
    auto* manager = castTo<ISetupManager>(object->getOwner());
    return manager ? createSetupWindow(manager) : nullptr;
}
