#pragma once

#include <map>
#include <set>

#include "api/object/iobject.h"
#include "api/services.h"
#include "tests/fuzz/session/dice.h"
#include "tests/menus/menutest.h"
#include "tests/walk/textbuffer.h"

// A user who tries all that a menu offers: every tab, row, page and button, and the windows that these open.
// The walk knows no menu. It has tests for each registered service, and finds the rest on the screen.
//
// With KESTRUN_PICTURES=folder it leaves a picture of every window, tab and page there.
class Walk : public MenuTest {
protected:
    Walk();
    ~Walk() override;

    void walkThrough(IService* service);
    void strayThrough(IService* service, Dice& dice, int steps); // strayinput.cpp

    Text menuName;        // with which the names of its pictures begin; empty: no pictures
    bool mayWrite = true; // false: all forms and tables are expected to be read-only

private:
    using Shown = std::map<std::pair<Text, Text>, Text>; // what the fields show, by page and label

    void makeHistory();

    // Windows (walk.cpp). Each visit leaves the desktop as it found it, but for the window visited.
    void visitWindow(const Text& name);
    void visitPages(const Text& name, const std::function<void(const Text& page)>& visit);
    void visitButtons(const Text& name);
    void visitRowMenu(const Text& name, unsigned key);
    bool visitWhatOpens(const Text& name,
                        const std::function<void()>& deed); // true: a question, which got "No"
    void confirm(const std::function<void()>& deed);
    bool isAsking();
    Reference<IWindow> windowOpenedBy(const std::function<void()>& deed); // or null
    void closeDownTo(const std::vector<IWindow*>& kept);
    void dismissBoxes();
    void takePicture(const Text& name);
    void checkRequests();
    void checkLog();
    void expectFramesFreed();
    void checkEnterKey(); // enterkey.cpp
    void clickAnything(Dice& dice, Text& story);
    void pressAnyKey(Dice& dice, Text& story);

    // Objects (objects.cpp)
    void visitTable(const Text& name);
    void visitRow(const Text& name, unsigned key);
    void checkForm(const std::function<void()>& reopen);
    void checkSavingOneField();
    bool editOneField(Text& typed);
    void addObject(const Text& name, const Text& kind);
    bool fillUntilAccepted(const Text& button, std::map<Text, unsigned>& tries); // by field
    Shown readForm();
    void expectReadOnlyForm();
    void expectNotOffered(std::initializer_list<const char*> buttons);
    void expectReadOnlyTable();
    Texts fieldNames();
    bool isForm() { return findButton("OK"); }
    IWindow* findButton(const Text& text); // one that can be pressed, or null
    std::vector<unsigned> rowKeys();
    int placeOfKey(unsigned key);
    void openRowOf(unsigned key);         // if it is still there
    const DemoRouter::Asked* findWrite(); // since the requests were last checked

    std::set<Text> visited, pictures, complaints, checkedButtons;
    std::set<const void*> visitedTypes;
    std::vector<Reference<IObject>> visitedObjects;
    std::vector<std::pair<Reference<IWindow>, Text>> openedFrames; // with their titles
    TextBuffer log;
    streambuf* const console;
};

// Whether the focused field has a use of its own for the key; `flags`: what its dialog code says then.
bool wantsKey(IWindow* focused, unsigned key, long flags);

void addObjectsOfAddon(DemoRouter& router); // for the menu of addonmenu.cpp
void addDevices(DemoRouter& router);        // for the menu of kindsmenu.cpp
