#pragma once

#include "base/ienum.h"

// An enumeration that passes its calls on to inner(), and is empty while inner() is null.
class ForwardingEnum : public IEnum {
public:
    void values(vector<unsigned>& out) override {
        if (IEnum* list = inner()) list->values(out);
    }
    bool name(unsigned value, string* out) override {
        IEnum* list = inner();
        return list && list->name(value, out);
    }
    IEventSource* getEventSource() override {
        IEnum* list = inner();
        return list ? list->getEventSource() : nullptr;
    }
    bool offers(unsigned value) override {
        IEnum* list = inner();
        return list && list->offers(value);
    }

protected:
    virtual IEnum* inner() = 0;
};
