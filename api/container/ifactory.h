#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "base/vector.h"

class IObject;
class IPacker;
namespace nv {
class message;
}

// Makes an object (an IObject) with the fields of a message.
using ObjectMaker = void* (*)(const nv::message&);

// A kind of object that the user can add.
struct KindName {
    string name;
    unsigned kind;
};

// Turns what the router sends into objects. Some paths hold objects of several kinds, told apart by a field.
class IObjectFactory : public virtual IBase {
public:
    virtual void addKind(unsigned kind, const string& name, ObjectMaker maker, bool listed) = 0;
    virtual void setDefaultMaker(ObjectMaker maker) = 0;
    virtual IPacker* getPacker() = 0; // its objects' packer; lives as long as their type
    virtual IObject* create(const nv::message& message) = 0; // null when the message is of no known kind
    virtual IObject* createKind(unsigned kind) = 0;          // a new object with default values
    virtual void listKinds(vector<KindName>& kinds) = 0;     // only the kinds that were added as `listed`
};
