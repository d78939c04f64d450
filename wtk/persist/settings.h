#pragma once

#include "wtk/persist/settingsrecord.h"

// The settings: every record of the running client under its number. Record 0 is the root; each record keeps
// the numbers of those below it. The store owns the records: whoever keeps one beyond a removal or a load
// holds it.

constexpr unsigned noSettings = 0xFFFFFFFF; // asks getSettings for a fresh record
constexpr unsigned restoredLevel = 0x4000;  // of what the last session has left, until it is saved again

// The record with that number, or null. With a place for a new number a missing record is made, under a
// number of the store's choice. The level says how soon the record may be dropped when the router has too
// little room: a record takes its level from each call, and the records below it get one more.
IMessage* getSettings(unsigned id, unsigned* newId, unsigned level);
void removeSettings(unsigned id); // the root stays

struct NumberedSettings {
    unsigned id;
    IMessage* record;
};
vector<NumberedSettings> listSettings(); // all of them, whose levels stay as they are

// The settings file lies in a folder of that name among the user's settings. Loading replaces all records,
// and a save that fails leaves the old file.
void loadSettings(const string& name);
void saveSettings();

// The same records as the router keeps them, 60000 bytes in all. Saving adds to the list.
void loadSettings(const vector<vector<unsigned char>>& blobs);
void saveSettings(vector<vector<unsigned char>>& blobs);
