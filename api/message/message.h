#pragma once

#include "api/message/identifiers.h"
#include "base/ip6address.h"
#include "base/string.h"
#include "base/vector.h"

class ostream;

namespace nv {

using bytes = vector<unsigned char>;
struct message_rep;

// What the client and the router say to each other: a set of fields, each named by a tag (identifiers.h).
// Copies share one representation until one of the copies is changed. A pointer into a message is good until
// the next change of that message. A message that was read from bytes, or has an array, never shares its
// representation: so code that holds pointers into a received message may hand out copies of the message and
// still change it.
class message {
public:
    message();
    message(const message& other);
    explicit message(const bytes& flat);
    message(const unsigned char* flat, unsigned length);
    message& operator=(const message& other);
    ~message();

    // Reading: the value of a field, or `missing` (for arrays an empty array) when the field isn't there.
    bool getBool(unsigned tag, bool missing = false) const;
    unsigned getU32(unsigned tag, unsigned missing = 0) const;
    unsigned long long getU64(unsigned tag, unsigned long long missing = 0) const;
    IP6Address getAddr6(unsigned tag, const IP6Address& missing = IP6Address()) const;
    string getString(unsigned tag, const string& missing = string()) const;
    bytes getRaw(unsigned tag, const bytes& missing = bytes()) const;
    bytes getMessageBytes(unsigned tag, const bytes& missing = bytes()) const;
    vector<bool> getBoolArray(unsigned tag) const { return *findBoolArray(tag); }
    vector<unsigned> getU32Array(unsigned tag) const { return *findU32Array(tag); }
    vector<unsigned> getBe32Array(unsigned tag) const { return *findU32Array(tag); }
    vector<unsigned long long> getU64Array(unsigned tag) const { return *findU64Array(tag); }
    vector<IP6Address> getAddr6Array(unsigned tag) const { return *findAddr6Array(tag); }
    vector<string> getStringArray(unsigned tag) const { return *findStringArray(tag); }
    vector<bytes> getRawArray(unsigned tag) const { return *findRawArray(tag); }
    vector<bytes> getMessageArray(unsigned tag) const { return *findMessageArray(tag); }

    bool hasBool(unsigned tag) const;
    bool hasU32(unsigned tag) const { return findU32(tag); }
    bool hasField(unsigned tag) const; // a single value that is no bool or u32; the tag must have its type
    bool hasArray(unsigned tag) const;
    unsigned boolArraySize(unsigned tag) const { return findBoolArray(tag)->size(); }
    unsigned u32ArraySize(unsigned tag) const { return findU32Array(tag)->size(); }
    unsigned u64ArraySize(unsigned tag) const { return findU64Array(tag)->size(); }
    unsigned addr6ArraySize(unsigned tag) const { return findAddr6Array(tag)->size(); }
    unsigned stringArraySize(unsigned tag) const { return findStringArray(tag)->size(); }
    unsigned rawArraySize(unsigned tag) const { return findRawArray(tag)->size(); }
    unsigned messageArraySize(unsigned tag) const { return findMessageArray(tag)->size(); }

    // A pointer to the value in the message. For a missing field it points to an empty value, except that
    // findU32 returns null.
    const bool* findBool(unsigned tag) const;
    const unsigned* findU32(unsigned tag) const;
    const unsigned long long* findU64(unsigned tag) const;
    const IP6Address* findAddr6(unsigned tag) const;
    const string* findString(unsigned tag) const;
    const bytes* findRaw(unsigned tag) const;
    const bytes* findMessageBytes(unsigned tag) const;
    const vector<bool>* findBoolArray(unsigned tag) const;
    const vector<unsigned>* findU32Array(unsigned tag) const;
    const vector<unsigned long long>* findU64Array(unsigned tag) const;
    const vector<IP6Address>* findAddr6Array(unsigned tag) const;
    const vector<string>* findStringArray(unsigned tag) const;
    const vector<bytes>* findRawArray(unsigned tag) const;
    const vector<bytes>* findMessageArray(unsigned tag) const;

