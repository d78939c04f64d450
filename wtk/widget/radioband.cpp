#include "wtk/widget/radioband.h"

#include "wtk/widget/checkbox.h"

IRadioBand* createRadioBand() { return new IRadioBand; }

void IRadioBand::select(CheckBox* button) {
    if (button == selected) return;
    CheckBox* const previous = std::exchange(selected, button);
    if (previous) previous->setChecked(false);
    // The previous button's listeners may have selected another button, or destroyed `button`.
    if (button && selected == button) button->setChecked(true);
}

void IRadioBand::forget(CheckBox* button) {
    if (selected == button) selected = nullptr;
}
