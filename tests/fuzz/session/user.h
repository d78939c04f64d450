#pragma once

#include <map>
#include <string>
#include <vector>

#include "tests/fuzz/session/dice.h"
#include "wtk/window/iwindow.h"

// A user without a plan, who knows what buttons, rows and fields look like. Most deeds go to what lies in
// front: a box, a list that has dropped down, or else the active frame.
class RestlessUser {
public:
    explicit RestlessUser(const std::vector<std::string>& files) : files(files) {}

    // Windows
    void openMenu(Dice& dice);
    void turnPage(Dice& dice);
    void raiseWindow(Dice& dice);
    void closeWindow(Dice& dice);
    void resizeWindow(Dice& dice);

    // The mouse
    void pressButton(Dice& dice);
    void clickRow(Dice& dice);
    void clickWidget(Dice& dice);
    void clickAnywhere(Dice& dice);
    void chooseValue(Dice& dice);
    void drag(Dice& dice);
    void dropFiles(Dice& dice);
    void turnWheel(Dice& dice);
    void point(Dice& dice); // and waits for a tooltip

    // The keys
    void strikeKey(Dice& dice);
    void fillField(Dice& dice);

    void answerBox(Dice& dice);      // if there is one
    void leaveInnerLoop(Dice& dice); // chooses from the open menu, or ends the drag
    void closeAll(Dice& dice);
    void checkClosedWindowsAreFreed();

private:
    std::vector<IWindow*> widgets(); // in front
    template<class Kind> Kind* pickWidget(Dice& dice);

    const std::vector<std::string> files;
    std::map<std::uintptr_t, const void*>
        seen; // their classes, by addresses that are inverted to keep no block
};
