#include "values/convertors/mac.h"

#include <algorithm>

#include "values/kit/reader.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/writer.h"

namespace {

using Bytes = vector<unsigned char>;

void addBytes(ShortText& text, const unsigned char* bytes, unsigned count) {
    constexpr char digits[] = "0123456789ABCDEF";
    for (unsigned i = 0; i < count; ++i) {
        if (i) text << ':';
        text << digits[bytes[i] >> 4] << digits[bytes[i] & 15];
    }
}

bool hasBits(const Bytes& bytes) {
    const unsigned looked = std::min(bytes.size(), macSize);
    return std::any_of(bytes.begin(), bytes.begin() + looked, [](unsigned char byte) { return byte; });
}

// The mask of an address that is typed without one: all ones, or all zeros for the zero address.
Bytes impliedMask(const Bytes& address) { return Bytes(macSize, hasBits(address) ? 0xff : 0); }

// The base of both MAC convertors: values sort by their address, and group by its first three bytes.
template<class T> class AddressConvertor : public ValueConvertor<T> {
public:
    int getCategory(const void* value) override {
        const Bytes& address = addressOf(valueAt<T>(value));
        return address.size() == macSize ? address[0] << 16 | address[1] << 8 | address[2] : 0;
    }
    string getCategoryName(const void* value) override {
        const Bytes& address = addressOf(valueAt<T>(value));
        if (address.size() != macSize) return {};
        ShortText text;
        addBytes(text, address.begin(), 3);
        return text << "...";
    }

protected:
    bool before(const T& a, const T& b) override {
        const Bytes &first = addressOf(a), &second = addressOf(b);
        if (first.empty() || second.empty()) return first.size() < second.size();
        return std::memcmp(first.begin(), second.begin(), std::min({first.size(), second.size(), macSize})) <
               0;
    }

private:
    static const Bytes& addressOf(const Bytes& value) { return value; }
    static const Bytes& addressOf(const MacAndMask& value) { return value.address; }
};

class MacConvertor : public AddressConvertor<Bytes> {
public:
    explicit MacConvertor(bool zeroAllowed) : zeroAllowed(zeroAllowed) {}

    bool isSet(const void* value) override { return hasBits(valueAt<Bytes>(value)); }
    void clear(void* value) override { setValueAt(value, Bytes(macSize, 0)); }
    string describe() override { return "MAC address"; }

protected:
    string print(const Bytes& value) override { return mac2string(value); }
    bool read(const string& text, Bytes& value) override { return string2mac(text, &value, true); }
    bool accepts(const Bytes& value) override { return zeroAllowed || hasBits(value); }

private:
    const bool zeroAllowed;
};

class MacMaskConvertor : public AddressConvertor<MacAndMask> {
public:
    bool isSet(const void* value) override {
        const auto& [address, mask] = valueAt<MacAndMask>(value);
        return hasBits(address) || hasBits(mask);
    }
    void clear(void* value) override { setValueAt(value, MacAndMask{Bytes(macSize, 0), Bytes(macSize, 0)}); }
    string describe() override { return "MAC address/mask"; }

protected:
    string print(const MacAndMask& value) override {
        string text = mac2string(value.address);
        if (value.address.size() == macSize && !(value.mask == impliedMask(value.address)))
            text.append('/').append(mac2string(value.mask));
        return text;
    }
    bool read(const string& text, MacAndMask& value) override { return string2macMask(text, &value); }
};

} // namespace

IConvertor* macConvertor(bool zeroAllowed) { return new MacConvertor(zeroAllowed); }
IConvertor* macMaskConvertor() { return new MacMaskConvertor; }

string mac2string(const vector<unsigned char>& address) {
    if (address.size() != macSize) return "XX:XX:XX:XX:XX:XX";
    ShortText text;
    addBytes(text, address.begin(), macSize);
    return text;
}

bool string2macMask(std::string_view text, MacAndMask* value) {
    const auto slash = text.find('/');
    MacAndMask parsed;
    if (!string2mac(text.substr(0, slash), &parsed.address, true)) return false;
    if (slash == text.npos)
        parsed.mask = impliedMask(parsed.address);
    else if (slash + 1 == text.size() || !string2mac(text.substr(slash + 1), &parsed.mask, true))
        return false;
    *value = parsed;
    return true;
}
