#pragma once

#include <string>
#include <vector>

#include "wtk/window/iwindow.h"

// What a user sees of the windows on the desktop in memory. A root may be null.

std::vector<IWindow*> shownBelow(IWindow* root); // in the order of Tab; disabled ones too

template<class Kind> std::vector<Kind*> shownBelow(IWindow* root) {
    std::vector<Kind*> found;
    for (IWindow* window : shownBelow(root))
        if (auto* wanted = dynamic_cast<Kind*>(window)) found.push_back(wanted);
    return found;
}

std::string labelOf(IWindow* window); // its whole text, also when it is cut; of a picture button the tooltip
IWindow* findBelow(IWindow* root, const string& text); // a button, a label or a check box; or null

// From the top, as "OK Cancel"; one that is disabled in brackets, the default with "*". Only those with
// texts.
std::string listButtons(IWindow* root);
std::string readStatusBar(IWindow* root); // its fields, as "enabled|stopped"

IWindow* findMessageBox();    // or null
std::string readMessageBox(); // "title|text"; empty without one

Point placeIn(IWindow* window, const Point& offset); // on the screen
void typeOver(const std::string& text);              // in place of the line that has the focus
