#pragma once

#include <cstring>
#include <type_traits>

#include "base/check.h"
#include "base/iconvertor.h"

// Values lie in records that keep numbers of 8 bytes at any multiple of 4, so plain values are copied out and
// in.
template<class T> decltype(auto) valueAt(const void* place) {
    if constexpr (std::is_trivially_copyable_v<T>) {
        T value;
        std::memcpy(&value, place, sizeof value);
        return value;
    } else {
        return *static_cast<const T*>(place);
    }
}

template<class T> void setValueAt(void* place, const T& value) {
    if constexpr (std::is_trivially_copyable_v<T>)
        std::memcpy(place, &value, sizeof value);
    else
        *static_cast<T*>(place) = value;
}

// The common form of convertors over one T. A kind says how a T prints and how a text reads; the rest follows
// from T itself, and a kind overrides what is different with it.
template<class T> class ValueConvertor : public IConvertor {
public:
    string toString(const void* value) override { return print(valueAt<T>(value)); }
    bool parse(void* value, const string& text) override {
        if constexpr (std::is_trivially_copyable_v<T>) {
            T parsed = valueAt<T>(value);
            const bool taken = read(text, parsed);
            setValueAt(value, parsed);
            return taken;
        } else {
            return read(text, *static_cast<T*>(value));
        }
    }
    bool isValid(const string& text) override {
        T value{};
        return read(text, value) && accepts(value);
    }

    bool isSet(const void* value) override { return !(valueAt<T>(value) == T{}); }
    void clear(void* value) override { setValueAt(value, T{}); }
    IEventSource* getEventSource() override { return nullptr; }
    bool less(const void* a, const void* b) override { return before(valueAt<T>(a), valueAt<T>(b)); }

protected:
    virtual string print(const T& value) = 0;
    // Answers false for a text of another kind; the value is then what the kind makes of such a text, mostly
    // what it was before.
    virtual bool read(const string& text, T& value) = 0;
    virtual bool accepts(const T&) { return true; } // whether a value that was read lies within the limits
    virtual bool before(const T& a, const T& b) {
        if constexpr (requires { a < b; }) return a < b;
        check(false); // a kind over a T without an order of its own brings one
        return false;
    }
};

// A value that people see and never type.
template<class T> class ShownConvertor : public ValueConvertor<T> {
public:
    bool isValid(const string&) override { return false; }
    bool takesText() override { return false; }
    void clear(void*) override {}

protected:
    bool read(const string&, T&) override { return false; }
};
