#pragma once

#include <utility>

#include "platform/com.h"

// How objects as com.h describes them are written and held.

// An object that answers for one interface and for IUnknown.
inline HRESULT queryInterface(const GUID& wanted, void** object, const GUID& own, IUnknown* self) {
    if (!object) return E_POINTER;
    const bool known = wanted == IID_IUnknown || wanted == own;
    *object = known ? self : nullptr;
    if (!known) return E_NOINTERFACE;
    self->AddRef();
    return S_OK;
}

// The id is one of com.h's: it must outlive the object.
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

// Counts one reference for as long as it lives.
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
    static Held adopt(Interface* object) { // which already counts the reference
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
