/*
 * Builds value lists on demand from names, rows, live objects or other lists. Each cenum() only
 * stores a recipe in a holder; get() runs it and caches the first list that isn't null, so a null
 * result is tried again at the next call. Combined lists take their parts through getLasting(),
 * which stands in for a part that has no list yet.
 */
#include "gen/holders/cenum.h"

#include "api/container/iobjectmap.h"
#include "gen/holders/forwardingenum.h"
#include "gen/holders/functionholder.h"
#include "gen/holders/path.h"

namespace {

class AwaitedEnum : public ForwardingEnum {
public:
    explicit AwaitedEnum(CEnum* holder) : holder(holder) {}

    // inner() has to run first, because it sets `list`.
    string tooltip(unsigned value) override { return inner() ? list->tooltip(value) : string(); }
    unsigned attrs(unsigned value) override { return inner() ? list->attrs(value) : 0; }

private:
    IEnum* inner() override {
        if (!list) list = holder->get();
        return list;
    }

    CEnum* const holder;
    Reference<IEnum> list;
};

} // namespace

IEnum* CEnum::get() {
    if (!cached) cached = create();
    return cached;
}

IEnum* CEnum::getLasting() {
    IEnum* list = get();
    return list ? list : new AwaitedEnum(this);
}

// Only the pointer is captured and the names are read later, so the array must outlive the holder.
CEnum* cenum(const char* const* names) {
    return holderOf([=] { return createEnum(const_cast<const char**>(names)); });
}

CEnum* cenum(const MapEntry* rows) {
    return holderOf([=] { return createEnum(rows); });
}

// A lasting copy of a path, cut to three numbers at most.
static const unsigned* copyOf(const unsigned* numbers) {
    // The end marks fill what a shorter path leaves open: 20, 1 becomes 20, 1, endOfPath.
    unsigned kept[] = {endOfPath, endOfPath, endOfPath};
    for (unsigned i = 0; i < std::size(kept) && numbers[i] != endOfPath; ++i) kept[i] = numbers[i];
    return path(kept[0], kept[1], kept[2]);
}

CEnum* cenum(const unsigned* path) { return cenum(mapfilter{path, nullptr}); }

CEnum* cenum(const mapfilter& objects) {
    return holderOf([path = copyOf(objects.path), filter = objects.filter]() -> IEnum* {
        IObjectMap* live = getObjectMap(path);
        if (!live) return nullptr;
        live->activate();
        return filter ? live->createEnum(filter) : live->getEnum();
    });
}

// The union is cached once built, so a part that is still null goes in as an AwaitedEnum, which
// asks its holder again at each use until there is a list.
CEnum* cenum(CEnum* first, CEnum* second) {
    return holderOf([=] { return unionEnum(first->getLasting(), second->getLasting()); });
}

CEnum* cenum(const defenum& list) {
    return holderOf([=] { return extraValueEnum(list.base->getLasting(), list.value, list.name); });
}

ValueList::ValueList(std::initializer_list<const char*> names)
    : holder(cenum(declareRows<const char*>(names, nullptr))) {}

ValueList::ValueList(std::initializer_list<MapEntry> rows) : holder(cenum(declareRows(rows, MapEntry{}))) {}
