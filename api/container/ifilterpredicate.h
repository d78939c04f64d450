#pragma once

#include "api/message/message.h"
#include "base/ibase.h"

// A condition on the objects of a table. `record` points to the IObject.
class IFilterPredicate : public IBase {
public:
    virtual bool test(const void* record) = 0;
};

// A condition that the router understands too, so that the router sends only the objects that pass.
class IRouterPredicate : public IFilterPredicate {
public:
    static constexpr unsigned castId = 212;

    void* cast(unsigned id) override { return id == castId ? this : nullptr; }

    virtual nv::message message() = 0; // the condition as it is sent to the router
};
