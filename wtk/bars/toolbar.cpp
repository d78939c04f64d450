#include "wtk/bars/toolbar.h"

#include <algorithm>

#include "wtk/bars/toolbarbutton.h"
#include "wtk/window/idc.h"
#include "wtk/window/panes.h"

using namespace panes;

static constexpr int gap = 2;

Toolbar* createToolbar(bool vertical, unsigned cellSize) { return new Toolbar(vertical, cellSize); }

Toolbar::Toolbar(bool vertical, unsigned cellSize) : vertical(vertical), cellSize(cellSize) {}

Toolbar::~Toolbar() = default;

// Adding and removing

void Toolbar::addButton(int id, const string& text, IIcon* icon, IIcon* disabledIcon, const string& tooltip) {
    insert(new ToolbarButton(id, {text, icon, disabledIcon, tooltip}, cellSize, vertical), 0, leadingCount++);
}

void Toolbar::addTrailingButton(int id, const string& text, IIcon* icon, IIcon* disabledIcon,
                                const string& tooltip) {
    insert(new ToolbarButton(id, {text, icon, disabledIcon, tooltip}, cellSize, vertical), leadingCount,
           buttons.size());
}

void Toolbar::addIconButton(int id, const string& tooltip, IIcon* icon, IIcon* disabledIcon) {
    addButton(id, "", icon, disabledIcon, tooltip);
}

void Toolbar::addTrailingIconButton(int id, const string& tooltip, IIcon* icon, IIcon* disabledIcon) {
    addTrailingButton(id, "", icon, disabledIcon, tooltip);
}

void Toolbar::addSeparator(int id) { addButton(id, "", nullptr, nullptr, ""); }

void Toolbar::addTrailingSeparator(int id) { addTrailingButton(id, "", nullptr, nullptr, ""); }

void Toolbar::insert(ToolbarButton* button, unsigned first, unsigned last) {
    const auto place = std::find_if(buttons.begin() + first, buttons.begin() + last,
                                    [=](ToolbarButton* other) { return other->id > button->id; });
    buttons.insert(place, 1, button);
    measured = false;
    add(button);
    if (isRealized()) layout();
}

void Toolbar::removeButton(int id) {
    const Reference<ToolbarButton> button = find(id);
    if (!button) return;
    const auto place = std::find(buttons.begin(), buttons.end(), button);
    if (place - buttons.begin() < int(leadingCount)) --leadingCount;
    buttons.erase(place);
    button->destroy();
    remove(button); // destroy() doesn't remove a button that was never realized
    layout();
}

// Buttons by their number

ToolbarButton* Toolbar::find(int id) const {
    for (ToolbarButton* button : buttons)
        if (button->id == id) return button;
    return nullptr;
}

void Toolbar::setDefaultButton(int id) {
    ToolbarButton* chosen = find(id);
    for (ToolbarButton* button : buttons) button->setDefault(button == chosen);
}

void Toolbar::setButtonEnabled(int id, bool enabled) {
    ToolbarButton* button = find(id);
    if (button && button->isEnabled() != enabled) button->setEnabled(enabled);
}

void Toolbar::setButtonVisible(int id, bool visible) {
    ToolbarButton* button = find(id);
    if (!button || button->isVisible() == visible) return;
    button->setVisible(visible);
    layout();
}

void Toolbar::swapButtons(int hiddenID, int shownID) {
    setButtonVisible(shownID, true);
    const ToolbarButton* hidden = find(hiddenID);
    if (ToolbarButton* shown = find(shownID); shown && hidden && hidden->hasFocus()) shown->requestFocus();
    setButtonVisible(hiddenID, false);
}

void Toolbar::setButtonMenu(int id, IMenu* menu) {
    if (ToolbarButton* button = find(id)) button->menu = menu;
}

void Toolbar::setButtonText(int id, const string& text) {
    measured = false;
    if (ToolbarButton* button = find(id)) button->setText(text);
    if (isRealized()) layout();
}

void Toolbar::setButtonToggle(int id) {
    if (ToolbarButton* button = find(id)) button->toggle = true;
}

bool Toolbar::isButtonDown(int id) {
    const ToolbarButton* button = find(id);
    return button && button->isDown();
}

void Toolbar::setButtonDown(int id, bool down) {
    if (ToolbarButton* button = find(id)) button->setDown(down);
}

void Toolbar::clickButton(int id) {
    ToolbarButton* button = find(id);
    if (button && button->isVisible() && button->isEnabled()) button->click();
}

void Toolbar::setButtonListener(int id, EventListener* listener) {
    if (ToolbarButton* button = find(id)) button->listener = listener;
}

void Toolbar::removeButtonListener(int id) { setButtonListener(id, nullptr); }

void Toolbar::removeAllListeners() {
    for (ToolbarButton* button : buttons) button->listener = nullptr;
}

void Toolbar::setButtonTabStop(int id, bool stop) {
    if (ToolbarButton* button = find(id)) button->setTabStop(stop);
}

// Sizes and places

void Toolbar::measureTexts() {
    if (measured) return;
    measured = true;
    const Reference<IDC> dc = createWindowDC(this);
    if (!dc) return;
    dc->selectFont(getDefaultGUIFont());
    int widest = 0;
    for (ToolbarButton* button : buttons) {
        button->textWidth = dc->getTextExtent(button->getText()).x;
        widest = std::max(widest, button->textWidth);
    }
    if (!vertical) return;
    for (ToolbarButton* button : buttons) button->textWidth = widest;
}

Point Toolbar::computeSize(int width, int height) {
    measureTexts();
    Point sum(0, 0), largestButton(0, 8);
    for (ToolbarButton* button : buttons) {
        const Point size = natural(button);
        sum = sum + size + Point(gap, gap);
        largestButton = larger(largestButton, size);
    }
    const Point border(margins.left + margins.right, margins.top + margins.bottom);
    const Point run = larger(sum - Point(gap, gap), {0, 0}) + border;
    const Point thickness = largestButton + border;
    const auto fill = [](int offer, int natural) {
        return offer == preferredSize ? largest : std::max(offer, natural);
    };
    if (vertical) return {fill(width, thickness.x), fill(height, run.y)};
    const int highest = std::max(height, border.y + 24);
    return {fill(width, run.x), height == preferredSize ? thickness.y : std::min(thickness.y, highest)};
}

void Toolbar::layout() {
    measureTexts();
    Rect area = getClientAreaBounds();
    area.narrow(margins);
    const auto fit = [&](ToolbarButton* button) {
        const Point size = natural(button);
        return vertical ? Point(area.width(), size.y) : Point(size.x, area.height());
    };
    const auto step = [&](const Point& size) {
        return vertical ? Point(0, size.y + gap) : Point(size.x + gap, 0);
    };
    Point start = area.corner(), end(area.right, area.bottom);
    for (unsigned i = 0; i < leadingCount; ++i) {
        if (!buttons[i]->isVisible()) continue;
        const Point size = fit(buttons[i]);
        buttons[i]->setBounds(nullptr, {start, size}, 0);
        start = start + step(size);
    }
    for (unsigned i = buttons.size(); i-- > leadingCount;) {
        if (!buttons[i]->isVisible()) continue;
        const Point size = fit(buttons[i]);
        buttons[i]->setBounds(nullptr, {end - size, size}, 0);
        end = end - step(size);
    }
}
