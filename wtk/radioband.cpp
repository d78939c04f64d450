#include "wtk/radioband.h"

#include "wtk/checkbox.h"

IRadioBand* createRadioBand() { return new IRadioBand; }

void IRadioBand::select(CheckBox* button) {
    if (button == selected) return;
    const Reference<CheckBox> previous = selected, next = button;
    selected = button;
    if (previous) previous->setChecked(false);
    next->setChecked(true);
}

void IRadioBand::forget(CheckBox* button) {
    if (selected == button) selected = nullptr;
}
