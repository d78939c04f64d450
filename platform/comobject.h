#pragma once

#include <utility>

#include "platform/com.h"

// Helpers for implementing and holding the reference-counted objects that com.h describes.

// QueryInterface for an object that has one interface, `own`, besides IUnknown.
inline HRESULT queryInterface(const GUID& wanted, void** object, const GUID& own, IUnknown* self) {
    if (!object) return E_POINTER;
    const bool known = wanted == IID_IUnknown || wanted == own;
    *object = known ? self : nullptr;
    if (!known) return E_NOINTERFACE;
    self->AddRef();
    return S_OK;
}

// The base of an object with one interface. `id` is kept by reference and must outlive the object: pass one
// of the constants in com.h.
template<class Interface> class ComObject : public Interface {
public:
    explicit ComObject(const GUID& id) : id(id) {}
    virtual ~ComObject() = default;

    HRESULT QueryInterface(const GUID& wanted, void** object) override {
        return queryInterface(wanted, object, id, this);
    }
    ULONG AddRef() override { return ++count; }
    ULONG Release() override {
        const ULONG left = --count;
        if (!left) delete this;
        return left;
    }

private:
    const GUID& id;
    ULONG count = 1;
};

// A smart pointer: holds one reference to the object for as long as it lives.
template<class Interface> class Held {
public:
    Held() = default;
    explicit Held(Interface* object) : object(object) {
        if (object) object->AddRef();
    }
    Held(const Held& other) : Held(other.object) {}
    Held(Held&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    Held& operator=(Held other) noexcept {
        std::swap(object, other.object);
        return *this;
    }
    ~Held() {
        if (object) object->Release();
    }
    static Held adopt(Interface* object) { // takes over the caller's reference, without AddRef
        Held held;
        held.object = object;
        return held;
    }

    Interface* get() const { return object; }
    Interface* operator->() const { return object; }
    explicit operator bool() const { return object; }

private:
    Interface* object = nullptr;
};
