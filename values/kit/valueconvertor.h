#pragma once

#include <cstring>
#include <type_traits>

#include "base/check.h"
#include "base/iconvertor.h"

// Records align 8-byte numbers to only 4 bytes, so plain values are read and written with memcpy.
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

// The base of convertors whose value is one T. A subclass says how a T is printed and how a text is read. The
// other operations have defaults that follow from T, which a subclass overrides where it differs.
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
    // Answers false for a text that it can't read. What `value` then holds is up to the subclass; most leave
    // it unchanged.
    virtual bool read(const string& text, T& value) = 0;
    virtual bool accepts(const T&) { return true; } // whether a value that was read lies within the limits
    virtual bool before(const T& a, const T& b) {
        if constexpr (requires { a < b; }) return a < b;
        check(false); // a subclass must override before() when T has no operator<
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
