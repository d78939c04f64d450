#include "wtk/persist/settingsrecord.h"

#include <cstdint>

#include "base/log.h"
#include "base/map.h"

constexpr unsigned longestKey = 0xFF, longestEntry = 0xFFFF;

static string packNumber(unsigned number, unsigned bytes) {
    string packed;
    for (; bytes > 0; --bytes, number >>= 8) packed += static_cast<char>(number);
    return packed;
}

static unsigned byteAt(const char* data) { return static_cast<unsigned char>(*data); }

static void refuse(const string& key, const string& value) {
    cout << "does not fit: " << key << ", " << value << endl;
}

static bool write(std::FILE* file, const string& bytes) {
    return bytes.empty() || std::fwrite(bytes.begin(), bytes.size(), 1, file) == 1;
}

static bool read(std::FILE* file, string& bytes, unsigned size) {
    bytes.assign(size, 0);
    return size == 0 || std::fread(bytes.begin(), size, 1, file) == 1;
}

namespace {

class SettingsRecord : public IMessage {
public:
    void add(const string& key, const string& value) override { pairs.insertUnique(key, value); }
    string* get(const string& key) override {
        const auto found = pairs.find(key);
        return found == pairs.end() ? nullptr : &found->value;
    }
    void remove(const string& key) override { pairs.erase(key); }
    void set(const string& key, const string& value) override { pairs[key] = value; }

    int writeBlob(char* buffer, unsigned size) override;
    bool readBlob(const char* data, unsigned size) override;
    unsigned writeFile(std::FILE* file) override;
    unsigned readFile(std::FILE* file) override;
    void dump(ostream& stream) override;

private:
    map<string, string> pairs;
};

int SettingsRecord::writeBlob(char* buffer, unsigned size) {
    char* to = buffer;
    for (const auto& [key, value] : pairs) {
        if (key.size() > longestKey || value.size() > longestEntry) {
            refuse(key, value);
            continue;
        }
        if (key.size() + value.size() + 3 >= size - (to - buffer)) {
            refuse(key, value);
            return -1;
        }
        *to++ = static_cast<char>(key.size());
        to += key.copy(to, key.size());
        *to++ = static_cast<char>(value.size() >> 8);
        *to++ = static_cast<char>(value.size());
        to += value.copy(to, value.size());
    }
    return static_cast<int>(to - buffer);
}

bool SettingsRecord::readBlob(const char* data, unsigned size) {
    const char* end = data + size;
    do {
        if (end - data < 1) return false;
        const unsigned keySize = byteAt(data++);
        if (end - data < keySize + 2) return false;
        const string key(data, keySize);
        data += keySize;
        const unsigned valueSize = byteAt(data) << 8 | byteAt(data + 1);
        data += 2;
        if (end - data < valueSize) return false;
        set(key, string(data, valueSize));
        data += valueSize;
    } while (data != end);
    return true;
}

unsigned SettingsRecord::writeFile(std::FILE* file) {
    unsigned written = 0;
    for (const auto& [key, value] : pairs) {
        const unsigned size = 1 + key.size() + value.size();
        if (key.size() > longestKey || size > longestEntry) {
            refuse(key, value);
            continue;
        }
        if (!write(file, packNumber(size, 2) + packNumber(key.size(), 1)) || !write(file, key) ||
            !write(file, value))
            return 0;
        written += size + 2;
    }
    return write(file, packNumber(0, 2)) ? written + 2 : 0;
}

unsigned SettingsRecord::readFile(std::FILE* file) {
    unsigned total = 0;
    const auto stop = [&](const char* reason) {
        cout << reason << endl;
        return total;
    };
    string header, key, value;
    while (!std::feof(file)) {
        if (!read(file, header, 2)) return std::feof(file) ? total : stop("len read failed");
        const unsigned size = byteAt(&header[0]) | byteAt(&header[1]) << 8;
        if (size == 0) return total + 2;
        if (!read(file, header, 1)) return stop("keyLen read failed");
        const unsigned keySize = byteAt(&header[0]);
        if (keySize > size - 1) {
            cout << "bad record - skipping" << endl;
            std::fseek(file, size - 1, SEEK_CUR);
            continue;
        }
        if (!read(file, key, keySize)) return stop("key read failed");
        if (!read(file, value, size - 1 - keySize)) return stop("value read failed");
        add(key, value);
        total += size + 2;
    }
    return total;
}

void SettingsRecord::dump(ostream& stream) {
    for (const auto& [key, value] : pairs) {
        stream << key << "=";
        if (value.size() > 31)
            stream << "#" << value.size();
        else
            for (const char& c : value) stream << " " << byteAt(&c);
        stream << endl;
    }
}

} // namespace

IMessage* createMessage() { return new SettingsRecord; }

string packData(const string& text) { return text; }
string packData(unsigned number) { return packNumber(number, 4); }

bool unpackData(string* found, string& text) {
    if (found) text = *found;
    return found;
}

unsigned unpackNumber(const string& packed) {
    unsigned number = 0;
    if (packed.size() == 4)
        for (unsigned i = 0; i < 4; ++i) number |= byteAt(&packed[i]) << 8 * i;
    return number;
}

static string packArray(const vector<unsigned>& numbers, unsigned bytes) {
    string packed;
    packed.reserve(numbers.size() * bytes);
    for (const unsigned number : numbers) packed += packNumber(number, bytes);
    return packed;
}

string packArray8(const vector<unsigned>& numbers) { return packArray(numbers, 1); }
string packArray16(const vector<unsigned>& numbers) { return packArray(numbers, 2); }
string packArray32(const vector<unsigned>& numbers) { return packArray(numbers, 4); }

// An incomplete number at the end is left out.
static bool unpackArray(const string* found, vector<unsigned>& numbers, unsigned bytes) {
    if (!found) return false;
    numbers.clear();
    for (unsigned at = 0; at + bytes <= found->size(); at += bytes) {
        unsigned number = 0;
        for (unsigned i = 0; i < bytes; ++i) number |= byteAt(&(*found)[at + i]) << 8 * i;
        numbers.push_back(number);
    }
    return true;
}

bool unpackArray8(string* found, vector<unsigned>& numbers) { return unpackArray(found, numbers, 1); }
bool unpackArray16(string* found, vector<unsigned>& numbers) { return unpackArray(found, numbers, 2); }
bool unpackArray32(string* found, vector<unsigned>& numbers) { return unpackArray(found, numbers, 4); }
