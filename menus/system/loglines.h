#pragma once

#include "menus/system/logstore.h"

class IDC;

// A message as lines of at most that many pixels in the selected font: broken at spaces, or within a word
// that is too long. There is always one.
vector<std::string_view> wrapMessage(IDC* dc, std::string_view message, int width);

// The entries that a log view shows, and which of its lines each of them takes. It keeps the entries alive,
// so it stays as it is, whatever the store does, until it is told to follow.
class LogLines {
public:
    struct Row {
        LogEntry* entry; // until the next change
        int firstLine, lineCount;
    };

    // An empty filter shows the entries of all logs.
    void rebuild(const LogStore& store, const string& logName, IDC* dc, int width);
    void follow(LogStore& store, IDC* dc); // at the cost of what has changed

    int size() const { return lineCount; }
    int getWidth() const { return wrapWidth; }
    Row rowAt(int line); // of an existing line; quick near the end, and near the line last asked for

private:
    struct Shown {
        Reference<LogEntry> entry;
        int lineCount;
    };
    using Rows = map<LogStore::Serial, Shown>;

    void addNew(const LogStore::Entries& entries, IDC* dc);
    void remove(Rows::iterator row);

    string filter;
    int wrapWidth = 0;
    Rows rows;
    int lineCount = 0;
    LogStore::Serial lastSeen = 0;

    Rows::iterator place = rows.end(); // where the last search ended; every change puts it at the end
    int placeLine = 0;
};
