#pragma once

#include "api/message/member.h"
#include "base/iconvertor.h"
#include "base/reference.h"

// Passes the basic operations on to an inner convertor; subclasses override those that they change. The
// optional operations (categories, tooltips, sort prefixes and the like) keep IConvertor's defaults.
class Wrapper : public IConvertor {
public:
    explicit Wrapper(IConvertor* inner) : inner(inner) {}

    string toString(const void* value) override { return inner->toString(value); }
    bool parse(void* value, const string& text) override { return inner->parse(value, text); }
    bool isValid(const string& text) override { return inner->isValid(text); }
    bool isSet(const void* value) override { return inner->isSet(value); }
    void clear(void* value) override { inner->clear(value); }
    string describe() override { return inner->describe(); }
    IEventSource* getEventSource() override { return inner->getEventSource(); }
    bool less(const void* a, const void* b) override { return inner->less(a, b); }
    bool takesText() override { return inner->takesText(); }
    Secrecy getSecrecy() override { return inner->getSecrecy(); }

protected:
    const Reference<IConvertor> inner;
};

// The same for values that people see here and never type.
class ShownWrapper : public Wrapper {
public:
    using Wrapper::Wrapper;

    bool parse(void*, const string&) override { return false; }
    bool isValid(const string&) override { return false; }
    bool takesText() override { return false; }
};

// The address of the part of a value that a member names. Only the member's offset is used, and it may be
// negative: the part then lies before the value.
inline const void* partOf(const void* value, const member& part) {
    return static_cast<const char*>(value) + part.distance();
}
inline void* partOf(void* value, const member& part) { return static_cast<char*>(value) + part.distance(); }
