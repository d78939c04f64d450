// The flat form of messages. The present form is "M2", then fields up to the end; all numbers are
// little-endian:
//     tag (4 bytes), then by its type
//     bool                   nothing: the tag's short bit is the value
//     u32                    1 byte when the short bit is set, else 4
//     u64, addr6             8 and 16 bytes
//     string, raw, message   length (1 byte when the short bit is set, else 2), bytes
//     any array              number of elements (2 bytes), elements: bool 1 byte, u32 4, u64 8, addr6 16,
//                            string, raw and message a length (2 bytes) and bytes
// The older form, which is only read, counts its fields in its first two bytes; see decodeCounted.
#include "api/message/messagerepresentation.h"
#include "base/log.h"

namespace nv {

static constexpr unsigned char signature[] = {'M', '2'};
static constexpr unsigned shortBit = 0x01000000;
static constexpr unsigned longest = 0xffff; // the largest length or count that fits in 16 bits

// Strings and raw bytes are written with a length; all other values are written as they lie in memory.
template<class T> constexpr bool isText = std::is_same_v<T, string> || std::is_same_v<T, bytes>;

// An upper bound of the bytes that a value takes in the flat form: the short forms are not considered.
template<class T> static unsigned flatSizeOf(const T& value) {
    if constexpr (isText<T>)
        return 2 + value.size();
    else
        return sizeof value;
}
template<class T> static unsigned flatSizeOf(const vector<T>& array) {
    if constexpr (!isText<T>) return 2 + array.size() * sizeof(T);
    unsigned size = 2;
    for (auto& element : array) size += flatSizeOf(element);
    return size;
}
static unsigned flatSizeOf(const bytes& raw) { return 2 + raw.size(); }

unsigned message::flatSize() const {
    unsigned size = sizeof signature + 8 * rep->numbers.getCount();
    rep->forEachBool([&size](unsigned, bool) { size += 4; });
    for (node* list : {rep->scalars, rep->arrays})
        for (; list; list = list->next)
            size += 4 + withValue(list, [](auto& value) { return flatSizeOf(value); });
    return size;
}

namespace {

// Writes into a buffer that is known to be large enough.
class Writer {
public:
    explicit Writer(unsigned char* at) : at(at) {}

    template<class T> void put(T value) {
        memcpy(at, &value, sizeof value);
        at += sizeof value;
    }
    void put(const void* data, unsigned size) {
        if (size) memcpy(at, data, size);
        at += size;
    }
    void putField(unsigned tag, const string& text) { putField(tag, text.begin(), text.size()); }
    void putField(unsigned tag, const bytes& raw) { putField(tag, raw.begin(), raw.size()); }
    void putField(unsigned tag, unsigned long long value) {
        put(tag);
        put(value);
    }
    void putField(unsigned tag, const IP6Address& address) {
        put(tag);
        put(address);
    }
    template<class T> void putField(unsigned tag, const vector<T>& array) {
        put(tag);
        putLength(array.size());
        if constexpr (!isText<T>) {
            put(array.begin(), array.size() * sizeof(T));
        } else {
            for (auto& element : array) {
                putLength(element.size());
                put(element.begin(), element.size());
            }
        }
    }

    unsigned char* getEnd() const { return at; }
    bool isWhole() const { return whole; }

private:
    void putField(unsigned tag, const void* data, unsigned size) {
        if (size <= 0xff) {
            put(tag | shortBit);
            put(static_cast<unsigned char>(size));
        } else {
            put(tag);
            putLength(size);
        }
        put(data, size);
    }
    void putLength(unsigned length) {
        if (length > longest) whole = false;
        put(static_cast<unsigned short>(length));
    }

