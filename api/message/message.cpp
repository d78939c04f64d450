#include "api/message/message.h"

#include "api/message/messagerepresentation.h"
#include "api/message/protocol.h"

namespace nv {

void message_rep::destroy(node* field) {
    withValue(field, [field]<class T>(T&) { static_cast<node_of<T>*>(field)->~node_of<T>(); });
    const auto* place = reinterpret_cast<unsigned char*>(field);
    if (place < room || place >= room + sizeof room) ::operator delete(field);
}

template<class Matches> static void eraseFrom(message_rep* rep, node** place, Matches matches) {
    while (node* field = *place)
        if (matches(field->tag)) {
            *place = field->next;
            rep->destroy(field);
        } else {
            place = &field->next;
        }
}

message_rep::message_rep(const message_rep& other)
    : boolValue(other.boolValue), boolTag(other.boolTag), bools(other.bools), numbers(other.numbers) {
    auto copy = [this](node** end, node* list) {
        for (; list; list = list->next, end = &(*end)->next)
            *end = withValue(list, [&]<class T>(T& value) { return make<T>(list->tag, value); });
    };
    copy(&scalars, other.scalars);
    copy(&arrays, other.arrays);
}

message_rep::~message_rep() {
    for (node* list : {scalars, arrays})
        while (list) destroy(std::exchange(list, list->next));
}

bool* message_rep::findBool(unsigned tag) {
    if (boolTag == tag) return &boolValue;
    return bools ? bools->find(tag) : nullptr;
}

void message_rep::moveBoolToTable() {
    if (!bools) bools.emplace();
    if (boolTag != noTag) *bools->findOrInsert(std::exchange(boolTag, noTag)) = boolValue;
}

bool* message_rep::findOrAddBool(unsigned tag) {
    if (boolTag == noTag && !bools) {
        boolTag = tag;
        boolValue = false;
    }
    if (boolTag == tag) return &boolValue;
    moveBoolToTable();
    return bools->findOrInsert(tag);
}

// The representation that all empty messages share. It is never destroyed, since static messages may outlive
// anything.
static message_rep* emptyRep() {
    static message_rep* rep = new message_rep;
    return rep;
}

static message_rep* share(message_rep* rep) {
    if (rep->isPinned) return new message_rep(*rep);
    ++rep->count;
    return rep;
}

static void release(message_rep* rep) {
    if (--rep->count == 0) delete rep;
}

message::message() : rep(share(emptyRep())) {}
message::message(const message& other) : rep(share(other.rep)) {}
message::message(const unsigned char* flat, unsigned length) : rep(new message_rep) {
    unflatten(flat, length);
}
message::message(const bytes& flat) : message(flat.begin(), flat.size()) {}
message::~message() { release(rep); }

message& message::operator=(const message& other) {
    if (rep != other.rep) release(std::exchange(rep, share(other.rep)));
    return *this;
}

message& message::parse(const bytes& flat) {
    message parsed(flat);
    std::swap(rep, parsed.rep);
    return *this;
}

void message::detach() {
    if (rep->count == 1) return;
    auto* own = rep == emptyRep() ? new message_rep : new message_rep(*rep);
    release(std::exchange(rep, own));
}

template<class T> const T* message::find(unsigned tag) const {
    node* field = findIn(rep->listOf(tag), tag);
    return field ? &valueOf<T>(field) : nullptr;
}

template<class T> T* message::findOrAdd(unsigned tag) {
    detach();
    node* field = findIn(rep->listOf(tag), tag);
    return field ? &valueOf<T>(field) : &rep->addListed<T>(tag);
}

template<class T> T* message::pin(T* value) {
    rep->isPinned = true;
    return value;
}

template<class T> static const T emptyValue{};
template<class T> using Given = std::conditional_t<std::is_integral_v<T>, T, const T&>;

// These macros define the operations for one kind of listed field, from the two spellings of its name in the
// operations, its type in C++ and its type in the tag.
#define LISTED_FIELD(Name, name, T, type)                                                                    \
    const T* message::find##Name(unsigned tag) const {                                                       \
        const T* value = find<T>(makeTag(tag, type));                                                        \
        return value ? value : &emptyValue<T>;                                                               \
    }                                                                                                        \
    T* message::name##Ref(unsigned tag) { return pin(findOrAdd<T>(makeTag(tag, type))); }
#define SINGLE_FIELD(Name, name, T, type)                                                                    \
    LISTED_FIELD(Name, name, T, type)                                                                        \
    void message::set##Name(unsigned tag, Given<T> value) { *findOrAdd<T>(makeTag(tag, type)) = value; }     \
    T message::get##Name(unsigned tag, Given<T> missing) const {                                             \
        const T* value = find<T>(makeTag(tag, type));                                                        \
        return value ? *value : missing;                                                                     \
    }
#define ARRAY_FIELD(Name, name, T, type)                                                                     \
    LISTED_FIELD(Name, name, T, type)                                                                        \
    void message::set##Name(unsigned tag, const T& value) { *name##Ref(tag) = value; }

