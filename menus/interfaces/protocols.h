#pragma once

#include "menus/shared/matchers.h"

// The values by which rules of a bridge and of a switch chip tell packets apart.

inline constexpr unsigned ipFrame = 0x0800;

SNumber& macProtocol(nv::u32_id field);                             // default: IP
SNumber& ipProtocol(nv::u32_id field, const char* name = nullptr);  // default: TCP
SMACAddress& macMask(nv::raw_id field, const char* name = nullptr); // default: all bits set
