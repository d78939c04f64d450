#pragma once

#include <map>
#include <vector>

#include "api/message/message.h"

using Tags = std::vector<unsigned>;

Tags tagsOf(const nv::message& message);

// What makes sense to the client at one of the router's paths.
struct Vocabulary {
    void learn(const nv::message& message); // which client or router has really sent

    std::vector<Tags> types;          // the fields of each type that is declared there
    Tags tags;                        // those, and all that were heard, also in inner messages
    std::vector<nv::message> objects; // some that were heard
};

// A vocabulary for each path. It knows no menu: it reads the declarations, and learns the rest by listening.
class Dictionary {
public:
    void readDeclarations();
    Vocabulary& at(const vector<unsigned>& path);

private:
    std::map<std::vector<unsigned>, Vocabulary> paths;
};
