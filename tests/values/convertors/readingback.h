#pragma once

#include <cstddef>
#include <string>

// The property that every convertor keeps which reads text: a value that has a text of its own reads back
// from it as the same value, and so does every value that a typed text gives. The bytes choose the convertor,
// its limits, a value and a typed text. Answers what went wrong, or an empty text.
std::string findReadingFault(const unsigned char* bytes, std::size_t size);
