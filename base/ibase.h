#pragma once

// The counted root of nearly every class. A new object has a count of 0: whoever keeps it adds a reference,
// and a release that leaves the count below 1 destroys it. Fields keep objects with Reference (reference.h).
class IBase {
public:
    IBase() = default;
    IBase(const IBase&) = delete;
    IBase& operator=(const IBase&) = delete;
    virtual ~IBase() = default;

    // The interface with the given number, or null. A class passes the numbers it does not know to its bases.
    virtual void* cast(unsigned) { return nullptr; }

    void addReference() { ++count; }
    void release() {
        if (--count < 1) delete this;
    }
    void releaseNew() { --count; } // without destroying: for who made the object and hands it out at 0
    int getCount() const { return count; }

private:
    int count = 0;
};

// The interface of an object, or null; there may be no object.
template<class Interface> Interface* castTo(IBase* object) {
    return object ? static_cast<Interface*>(object->cast(Interface::castId)) : nullptr;
}
