/*
 * Breaks messages into lines that fit a width, and records which lines of the log view each entry
 * takes. Counting and drawing share one wrapping routine, so they agree as long as the font and
 * the width are the same. A rebuild starts from nothing, while following removes what has left the
 * store and appends what is newer than the last serial seen.
 */
#include "menus/system/loglines.h"

#include "wtk/window/idc.h"

// Calls `take` for each wrapped line. A line can't hold more characters than it has pixels, so only that many
// are measured: otherwise the whole rest of a long message would be measured again for each line.
template<class Taker> static void forEachLine(IDC* dc, std::string_view rest, int width, Taker take) {
    // The body runs once even for an empty message. If nothing fits, the rest becomes one line, as
    // cutting off zero characters would loop for ever.
    do {
        const std::size_t fit = width > 0 ? dc->getFittingChars(rest.substr(0, width), width) : 0;
        if (fit == 0 || fit == rest.size()) return take(rest);
        // With "hello world" and 8 fitting characters the space at 5 is found: "hello" is taken,
        // the space is skipped, and "world" remains.
        const std::size_t space = rest.rfind(' ', fit);
        const bool atSpace = space != rest.npos && space > 0;
        take(rest.substr(0, atSpace ? space : fit));
        rest.remove_prefix(atSpace ? space + 1 : fit);
    } while (!rest.empty());
}

vector<std::string_view> wrapMessage(IDC* dc, std::string_view message, int width) {
    vector<std::string_view> lines;
    forEachLine(dc, message, width, [&](std::string_view line) { lines.push_back(line); });
    return lines;
}

void LogLines::rebuild(const LogStore& store, const string& logName, IDC* dc, int width) {
    filter = logName;
    wrapWidth = width;
    rows.clear();
    lineCount = 0;
    lastSeen = 0;
    addNew(store.getEntries(), dc);
}

void LogLines::follow(LogStore& store, IDC* dc) {
    const LogStore::Entries& entries = store.getEntries();
    for (const LogStore::Serial serial : store.takeDropped())
        if (const auto row = rows.find(serial); row != rows.end()) remove(row);
    while (!rows.empty() && (entries.empty() || rows.begin()->key < entries.begin()->key))
        remove(rows.begin());
    addNew(entries, dc);
}

void LogLines::remove(Rows::iterator row) {
    lineCount -= row->value.lineCount;
    rows.erase(row);
}

void LogLines::addNew(const LogStore::Entries& entries, IDC* dc) {
    for (auto next = entries.upperBound(lastSeen); next != entries.end(); ++next) {
        const auto& [serial, entry] = *next;
        // Moves on before the filter is applied, so entries of other logs aren't looked at again.
        lastSeen = serial;
        if (!filter.empty() && !(entry->logName == filter)) continue;
        int count = 0;
        forEachLine(dc, entry->message, wrapWidth, [&](std::string_view) { ++count; });
        rows.insertUnique(rows.end(), {serial, {entry, count}});
        lineCount += count;
    }
    place = rows.end();
    placeLine = lineCount;
}

LogLines::Row LogLines::rowAt(int line) {
    check(line >= 0 && line < lineCount);
    while (line < placeLine) placeLine -= (--place)->value.lineCount;
    while (line >= placeLine + place->value.lineCount) placeLine += (place++)->value.lineCount;
    return {place->value.entry, placeLine, place->value.lineCount};
}
