/*
 * Builds five kinds of widgets, each with the given listener already attached, so that tests can
 * handle them alike as IWindow pointers. The widgets come back without a parent, so the caller has
 * to add them to a window or hold them in a Reference.
 */
#pragma once

#include "wtk/widget/checkbox.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/header.h"
#include "wtk/widget/linklabel.h"
#include "wtk/widget/scrollbar.h"

// Widgets that tell a listener of a click at their top left corner.
namespace tellers {

inline IWindow* checkBox(EventListener* listener) {
    CheckBox* box = createCheckBox("Enabled");
    box->addListener(listener);
    return box;
}
inline IWindow* link(EventListener* listener) {
    auto* link = new LinkLabel("example.com");
    link->setListener(listener);
    return link;
}
inline IWindow* header(EventListener* listener) {
    Header* header = createHeader("General");
    header->setListener(listener);
    return header;
}
inline IWindow* upAndDown(EventListener* listener) {
    // Two buttons without icons; the listener hears of button 0 alone, the one at the top left
    // corner.
    CompactButtons* buttons = createCompactButtons(nullptr, nullptr, 2, 17, 20);
    buttons->addButtonListener(0, listener);
    return buttons;
}
inline IWindow* scrollBar(EventListener* listener) {
    ScrollBar* bar = createScrollBar(true);
    bar->addListener(listener);
    return bar;
}

} // namespace tellers