SINGLE_FIELD(U64, u64, unsigned long long, u64Type)
SINGLE_FIELD(Addr6, addr6, IP6Address, addr6Type)
SINGLE_FIELD(String, string, string, stringType)
SINGLE_FIELD(Raw, raw, bytes, rawType)
SINGLE_FIELD(MessageBytes, messageBytes, bytes, messageType)
ARRAY_FIELD(BoolArray, boolArray, vector<bool>, arrayType + boolType)
ARRAY_FIELD(U32Array, u32Array, vector<unsigned>, arrayType + u32Type)
ARRAY_FIELD(U64Array, u64Array, vector<unsigned long long>, arrayType + u64Type)
ARRAY_FIELD(Addr6Array, addr6Array, vector<IP6Address>, arrayType + addr6Type)
ARRAY_FIELD(StringArray, stringArray, vector<string>, arrayType + stringType)
ARRAY_FIELD(RawArray, rawArray, vector<bytes>, arrayType + rawType)
ARRAY_FIELD(MessageArray, messageArray, vector<bytes>, arrayType + messageType)

#undef ARRAY_FIELD
#undef SINGLE_FIELD
#undef LISTED_FIELD

bool message::hasField(unsigned tag) const { return findIn(rep->scalars, tag); }
bool message::hasArray(unsigned tag) const { return findIn(rep->arrays, tag); }

void message::eraseField(unsigned tag) {
    detach();
    eraseFrom(rep, &rep->scalars, [tag](unsigned other) { return other == tag; });
}

void message::eraseArray(unsigned tag) {
    detach();
    eraseFrom(rep, &rep->arrays, [tag](unsigned other) { return other == tag; });
}

const bool* message::findBool(unsigned tag) const {
    bool* value = rep->findBool(makeTag(tag, boolType));
    return value ? value : &emptyValue<bool>;
}
bool message::hasBool(unsigned tag) const { return rep->findBool(makeTag(tag, boolType)); }
bool message::getBool(unsigned tag, bool missing) const { return hasBool(tag) ? *findBool(tag) : missing; }

void message::setBool(unsigned tag, bool value) {
    detach();
    *rep->findOrAddBool(makeTag(tag, boolType)) = value;
}

bool* message::boolRef(unsigned tag) {
    detach();
    return pin(rep->findOrAddBool(makeTag(tag, boolType)));
}

void message::eraseBool(unsigned tag) { erase(makeTag(tag, boolType), 0xffffffff); }

const unsigned* message::findU32(unsigned tag) const { return rep->numbers.find(makeTag(tag, u32Type)); }

unsigned message::getU32(unsigned tag, unsigned missing) const {
    const unsigned* value = findU32(tag);
    return value ? *value : missing;
}

unsigned* message::setU32(unsigned tag, unsigned value) {
    detach();
    unsigned* place = rep->numbers.findOrInsert(makeTag(tag, u32Type));
    *place = value;
    return place;
}

unsigned* message::u32Ref(unsigned tag) {
    detach();
    return pin(rep->numbers.findOrInsert(makeTag(tag, u32Type)));
}

void message::eraseU32(unsigned tag) {
    detach();
    rep->numbers.erase(makeTag(tag, u32Type));
}

void message::erase(unsigned value, unsigned mask) {
    if (rep == emptyRep()) return;
    detach();
    value &= mask;
    auto matches = [=](unsigned tag) { return (tag & mask) == value; };
    if (rep->boolTag != message_rep::noTag && matches(rep->boolTag)) rep->boolTag = message_rep::noTag;
    if (rep->bools) rep->bools->eraseMatching(value, mask);
    rep->numbers.eraseMatching(value, mask);
    eraseFrom(rep, &rep->scalars, matches);
    eraseFrom(rep, &rep->arrays, matches);
}

static void mergeList(message_rep* rep, node* other) {
    for (; other; other = other->next)
        withValue(other, [&]<class T>(T& value) {
            node* known = findIn(rep->listOf(other->tag), other->tag);
            (known ? valueOf<T>(known) : rep->addListed<T>(other->tag)) = value;
        });
}

void message::merge(const message& other) {
    if (rep == other.rep || other.rep == emptyRep()) return;
    if (rep == emptyRep()) {
        *this = other;
        return;
    }
    detach();
    if (other.rep->bools) rep->moveBoolToTable();
    other.rep->forEachBool([this](unsigned tag, bool value) { *rep->findOrAddBool(tag) = value; });
    rep->numbers.mergeFrom(other.rep->numbers);
    mergeList(rep, other.rep->scalars);
    mergeList(rep, other.rep->arrays);
}

static bool includesList(node* list, node* other) {
    for (; other; other = other->next) {
        node* known = findIn(list, other->tag);
        if (!known || !withValue(other, [known]<class T>(T& value) { return valueOf<T>(known) == value; }))
            return false;
    }
    return true;
}

bool message::includes(const message& other) const {
    if (rep == other.rep) return true;
    bool hasBools = true;
    other.rep->forEachBool([&](unsigned tag, bool value) {
        bool* own = rep->findBool(tag);
        hasBools = hasBools && own && *own == value;
    });
    return hasBools && rep->numbers.includes(other.rep->numbers) &&
           includesList(rep->scalars, other.rep->scalars) && includesList(rep->arrays, other.rep->arrays);
}

} // namespace nv

bool isError(const nv::message& reply, unsigned* code, string* text) {
    if (reply.getU32(SYS_STATUS, STATUS_OK) == STATUS_OK) return false;
    if (code) *code = reply.getU32(SYS_ERRNO);
    if (text) *text = reply.getString(SYS_ERRSTR);
    return true;
}

nv::message makeError(unsigned code, const string& text) {
    nv::message reply;
    reply.setU32(SYS_STATUS, STATUS_ERROR);
    reply.setU32(SYS_ERRNO, code);
    if (!text.empty()) reply.setString(SYS_ERRSTR, text);
    return reply;
}
