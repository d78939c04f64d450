#pragma once

#include "wtk/persist/settingsrecord.h"

// The settings: every record of the running client, each under a number. Record 0 is the root, and a record
// stores the numbers of its sub-records. The store owns the records: to keep a record beyond removeSettings
// or loadSettings, hold a reference to it.

constexpr unsigned noSettings = 0xFFFFFFFF; // asks getSettings for a fresh record
constexpr unsigned restoredLevel = 0x4000;  // the level of the last session's records, until saved again

// The record with that number. If there is none, returns null or, when `newId` is given, makes a record and
// stores its number, which the store chooses, in `newId`. Each call sets the record's level: when the router
// has too little room, records of higher levels are dropped first. By convention a sub-record gets the level
// of its parent plus one.
IMessage* getSettings(unsigned id, unsigned* newId, unsigned level);
void removeSettings(unsigned id); // the root can't be removed

// The records that `record` lists under `key`, each once, since a damaged layout may repeat them endlessly.
vector<unsigned> readSettingsList(IMessage* record, const char* key);

struct NumberedSettings {
    unsigned id;
    IMessage* record;
};
vector<NumberedSettings> listSettings(); // all records; doesn't change their levels

// The settings file lies in a folder called `name` among the user's settings. Loading replaces all records,
// and a save that fails leaves the old file.
void loadSettings(const string& name);
void saveSettings();

// The same records in the form that the router stores: a blob for each, 60000 bytes at most in all. Saving
// appends to `blobs`.
void loadSettings(const vector<vector<unsigned char>>& blobs);
void saveSettings(vector<vector<unsigned char>>& blobs);