    unsigned char* at;
    bool whole = true;
};

} // namespace

static Writer write(const message_rep& rep, unsigned char* buffer) {
    Writer out(buffer);
    out.put(signature, sizeof signature);
    rep.forEachBool([&out](unsigned tag, bool value) { out.put(value ? tag | shortBit : tag); });
    const auto& numbers = rep.numbers;
    for (unsigned i = numbers.next(numbers.none); i < numbers.getCapacity(); i = numbers.next(i)) {
        auto [tag, value] = numbers.at(i);
        if (value <= 0xff) {
            out.put(tag | shortBit);
            out.put(static_cast<unsigned char>(value));
        } else {
            out.put(tag);
            out.put(value);
        }
    }
    for (node* list : {rep.scalars, rep.arrays})
        for (; list; list = list->next) withValue(list, [&](auto& value) { out.putField(list->tag, value); });
    return out;
}

bool message::flatten(bytes& out) const {
    out.resize(flatSize(), 0);
    Writer writer = write(*rep, out.begin());
    out.resize(writer.isWhole() ? writer.getEnd() - out.begin() : 0, 0);
    if (!writer.isWhole()) cout << "ERROR: a value is too long for a message" << endl;
    return writer.isWhole();
}

bool message::flatten(unsigned char* buffer, unsigned& length) const {
    bytes flat;
    if (!flatten(flat)) return false;
    bool fits = flat.size() <= length;
    if (fits)
        memcpy(buffer, flat.begin(), flat.size());
    else
        cout << "WARNING: too small buffer for flatten" << endl;
    length = flat.size();
    return fits;
}

namespace {

// Takes values off the front of bytes that a peer has sent. A value that would reach past the end of the
// bytes is refused.
class Reader {
public:
    Reader(const unsigned char* at, unsigned length) : at(at), end(at + length) {}

    unsigned left() const { return end - at; }

    template<class T> bool take(T& value, bool = false) { return takeBytes(&value, sizeof value); }
    bool take(bool& value) {
        unsigned char byte;
        if (!take(byte)) return false;
        value = byte;
        return true;
    }
    bool take(string& value, bool isShort = false) { return takeText<char>(value, isShort); }
    bool take(bytes& value, bool isShort = false) { return takeText<unsigned char>(value, isShort); }
    template<class T> bool take(vector<T>& array, bool = false) {
        unsigned count;
        if (!takeLength(count, false)) return false;
        array.clear();
        if constexpr (isText<T> || std::is_same_v<T, bool>) {
            array.reserve(std::min(count, left())); // the peer's count may be false
            return takeElements(array, count);
        } else {
            if (left() / sizeof(T) < count) return false;
            array = vector<T>(count);
            return takeBytes(array.begin(), count * sizeof(T));
        }
    }
    template<class T> bool takeElements(vector<T>& array, unsigned count) {
        for (; count; count--) {
            T element{};
            if (!take(element)) return false;
            array.push_back(std::move(element));
        }
        return true;
    }
    bool takeLength(unsigned& length, bool isShort) {
        unsigned char low, high = 0;
        if (!take(low) || (!isShort && !take(high))) return false;
        length = low + 256 * high;
        return true;
    }

private:
    bool takeBytes(void* to, unsigned size) {
        if (left() < size) return false;
        if (size) memcpy(to, at, size);
        at += size;
        return true;
    }
    template<class Byte, class T> bool takeText(T& text, bool isShort) {
        unsigned length;
        if (!takeLength(length, isShort) || left() < length) return false;
        auto* start = reinterpret_cast<const Byte*>(std::exchange(at, at + length));
        text = T(start, start + length);
        return true;
    }

    const unsigned char* at;
    const unsigned char* end;
};

// Finds or adds the listed fields (messagerepresentation.h) of a message that is being decoded. A field that
// comes twice keeps its later value. The few fields of a usual message are searched one by one; beyond that
// an index is built, so that a hostile message with thousands of fields can't keep the client busy.
class ListedFields {
public:
    explicit ListedFields(message_rep& rep) : rep(rep) {}

    template<class T> T& findOrAdd(unsigned tag) {
        if (++count > few) return findOrAddIndexed<T>(tag);
        node* known = findIn(rep.listOf(tag), tag);
        return known ? valueOf<T>(known) : rep.addListed<T>(tag);
    }

private:
    template<class T> T& findOrAddIndexed(unsigned tag);

