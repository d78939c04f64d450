#pragma once

#include "base/ienum.h"

// An enumeration that answers as another does, and is empty while there is none.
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
