#pragma once

#include <span>

#include "api/message/message.h"

// A message's way to its receiver and its way back are lists of handler numbers, SYS_TO and SYS_FROM. Whoever
// passes the message on puts numbers in front of these lists.

inline void insertFront(nv::message& message, unsigned field, std::span<const unsigned> numbers) {
    vector<unsigned>& route = *message.u32ArrayRef(field);
    route.insert(route.begin(), numbers.data(), numbers.data() + numbers.size());
}

inline void insertFront(nv::message& message, unsigned field, unsigned number) {
    insertFront(message, field, std::span(&number, 1));
}