    static constexpr unsigned few = 64;
    message_rep& rep;
    unsigned count = 0;
    std::optional<hash_table<node*>> index;
};

template<class T> T& ListedFields::findOrAddIndexed(unsigned tag) {
    if (!index) {
        index.emplace();
        for (node* list : {rep.scalars, rep.arrays})
            for (; list; list = list->next) *index->findOrInsert(list->tag) = list;
    }
    node*& known = *index->findOrInsert(tag);
    if (known) return valueOf<T>(known);
    T& value = rep.addListed<T>(tag);
    known = rep.listOf(tag);
    return value;
}

} // namespace

static bool isListed(unsigned tag) {
    unsigned type = tag & typeMask;
    return type >= u64Type && (type & ~arrayType) <= rawType;
}

static bool decodeFields(message_rep& rep, Reader in) {
    ListedFields listed(rep);
    while (in.left()) {
        unsigned tag;
        if (!in.take(tag)) return false;
        const bool isShort = tag & shortBit;
        tag &= ~shortBit;
        if ((tag & typeMask) == u32Type) {
            unsigned value = 0;
            unsigned char byte = 0;
            if (!(isShort ? in.take(byte) : in.take(value))) return false;
            *rep.numbers.findOrInsert(tag) = isShort ? byte : value;
        } else if ((tag & typeMask) == boolType) {
            *rep.findOrAddBool(tag) = isShort;
        } else if (!isListed(tag) ||
                   !withType(tag, [&]<class T>() { return in.take(listed.findOrAdd<T>(tag), isShort); })) {
            return false;
        }
    }
    return true;
}

// The older form: after the number of fields, each field has a kind (1 byte), an identifier (4 bytes) and a
// number of elements (4 bytes, of which only the lower two are used). One element means a single value, any
// other number an array.
static bool decodeCountedField(message_rep& rep, ListedFields& listed, Reader& in) {
    static constexpr unsigned types[] = {boolType, u32Type, stringType, rawType, messageType};
    static constexpr unsigned spaces[16] = {0, 0xfe0000, 0xfd0000, 0xff0000};
    unsigned char kind;
    unsigned identifier, count;
    if (!in.take(kind) || !in.take(identifier) || !in.take(count) || !kind || kind > std::size(types))
        return false;
    count &= 0xffff;
    const unsigned tag = types[kind - 1] | spaces[identifier >> 24 & 0xf] | (identifier & 0xffff);
    if (count != 1) {
        const unsigned arrayTag = tag | arrayType;
        rep.isPinned = true;
        if (kind == 1) return in.takeElements(listed.findOrAdd<vector<bool>>(arrayTag), count);
        if (kind == 2) return in.takeElements(listed.findOrAdd<vector<unsigned>>(arrayTag), count);
        if (kind == 3) return in.takeElements(listed.findOrAdd<vector<string>>(arrayTag), count);
        return in.takeElements(listed.findOrAdd<vector<bytes>>(arrayTag), count);
    }
    if (kind == 1) return in.take(*rep.findOrAddBool(tag));
    if (kind == 2) return in.take(*rep.numbers.findOrInsert(tag));
    if (kind > 3) return in.take(listed.findOrAdd<bytes>(tag));
    string& text = listed.findOrAdd<string>(tag);
    if (!in.take(text)) return false;
    // In this form a text's length includes its terminating byte.
    if (!text.empty()) text.resize(text.size() - 1);
    return true;
}

bool message::unflatten(const unsigned char* flat, unsigned length) {
    detach();
    Reader in(flat, length);
    unsigned start;
    if (!length) return true;
    if (!in.takeLength(start, false)) return false;
    if (start == signature[0] + 256u * signature[1]) {
        if (in.left()) rep->isPinned = true;
        return decodeFields(*rep, in);
    }
    if (start > 0xff) return false;
    ListedFields listed(*rep);
    while (start--)
        if (!decodeCountedField(*rep, listed, in)) return false;
    return true;
}

} // namespace nv
