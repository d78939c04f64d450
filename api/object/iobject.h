#pragma once

#include "api/message/protocol.h"
#include "api/object/iobjectowner.h"
#include "api/packer/packer.h"
#include "base/reference.h"
#include "base/vector.h"
#include "wtk/drawing/geometry.h"
#include "wtk/winmgr/iwindowproducer.h"

class CType;
class IFlag;
class IIcon;

// One object of the router as the client holds it: an interface, a rule, the arguments of a command. It is
// also the record of its own fields, which its packer moves to and from messages. It keeps its owner alive;
// the owner lets its objects go when it closes.
class IObject : public IWindowProducer {
public:
    IBase* createWindow() override { return nullptr; }
    IBase* createWindow(void*) override { return nullptr; }
    string getType() override; // its owner's
    string getSubtype() override;
    unsigned getID() override { return id; } // the router's, or noID

    virtual bool canClone() { return true; }
    virtual bool canRemove() { return canClone(); }
    virtual IPacker* getPacker() = 0; // null: the object has no fields
    virtual void setToDefaults() {}

    virtual string toString() { return "unknown"; }
    virtual string getName() { return toString(); }
    virtual string getAlias() { return {}; }
    virtual void getFlags(vector<IFlag*>&) {} // adds the marks of its type
    virtual IIcon* getIcon() { return nullptr; }
    virtual Color getColor();
    virtual unsigned getAttrs() { return 0; }
    virtual unsigned getParentID() { return noID; }
    virtual CType* getCType() { return nullptr; }

    bool hasID() const { return id != noID; }
    void setID(unsigned newID) { id = newID; }
    IObjectOwner* getOwner() const { return owner; }
    void setOwner(IObjectOwner* newOwner) { owner = newOwner; }

    void unpack(const nv::message& message) {
        if (IPacker* packer = getPacker()) packer->unpack(message, this);
    }
    void pack(nv::message& message) {
        if (IPacker* packer = getPacker()) packer->pack(message, this);
    }

    // Before which object of an ordered map a new one belongs: noID for the end, 0 when nobody has said.
    unsigned getWantedNextID() const { return wantedNextID; }
    void setWantedNextID(unsigned nextID) { wantedNextID = nextID; }

    // Of an object without an id: whether it began with the values of an object of the router.
    bool isCopy() const { return copied; }
    void setCopy(bool isCopied) { copied = isCopied; }

private:
    Reference<IObjectOwner> owner;
    unsigned id = noID;
    unsigned wantedNextID = 0;
    bool copied = false;
};

// The fields that most objects have, under plain keys of their packers.
enum StandardAttribute : unsigned {
    enabledAttribute = 1, // bool
    dynamicAttribute = 2, // bool: made by the router itself; never saved or removed
    invalidAttribute = 3, // bool
    commentAttribute = 4, // string
    subtypeAttribute = 5, // unsigned: four characters
    aboutAttribute = 6,   // vector<string>
    presetAttribute = 7,  // bool
};

// The value of an attribute, or what is given when the object doesn't have it.
template<class T> T getAttribute(IObject* object, StandardAttribute attribute, T missing) {
    if (IPacker* packer = object->getPacker()) packer->get(attribute, object, &missing);
    return missing;
}

// A field of the object as a member of its record.
template<class T> member memberOf(const IObject* object, const T& field) {
    const auto* record = reinterpret_cast<const char*>(object);
    return {unsigned(reinterpret_cast<const char*>(&field) - record), mbr_type<T>()};
}

Color getObjectColor(IObject* object);
void getFlags(IObject* object, vector<IFlag*>& flags); // adds the standard marks, then those of its type
