#pragma once

#include "menus/system/logstore.h"

class IDC;

// Wraps a message into lines of at most `width` pixels in the selected font. It breaks at spaces, or within a
// word that is too long. There is always at least one line.
vector<std::string_view> wrapMessage(IDC* dc, std::string_view message, int width);

// The entries that a log view shows, and which lines of the view each entry takes. It holds references to the
// entries, so changes in the store don't affect it until follow() or rebuild() is called.
class LogLines {
public:
    struct Row {
        LogEntry* entry; // valid until the next follow() or rebuild()
        int firstLine, lineCount;
    };

    // An empty `logName` shows the entries of all logs.
    void rebuild(const LogStore& store, const string& logName, IDC* dc, int width);
    void follow(LogStore& store, IDC* dc); // catches up with the store, looking only at what has changed

    int size() const { return lineCount; }
    int getWidth() const { return wrapWidth; }
    // The line must exist. Quick near the end, and near the line that was last asked for.
    Row rowAt(int line);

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

    Rows::iterator place = rows.end(); // where rowAt last stopped; every change resets it to the end
    int placeLine = 0;
};
