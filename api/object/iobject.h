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
    ~IObject() override { setCopy(false); }

    IBase* createWindow() override { return nullptr; }
    IBase* createWindow(void*) override { return nullptr; }
    string getType() override;               // its owner's getObjectType
    string getSubtype() override;            // the four characters of subtypeAttribute, or empty
    unsigned getID() override { return id; } // the id that the router gave it, or noID

    virtual bool canClone() { return true; } // whether its window may offer "Copy"
    virtual bool canRemove() { return canClone(); }
    virtual IPacker* getPacker() = 0; // null: the object has no fields
    virtual void setToDefaults() {}

    virtual string toString() { return "unknown"; }
    virtual string getName() { return toString(); }
    virtual string getAlias() { return {}; }  // a second name, shown as the tooltip of a choice
    virtual void getFlags(vector<IFlag*>&) {} // adds the flags that its type declares
    virtual IIcon* getIcon() { return nullptr; }
    virtual Color getColor();
    virtual unsigned getAttrs() { return 0; } // a TextAttrs: how its name is drawn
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

    // For a new object of an ordered map: the id of the object before which it is to be inserted. noID means
    // the end, and 0 that no place was chosen.
    unsigned getWantedNextID() const { return wantedNextID; }
    void setWantedNextID(unsigned nextID) { wantedNextID = nextID; }

    // For an object without an id: whether it began as a copy of an object that the router has. An ordered
    // map adds it right behind `original`, wherever that stands by then.
    bool isCopy() const;
    void setCopy(bool isCopied, unsigned original = noID);
    unsigned getOriginal() const; // noID: unknown

private:
    Reference<IObjectOwner> owner;
    unsigned id = noID;
    unsigned wantedNextID = 0;
};

// The fields that most objects have, under plain keys of their packers.
enum StandardAttribute : unsigned {
    enabledAttribute = 1, // bool
    dynamicAttribute = 2, // bool: made by the router itself; never saved or removed
    invalidAttribute = 3, // bool
    commentAttribute = 4, // string
    subtypeAttribute = 5, // unsigned: four characters
    aboutAttribute = 6,   // vector<string>: lines for the status bar of its window
    presetAttribute = 7,  // bool: one of the router's default entries
};

// The value of an attribute, or `missing` when the object doesn't have that attribute.
template<class T> T getAttribute(IObject* object, StandardAttribute attribute, T missing) {
    if (IPacker* packer = object->getPacker()) packer->get(attribute, object, &missing);
    return missing;
}

// The `member` (offset and kind) of a C++ field that lies inside the object.
template<class T> member memberOf(const IObject* object, const T& field) {
    const auto* record = reinterpret_cast<const char*>(object);
    return {unsigned(reinterpret_cast<const char*>(&field) - record), mbr_type<T>()};
}

Color getObjectColor(IObject* object);
void getFlags(IObject* object, vector<IFlag*>& flags); // adds the standard flags, then its type's flags
