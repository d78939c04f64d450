#pragma once

#include "api/container/handlerpath.h"

// Finds what lives at a path of the router. An object enters when it is made and leaves when it closes; of
// several at one path, the first is found.
template<class T> class PathRegistry {
public:
    void add(T* object, const HandlerPath& path) { entries.push_back({object, path}); }
    void remove(T* object) {
        for (auto& entry : entries)
            if (entry.object == object) {
                entries.erase(&entry);
                return;
            }
    }
    T* find(const unsigned* path) const {
        const HandlerPath wanted(path);
        for (auto& entry : entries)
            if (entry.path == wanted) return entry.object;
        return nullptr;
    }

private:
    struct Entry {
        T* object; // removes itself
        HandlerPath path;
    };
    vector<Entry> entries;
};
