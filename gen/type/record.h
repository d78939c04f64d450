#pragma once

#include "api/object/iobject.h"

// An object of a declared type. The members of the type's slots follow the object in the same block of
// memory, and most calls are passed on to the type. Only CType::create makes such objects.
class RecordObject final : public IObject {
public:
    ~RecordObject() override;
    static void operator delete(void* block) { ::operator delete(block); } // the block exceeds sizeof

    IBase* createWindow() override;
    using IObject::createWindow;
    string getSubtype() override;

    bool canClone() override;
    bool canRemove() override;
    IPacker* getPacker() override;
    void setToDefaults() override; // its id and its owner stay

    string toString() override;
    string getName() override; // empty: the object has no window
    string getAlias() override;
    void getFlags(vector<IFlag*>& flags) override { addFlagsOf(type, flags); }
    IIcon* getIcon() override;
    Color getColor() override;
    unsigned getAttrs() override;
    unsigned getParentID() override;
    CType* getCType() override { return type; }

private:
    friend class CType;

    explicit RecordObject(CType* type);
    void addFlagsOf(const CType* declaring, vector<IFlag*>& flags);

    CType* const type;
};
