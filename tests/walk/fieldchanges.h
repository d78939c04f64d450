#pragma once

#include <string>
#include <vector>

#include "api/message/message.h"

struct FieldChange {
    unsigned tag;              // of the field, or of the outermost message around it
    std::string before, after; // as the log writes a field
};

// The fields that two messages both have, but with different values, also within nested messages.
std::vector<FieldChange> findChangedFields(const nv::message& before, const nv::message& after);
