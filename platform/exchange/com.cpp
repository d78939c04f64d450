/*
 * Keeps a process-wide list of makers by class id, from which CoCreateInstance creates objects and
 * gets the wanted interface.
 */
#include "platform/com.h"

#include <algorithm>
#include <vector>

namespace {

struct Class {
    GUID id;
    std::function<IUnknown*()> make;
};

std::vector<Class>& classes() {
    static auto* provided = new std::vector<Class>;
    return *provided;
}

} // namespace

void provideClass(const GUID& classId, std::function<IUnknown*()> make) {
    // Erasing first keeps at most one maker for an id. An empty function therefore just withdraws
    // the class.
    std::erase_if(classes(), [&](const Class& provided) { return provided.id == classId; });
    if (make) classes().push_back({classId, std::move(make)});
}

HRESULT CoCreateInstance(const GUID& classId, IUnknown*, DWORD, const GUID& interfaceId, void** object) {
    if (!object) return E_POINTER;
    *object = nullptr;
    auto found = std::ranges::find(classes(), classId, &Class::id);
    if (found == classes().end()) return REGDB_E_CLASSNOTREG;
    IUnknown* made = found->make();
    if (!made) return E_OUTOFMEMORY;
    HRESULT result = made->QueryInterface(interfaceId, object);
    // A successful QueryInterface has added the caller's reference, so the maker's is dropped
    // here. If the interface was refused, this lets go of the unwanted object.
    made->Release();
    return result;
}
