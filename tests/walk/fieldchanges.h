#pragma once

#include <string>
#include <vector>

#include "api/message/message.h"

// The fields that two messages both have, but with different values, also within nested messages. Each as
// "u32 [0x2]=5 became u32 [0x2]=0".
std::vector<std::string> findChangedFields(const nv::message& before, const nv::message& after);
