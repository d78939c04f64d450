#pragma once

#include "base/reference.h"
#include "base/vector.h"

class IIcon;

// The icons of a type's rows or of a button, each under a key. An icon is loaded when it is first needed.
class CIconList {
public:
    CIconList();
    ~CIconList();

    CIconList& add(const void* module, int resourceId, unsigned key);
    CIconList& add(int resourceId, unsigned key); // an icon among the library's own resources

    IIcon* lookup(unsigned key); // of the first entry with the key, or null

private:
    struct Entry {
        Reference<IIcon> icon;
        const void* module;
        int resourceId;
        unsigned key;
    };
    vector<Entry> entries;
};

CIconList& createIconList();
