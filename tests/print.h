#pragma once

#include <ostream>

#include "base/string.h"

// How failed tests show the client's texts.
inline std::ostream& operator<<(std::ostream& stream, const string& text) {
    return stream << '"' << std::string_view(text) << '"';
}
