#pragma once

#include <cstdio>

#include "base/ibase.h"
#include "base/string.h"
#include "base/vector.h"

class ostream;

// One record of the settings: a sorted dictionary of bytes, in which a window keeps its state between runs.
// Add-ons call it, so its operations keep their order.
//
// In the settings file a record is a series of entries {u16 length of the rest, u8 key length, key, value},
// little-endian and ended by a length of 0. In a blob on the router the entries are {u8 key length, key, u16
// value length, value}, big-endian and without an end mark. A key or value too long for these lengths is left
// out, with a line in the log.
class IMessage : public virtual IBase {
public:
    virtual void add(const string& key, const string& value) = 0; // doesn't replace an existing value
    virtual string* get(const string& key) = 0;                   // null when there is none
    virtual void remove(const string& key) = 0;
    virtual void set(const string& key, const string& value) = 0;

    // The number of bytes written, or -1 when they do not fit; one byte of the buffer stays free.
    virtual int writeBlob(char* buffer, unsigned size) = 0;
    // False when the data is cut short; the complete pairs before the cut stay in the record.
    virtual bool readBlob(const char* data, unsigned size) = 0;

    // Both answer a number of bytes: 0 when writing failed, or when there was nothing more to read.
    virtual unsigned writeFile(std::FILE* file) = 0;
    virtual unsigned readFile(std::FILE* file) = 0;

    virtual void dump(ostream& stream) = 0;
};

IMessage* createMessage();

// Converting values to and from the bytes that a record stores. `found` is what `get` returned: for null the
// function returns false and changes nothing.

string packData(const string& text);
string packData(unsigned number);
bool unpackData(string* found, string& text);
unsigned unpackNumber(const string& packed); // 0 for anything but 4 bytes

string packArray8(const vector<unsigned>& numbers);  // their low 8 bits
string packArray16(const vector<unsigned>& numbers); // their low 16 bits
string packArray32(const vector<unsigned>& numbers);
bool unpackArray8(string* found, vector<unsigned>& numbers);
bool unpackArray16(string* found, vector<unsigned>& numbers);
bool unpackArray32(string* found, vector<unsigned>& numbers);
