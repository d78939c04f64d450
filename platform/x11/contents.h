#pragma once

#include <optional>
#include <string>

#include "platform/otherprograms.h"

// The forms in which programs on an X server exchange text and files, the best one first.
struct ContentForm {
    const char* name; // as a selection's target or a drag's type
    Content content;
    std::string (*encode)(const std::string& ours);
    std::string (*decode)(const std::string& theirs); // must cope with any bytes
};
extern const ContentForm contentForms[6];
