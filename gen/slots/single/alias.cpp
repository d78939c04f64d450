#include "gen/slots/single/alias.h"

#include <cstring>

#include "api/object/iobject.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/ctype.h"
#include "gen/type/views.h"
#include "ui/objwin/iobjectpane.h"
#include "values/filters/filters.h"

namespace {

class AnAlias : public ASlot {
public:
    void realize(SlotMaster* master) override {
        aliasedSlot = master->slot(label());
        if (!aliasedSlot) refuseDeclaration({"ERROR: no original for alias <", name, ">"});
        master->getType()->shareMember(this, aliasedSlot);
        unit = aliasedSlot->unit;
    }
    // The original is asked each time, because it may get its offset after the alias is realized.
    member getMbr() override { return aliasedSlot->getMbr(); }
    bool isAlias() override { return true; }

protected:
    Slot* aliasedSlot = nullptr;
};

class SAlias : public AnAlias {
public:
    SAlias() { formPart = FormPart::row; }

    using AnAlias::createView;
    IView* createView(void* record, bool readOnlyWindow) override {
        if (aliasedSlot->isOmitted(record)) return nullptr;
        return aliasedSlot->createView(record, isLocked(aliasedSlot, record, readOnlyWindow));
    }
    // A read-only view already has the unit in its text.
    void addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override {
        auto* original = dynamic_cast<ATextSlot*>(aliasedSlot);
        const bool readOnlyView = isLocked(aliasedSlot, record, readOnlyWindow);
        const bool needsUnit = unit && (!original || original->isEditable(readOnlyView));
        if (IView* const view = createView(pane, record, readOnlyView, views))
            pane->addView(name, view, needsUnit ? unit : "");
    }
};

class SColumnAlias : public AnAlias {
public:
    IFilter* createFilterFor(IEnum* names) override { return aliasedSlot->createFilter(names); }
    IColumn* createColumn() override { return aliasedSlot->createColumn(); }
};

// The value that this convertor gets is a whole object.
class ObjectTypeConvertor : public IConvertor {
public:
    string toString(const void* value) override { return typeNameOf(value); }
    bool parse(void*, const string&) override { return false; }
    bool isValid(const string&) override { return false; }
    bool takesText() override { return false; }
    bool isSet(const void*) override { return true; }
    void clear(void*) override {}
    string describe() override { return {}; }
    IEventSource* getEventSource() override { return nullptr; }
    bool less(const void* a, const void* b) override { return std::strcmp(typeNameOf(a), typeNameOf(b)) < 0; }

private:
    static const char* typeNameOf(const void* value) {
        const CType* type = static_cast<IObject*>(const_cast<void*>(value))->getCType();
        return type && type->typeName ? type->typeName : "";
    }
};

class SObjectType : public ATextSlot {
public:
    SObjectType() { readOnly = true; }

    member getMbr() override { return {0, mbr_type<unsigned>()}; }
    IConvertor* createConvertor() override { return new ObjectTypeConvertor; }
    IFilter* createFilterFor(IEnum* names) override {
        return objectTypeFilter(getMbr(), getConvertor(), names);
    }
};

} // namespace

ASlot& salias(const char* name) { return declareSlot<SAlias>(name); }
ASlot& scolumnAlias(const char* name) { return declareSlot<SColumnAlias>(name); }
ATextSlot& sobjectType(const char* name) { return declareSlot<SObjectType>(name); }
