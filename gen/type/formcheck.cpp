#include "gen/type/formcheck.h"

#include "gen/type/condition.h"
#include "gen/type/ctype.h"
#include "ui/objwin/iobjectpane.h"

namespace {

bool mayBeOmitted(const Slot* slot) {
    for (; slot; slot = slot->parent)
        if (slot->cond && slot->cond->hasOmit()) return true;
    return false;
}

class FormCheck {
public:
    FormCheck(FormWindow window, const CType& type)
        : window(window), name(type.typeName ? type.typeName : type.title),
          layout(window == FormWindow::action ? IObjectPane::plainLayout : type.paneColumns) {}

    void pass(const CType& part, bool isOptional); // `isOptional`: a condition may leave the whole part out
    void finish() const {
        if (window == FormWindow::wizard && !hasPage) refuse(firstRow, "stands on no tab");
    }

private:
    bool isPage(const Slot& slot) const {
        return slot.formPart == FormPart::tab || slot.formPart == FormPart::innerTab ||
               slot.formPart == FormPart::cell;
    }
    const char* findFault(const Slot& slot) const;
    bool holds(Slot& slot, bool isOptional) const;
    void passInner(const CType& part, bool isOptional) const;
    [[noreturn]] void refuse(const Slot* slot, const char* fault) const {
        refuseDeclaration({"type <", name, ">: slot <", slot ? slot->name : nullptr, "> ", fault});
    }

    const FormWindow window;
    const char* const name;
    const int layout;
    const Slot* firstRow = nullptr;
    bool hasPage = false;
};

const char* FormCheck::findFault(const Slot& slot) const {
    const bool isWizard = window == FormWindow::wizard;
    const bool isTabbed = !isWizard && layout == IObjectPane::tabbedLayout;
    if (slot.section && isWizard) return "shows another object, which a wizard can't";
    switch (slot.formPart) {
    case FormPart::tab:
        return isTabbed || isWizard ? nullptr : "is a tab in a form without tabs";
    case FormPart::innerTab:
        return isTabbed ? nullptr : "is a tab in a form without tabs";
    case FormPart::cell:
        return layout > IObjectPane::tabbedLayout && !isWizard ? nullptr
                                                               : "is a cell in a form without cells";
    case FormPart::button:
        return isWizard || window == FormWindow::command ? "needs a window that takes buttons" : nullptr;
    default:
        return nullptr;
    }
}

bool FormCheck::holds(Slot& slot, bool isOptional) const {
    const char* fault = findFault(slot);
    if (!fault) return true;
    if (!isOptional) refuse(&slot, fault);
    slot.formPart = FormPart::leftOut;
    return false;
}

void FormCheck::pass(const CType& part, bool isOptional) {
    for (Slot* slot : part.topLevelSlots()) {
        const bool isConditional = isOptional || mayBeOmitted(slot);
        if (!holds(*slot, isConditional)) continue;
        if (isPage(*slot)) {
            if (firstRow && !hasPage) refuse(firstRow, "stands before the first tab or cell");
            hasPage = true;
        }
        const bool isAlwaysRow = slot->formPart == FormPart::row && !slot->hidden && !isConditional;
        if (isAlwaysRow && !hasPage && !firstRow) firstRow = slot;
        if (slot->section) pass(*slot->section, isConditional);
    }
    passInner(part, isOptional);
}

// The slots that lie in others, such as a deck. Their order doesn't matter.
void FormCheck::passInner(const CType& part, bool isOptional) const {
    for (Slot* slot : part.slots) {
        if (!slot || !slot->parent) continue;
        const bool isConditional = isOptional || mayBeOmitted(slot);
        if (holds(*slot, isConditional) && slot->section)
            FormCheck(*this).pass(*slot->section, isConditional);
    }
}

} // namespace

void checkForm(FormWindow window, std::initializer_list<CType*> parts) {
    FormCheck check(window, **parts.begin());
    for (const CType* part : parts) check.pass(*part, false);
    check.finish();
}
