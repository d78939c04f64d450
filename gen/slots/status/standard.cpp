/*
 * Declares the slots for what many objects of the router have in common: four switches, a comment
 * and a list of remarks. Each function at the end first makes its slot and then binds it to a
 * numbered field; the attribute that the slot carries as its tag decides how a switch starts,
 * whether the user may change it and whether it locks the form. The remarks bypass the rows of the
 * form: their view puts status bars into the window and adjusts them at every load.
 */
#include "gen/slots/status/standard.h"

#include "api/object/iobject.h"
#include "gen/predicates/predicates.h"
#include "gen/slots/kit/valueslot.h"
#include "gen/type/condition.h"
#include "gen/type/ctype.h"
#include "gen/type/views.h"
#include "ui/objwin/objectpanewindow.h"
#include "ui/tablepane/itablepane.h"
#include "ui/view/hiddenview.h"
#include "values/filters/filters.h"
#include "wtk/bars/statusbar.h"

namespace {

constexpr nv::bool_id presetField(0xfe000d);
constexpr nv::string_array_id aboutField(0xfe001c);

class StandardSwitch : public AValueSlot<bool, ASlot> {
public:
    StandardSwitch(StandardAttribute attribute, const char* filterName) : filterName(filterName) {
        tag = attribute;
        readOnly = attribute != enabledAttribute;
    }

    void realize(SlotMaster* master) override {
        AValueSlot::realize(master);
        // The condition belongs to the type, which is known only from the master, so it can't be
        // set in the constructor.
        if (tag == dynamicAttribute) master->getType()->readOnlyCondition().on(this, createTruePredicate());
    }
    void addColumn(ITablePane* pane) override { pane->insertColumn(filterName, boolFilter(getMbr())); }

private:
    // A new record thus starts enabled, and the other three switches start as false.
    bool initial() override { return tag == enabledAttribute; }

    const char* const filterName;
};

Slot& switchOfRouter(const char* name, StandardAttribute attribute, const char* filterName, nv::bool_id id) {
    // The slot must exist before its field does, since the field is made for the slot's own
    // member.
    auto& slot = declareSlot<StandardSwitch>(name, attribute, filterName);
    return bound(slot, createBoolField(slot.getMbr(), id));
}

class SComment : public AValueSlot<string, ASlot> {
public:
    SComment() { tag = commentAttribute; }

    string toString(void* record) override { return valueOf(record); }
};

// Shows each line in a status bar of its own, up to mostLines.
class AboutView : public HiddenView {
public:
    AboutView(ObjectPaneWindow* window, const vector<string>& lines)
        : HiddenView(nullptr), window(window), lines(lines) {}

    void load() override {
        const unsigned count = std::min<unsigned>(lines.size(), mostLines);
        // Must be worked out before the loops, which make the two numbers equal. Going from 3
        // lines to 5 adds two bars and needs a new layout; going from 20 to 18 keeps 16 bars and
        // only changes their texts.
        const bool changesCount = bars.size() != count;
        while (bars.size() < count) addBar();
        while (bars.size() > count) removeBar();
        for (unsigned i = 0; i < count; ++i) bars[i]->setFieldText(0, lines[i]);
        IWindow* frame = castTo<IWindow>(window);
        // A window that isn't realized yet is left alone, as there is no layout to repeat.
        if (changesCount && frame->isRealized()) frame->relayout();
    }

private:
    static constexpr unsigned mostLines = 16;

    void addBar() {
        IStatusBar* bar = createStatusBar();
        bars.push_back(bar);
        bar->addField(0);
        bar->setFieldColor(0, Color(255, 0, 0));
        window->addToStatusRow(bar);
    }
    void removeBar() {
        // Holds the bar while it is taken down: erase drops the list's own reference, and the
        // calls below still need the bar.
        const Reference<IStatusBar> bar = bars.back();
        bars.erase(bars.end() - 1);
        if (bar->isRealized())
            bar->destroy();
        else if (IWindow* row = bar->getParent())
            row->remove(bar);
    }

    ObjectPaneWindow* const window; // outlives the view, which its pane keeps
    const vector<string>& lines;    // in the record
    vector<Reference<IStatusBar>> bars;
};

class SAbout : public AValueSlot<vector<string>, ASlot> {
public:
    SAbout() {
        tag = aboutAttribute;
        readOnly = true;
        formPart = FormPart::button;
    }

    void addView(IObjectPane* pane, void* record, bool, Views& views) override {
        auto* window = castTo<ObjectPaneWindow>(pane);
        if (!window) return; // see checkForm
        // The view gets the list inside the record by reference, so each load sees the current
        // lines without being given them again.
        IView* view = new AboutView(window, valueOf(record));
        views.add(this, view);
        // The view has no widget for a row, so the pane gets it without a label. The bars reach
        // the window through addToStatusRow instead.
        pane->addView(nullptr, view, "");
    }
};

} // namespace

Slot& senable() {
    auto& slot = declareSlot<StandardSwitch>("enable", enabledAttribute, "Enabled");
    // The router's field says "disabled" and the slot says "enabled", so the field turns the value
    // round: true in a message becomes false here.
    return bound(slot, createInvBoolField(slot.getMbr(), nv::bool_id(STD_DISABLED)));
}

Slot& sdynamic() { return switchOfRouter("dynamic", dynamicAttribute, "Dynamic", nv::bool_id(STD_DYNAMIC)); }
Slot& sinvalid() { return switchOfRouter("invalid", invalidAttribute, "Invalid", nv::bool_id(STD_INACTIVE)); }
Slot& spreset() { return switchOfRouter("default", presetAttribute, "Default", presetField); }

Slot& scomment() {
    auto& slot = declare<SComment>();
    return bound(slot, createStringField(slot.getMbr(), nv::string_id(STD_DESCR)));
}

Slot& sabout() {
    auto& slot = declare<SAbout>();
    return bound(slot, createStringArrayField(slot.getMbr(), aboutField));
}
