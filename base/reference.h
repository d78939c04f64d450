#pragma once

#include <utility>

#include "base/ibase.h"

// A field that keeps a counted object alive, or holds none.
template<class T>
class Reference {
public:
    Reference() = default;
    Reference(T* object) : object(object) {
        if (object) object->addReference();
    }
    Reference(const Reference& other) : Reference(other.object) {}
    Reference(Reference&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    ~Reference() {
        if (object) object->release();
    }

    // The old object is released last, when the field has its new value: its destructor may use this very
    // field.
    Reference& operator=(Reference other) noexcept {
        std::swap(object, other.object);
        return *this;
    }

    T* get() const { return object; }
    operator T*() const { return object; }
    T* operator->() const { return object; }
    T& operator*() const { return *object; }

private:
    T* object = nullptr;
};
