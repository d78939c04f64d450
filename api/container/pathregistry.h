#pragma once

#include "api/container/handlerpath.h"
#include "base/map.h"

// Finds the map or holder for a path of the router. Each adds itself when it is made and removes itself when
// it closes. If a path has several, the oldest is found.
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
        T* object; // not counted: it removes its entry when it closes
        HandlerPath path;
    };
    map<unsigned, vector<Entry>> entries; // by the first number of their paths
};