    // Writing adds the field or replaces its value.
    void setBool(unsigned tag, bool value);
    unsigned* setU32(unsigned tag, unsigned value);
    void setU64(unsigned tag, unsigned long long value);
    void setAddr6(unsigned tag, const IP6Address& value);
    void setString(unsigned tag, const string& value);
    void setRaw(unsigned tag, const bytes& value);
    void setMessageBytes(unsigned tag, const bytes& value);
    void setBoolArray(unsigned tag, const vector<bool>& value);
    void setU32Array(unsigned tag, const vector<unsigned>& value);
    void setU64Array(unsigned tag, const vector<unsigned long long>& value);
    void setAddr6Array(unsigned tag, const vector<IP6Address>& value);
    void setStringArray(unsigned tag, const vector<string>& value);
    void setRawArray(unsigned tag, const vector<bytes>& value);
    void setMessageArray(unsigned tag, const vector<bytes>& value);

    // A pointer through which the value can be changed; a missing field is added with an empty value. From
    // then on copies of the message share nothing with it, so what is done through the pointer stays in this
    // message.
    bool* boolRef(unsigned tag);
    unsigned* u32Ref(unsigned tag);
    unsigned long long* u64Ref(unsigned tag);
    IP6Address* addr6Ref(unsigned tag);
    string* stringRef(unsigned tag);
    bytes* rawRef(unsigned tag);
    bytes* messageBytesRef(unsigned tag);
    vector<bool>* boolArrayRef(unsigned tag);
    vector<unsigned>* u32ArrayRef(unsigned tag);
    vector<unsigned long long>* u64ArrayRef(unsigned tag);
    vector<IP6Address>* addr6ArrayRef(unsigned tag);
    vector<string>* stringArrayRef(unsigned tag);
    vector<bytes>* rawArrayRef(unsigned tag);
    vector<bytes>* messageArrayRef(unsigned tag);

    void eraseBool(unsigned tag);
    void eraseU32(unsigned tag);
    void eraseField(unsigned tag);
    void eraseArray(unsigned tag);
    void erase(unsigned value, unsigned mask); // all fields whose tag equals `value` in the mask's bits

    void merge(const message& other); // adds the other's fields, which replace those with the same tag
    bool includes(const message& other) const; // has all fields of the other, with equal values

    // The bytes that travel: "M2", then the booleans, the 32-bit numbers, the other single values and the
    // arrays (encoding.cpp).
    unsigned flatSize() const; // at least as many bytes as flatten writes; 2 means that there is no field
    // False, with a line in the log and nothing written, when the buffer is too small or when a value is too
    // long for its 16-bit length. `length` takes the buffer's size in, and gives the message's size back.
    bool flatten(unsigned char* buffer, unsigned& length) const;
    bool flatten(bytes& out) const;
    // Adds the fields of a flat message, in the present form or the older counted one. Stops at the first
    // thing that is wrong and answers false; the fields before it are kept.
    bool unflatten(const unsigned char* flat, unsigned length);
    message& parse(const bytes& flat); // replaces all fields with the fields of a flat message

    // The whole message as text, for the log (dump.cpp).
    void dump(ostream& out, const string& prefix, int indent) const;

private:
    void detach(); // before every change: from here on the representation is this message's alone
    template<class T> const T* find(unsigned tag) const;
    template<class T> T* findOrAdd(unsigned tag);
    template<class T> T* pin(T* value);

    message_rep* rep;
};

} // namespace nv

// Whether the reply is an error. If so, its number and text are stored in `code` and `text`, unless null.
bool isError(const nv::message& reply, unsigned* code = nullptr, string* text = nullptr);
nv::message makeError(unsigned code, const string& text = {}); // such a reply, as if the router had sent it
