#include "wtk/persist/settings.h"

#include <cstdio>

#include "base/log.h"
#include "base/map.h"
#include "base/reference.h"
#include "platform/system.h"

constexpr unsigned mostBlobBytes = 60000, levelSize = 2;

static string makeFolder(string path) {
    if (GetFileAttributesA(path.c_str()) == INVALID_FILE_ATTRIBUTES) CreateDirectoryA(path.c_str(), nullptr);
    return path;
}

namespace {

class SettingsStore {
public:
    SettingsStore() { addRoot(); }

    IMessage* get(unsigned id, unsigned* newId, unsigned level);
    void remove(unsigned id) {
        if (id != 0) stored.erase(id); // a damaged layout may list the root among its windows
    }

    vector<NumberedSettings> list() {
        vector<NumberedSettings> all;
        for (auto& [id, entry] : stored) all.push_back({id, entry.record});
        return all;
    }

    void load(const string& name);
    void save();
    void load(const vector<vector<unsigned char>>& blobs);
    void save(vector<vector<unsigned char>>& blobs);

private:
    struct Stored {
        unsigned level;
        Reference<IMessage> record;
    };

    void addRoot() { stored.insertUnique(0, {0, createMessage()}); }
    void enter(IMessage* record, unsigned level);
    unsigned takeNewId();
    bool write(const char* path);

    map<unsigned, Stored> stored;
    unsigned nextId = 1;
    string folder, path; // of the settings file; empty until one is loaded
};

IMessage* SettingsStore::get(unsigned id, unsigned* newId, unsigned level) {
    auto found = stored.find(id);
    if (found == stored.end()) {
        if (!newId) return nullptr;
        *newId = takeNewId();
        found = stored.insertUnique(*newId, {level, createMessage()}).first;
    }
    found->value.level = level;
    return found->value.record;
}

unsigned SettingsStore::takeNewId() {
    const auto advance = [&] {
        if (++nextId == noSettings) nextId = 1;
    };
    while (stored.find(nextId) != stored.end()) advance();
    const unsigned id = nextId;
    advance();
    return id;
}

// Stores a record that was just read, under the number in its own "id" entry.
void SettingsStore::enter(IMessage* record, unsigned level) {
    const Reference<IMessage> held = record;
    const string* id = record->get("id");
    const unsigned number = id ? unpackNumber(*id) : noSettings;
    if (number == noSettings)
        cout << "WARNING: bad message id" << endl;
    else if (!stored.insertUnique(number, {level, record}).second)
        cout << "WARNING: second message with id " << number << endl;
}

void SettingsStore::load(const string& name) {
    stored.clear();
    folder = makeFolder(makeFolder(string(getApplicationDataFolder()) + "/Tornhald") + "/" + name);
    path = folder + "/" + name + ".viw";
    if (std::FILE* file = std::fopen(path.c_str(), "rb")) {
        for (Reference<IMessage> record = createMessage(); record->readFile(file); record = createMessage())
            enter(record, 0);
        std::fclose(file);
    }
    addRoot();
}

void SettingsStore::save() {
    char temporary[MAX_PATH];
    if (path.empty() || !GetTempFileNameA(folder.c_str(), "viw", 0, temporary)) {
        cout << "settings not saved: no file to write to" << endl;
        return;
    }
    cout << "saving settings to " << temporary << "..." << endl;
    if (!write(temporary)) {
        cout << "settings not saved: writing failed" << endl;
    } else if (!MoveFileExA(temporary, path.c_str(), MOVEFILE_REPLACE_EXISTING | MOVEFILE_COPY_ALLOWED)) {
        cout << "MoveFileEx failed error=" << GetLastError() << endl;
    } else {
        cout << "settings saved" << endl;
        return;
    }
    DeleteFileA(temporary);
}

bool SettingsStore::write(const char* temporary) {
    std::FILE* file = std::fopen(temporary, "wb");
    if (!file) return false;
    bool whole = true;
    for (auto& [id, entry] : stored) {
        entry.record->set("id", packData(id));
        whole = whole && entry.record->writeFile(file);
    }
    return std::fclose(file) == 0 && whole;
}

void SettingsStore::load(const vector<vector<unsigned char>>& blobs) {
    stored.clear();
    for (const auto& blob : blobs) {
        if (blob.size() < levelSize) {
            cout << "WARNING: empty message" << endl;
            continue;
        }
        const Reference<IMessage> record = createMessage();
        const auto* pairs = reinterpret_cast<const char*>(blob.begin()) + levelSize;
        if (!record->readBlob(pairs, blob.size() - levelSize)) cout << "WARNING: cut message" << endl;
        enter(record, blob[0] | blob[1] << 8);
    }
    addRoot();
}

void SettingsStore::save(vector<vector<unsigned char>>& blobs) {
    tree<unsigned, KeyAndValue<unsigned, IMessage*>> byLevel;
    for (auto& [id, entry] : stored) {
        entry.record->set("id", packData(id));
        byLevel.insertEqual({entry.level, entry.record});
    }
    unsigned total = 0;
    vector<unsigned char> blob(mostBlobBytes);
    for (const auto& [level, record] : byLevel) {
        blob[0] = static_cast<unsigned char>(level);
        blob[1] = static_cast<unsigned char>(level >> 8);
        const int pairs =
            record->writeBlob(reinterpret_cast<char*>(&blob[levelSize]), mostBlobBytes - levelSize);
        if (pairs < 0) continue;
        const unsigned size = levelSize + pairs;
        if (total + size > mostBlobBytes) {
            cout << "WARNING: persist. file too big, dropping..." << endl;
            return;
        }
        total += size + 2;
        blobs.push_back(blob.subvector(0, size));
    }
}

// Never destroyed: windows may use the settings until the very end of the process.
SettingsStore& store() {
    static SettingsStore& store = *new SettingsStore;
    return store;
}

} // namespace

IMessage* getSettings(unsigned id, unsigned* newId, unsigned level) { return store().get(id, newId, level); }
void removeSettings(unsigned id) { store().remove(id); }
vector<unsigned> readSettingsList(IMessage* record, const char* key) {
    vector<unsigned> all, once;
    unpackArray32(record->get(key), all);
    set<unsigned> seen;
    for (const unsigned id : all)
        if (seen.insertUnique(id).second) once.push_back(id);
    return once;
}
vector<NumberedSettings> listSettings() { return store().list(); }
void loadSettings(const string& name) { store().load(name); }
void saveSettings() { store().save(); }
void loadSettings(const vector<vector<unsigned char>>& blobs) { store().load(blobs); }
void saveSettings(vector<vector<unsigned char>>& blobs) { store().save(blobs); }
