#pragma once

// The reference-counted root of nearly every class. A new object has a count of 0: whoever keeps it adds a
// reference, and a release that leaves the count below 1 destroys the object. Fields keep objects with
// Reference (reference.h).
class IBase {
public:
    IBase() = default;
    IBase(const IBase&) = delete;
    IBase& operator=(const IBase&) = delete;
    virtual ~IBase() = default;

    // This object as the interface whose castId is given, or null. A class passes ids that it doesn't know to
    // its bases.
    virtual void* cast(unsigned) { return nullptr; }

    void addReference() { ++count; }
    void release() {
        if (--count < 1) delete this;
    }
    // Drops a reference but never destroys: a new object can go back to a count of 0.
    void releaseNew() { --count; }
    int getCount() const { return count; }

private:
    int count = 0;
};

// The object as that interface; null when the object lacks the interface or is null itself.
template<class Interface> Interface* castTo(IBase* object) {
    return object ? static_cast<Interface*>(object->cast(Interface::castId)) : nullptr;
}
