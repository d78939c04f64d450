#pragma once

#include "api/container/handlerpath.h"
#include "base/map.h"

// Finds what lives at a path of the router. An object enters when it is made and leaves when it closes; of
// several at one path, the first is found.
template<class T> class PathRegistry {
public:
    void add(T* object, const HandlerPath& path) { entries[path[0]].push_back({object, path}); }
    void remove(T* object, const HandlerPath& path) {
        for (auto& entry : entries[path[0]])
            if (entry.object == object) {
                entries[path[0]].erase(&entry);
                return;
            }
    }
    T* find(const unsigned* path) const {
        auto known = entries.find(path[0]);
        if (known == entries.end()) return nullptr;
        for (auto& entry : known->value)
            if (entry.path.isSameAs(path)) return entry.object;
        return nullptr;
    }

private:
    struct Entry {
        T* object; // removes itself
        HandlerPath path;
    };
    map<unsigned, vector<Entry>> entries; // by the first number of their paths
};
