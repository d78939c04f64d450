#pragma once

#include <memory>
#include <unordered_map>

#include "platform/types.h"

// Gives a new object its handle. All kinds of handles share one sequence, so that a handle of the wrong kind
// is refused just like the handle of a deleted object. Windows take their numbers from the display
// (display.h). After some weeks the sequence begins anew: whoever keeps objects by their handles skips the
// numbers that they still have.
HANDLE newHandle();

template<class Objects> HANDLE newHandleFor(const Objects& objects) {
    HANDLE handle = newHandle();
    while (objects.contains(handle)) handle = newHandle();
    return handle;
}

// The objects of one kind by their handles.
template<class T> class HandleTable {
public:
    HANDLE add(std::unique_ptr<T> object) {
        const HANDLE handle = newHandleFor(objects);
        objects[handle] = std::move(object);
        return handle;
    }

    // Null, with the error number set, for a handle that is not of this table.
    T* find(HANDLE handle) const {
        auto found = objects.find(handle);
        if (found != objects.end()) return found->second.get();
        SetLastError(ERROR_INVALID_HANDLE);
        return nullptr;
    }

    bool has(HANDLE handle) const { return objects.contains(handle); }

    std::unique_ptr<T> take(HANDLE handle) {
        auto node = objects.extract(handle);
        if (!node) SetLastError(ERROR_INVALID_HANDLE);
        return node ? std::move(node.mapped()) : nullptr;
    }

private:
    std::unordered_map<HANDLE, std::unique_ptr<T>> objects;
};
