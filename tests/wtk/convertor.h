/*
 * A one-way convertor for tests: toString() takes the pointer for one to a T, so the caller must
 * pass exactly that type, and T must be a number that std::to_string knows.
 */
#pragma once

#include <string>

#include "base/iconvertor.h"

// Shows a number as it is, and reads nothing.
template<class T> class NumberText : public IConvertor {
public:
    string toString(const void* value) override {
        return std::to_string(*static_cast<const T*>(value)).c_str();
    }
    bool parse(void*, const string&) override { return false; }
    bool isValid(const string&) override { return false; }
    bool isSet(const void*) override { return true; }
    void clear(void*) override {}
    string describe() override { return {}; }
    IEventSource* getEventSource() override { return nullptr; }
    bool less(const void*, const void*) override { return false; }
};
