#pragma once

#include "menus/shared/matchers.h"

// The values by which rules of a bridge and of a switch chip tell packets apart.

inline constexpr unsigned ipFrame = 0x0800;

SNumber& macProtocol(nv::u32_id field);                             // IP in a new rule
SNumber& ipProtocol(nv::u32_id field, const char* name = nullptr);  // TCP in a new rule
SMACAddress& macMask(nv::raw_id field, const char* name = nullptr); // all bits in a new rule
