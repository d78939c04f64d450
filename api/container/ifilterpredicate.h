#pragma once

#include "api/message/message.h"
#include "base/ibase.h"

// A condition on the objects of a table. The record is the object.
class IFilterPredicate : public IBase {
public:
    virtual bool test(const void* record) = 0;
};

// One that the router understands too, so that it sends only what passes.
class IRouterPredicate : public IFilterPredicate {
public:
    static constexpr unsigned castId = 212;

    void* cast(unsigned id) override { return id == castId ? this : nullptr; }

    virtual nv::message message() = 0;
};
