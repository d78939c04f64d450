/*
 * Tells pane records from window records by their shape, and deletes those whose number stands in
 * no stored pane list.
 */
#include "ui/tablepane/panesettings.h"

#include "base/map.h"
#include "wtk/persist/settings.h"

// A pane's record has a table's columns but no window bounds.
static bool isOfPane(IMessage* record) { return record->get("cols") && !record->get("bounds"); }

void removeUnusedPaneSettings() {
    set<unsigned> unused;
    for (const auto& [id, record] : listSettings())
        if (isOfPane(record)) unused.insertUnique(id);
    // Removal waits until both passes are done, so no record goes while the settings are being
    // walked.
    for (const auto& [id, record] : listSettings()) {
        vector<unsigned> listed;
        unpackArray32(record->get(paneListKey), listed);
        for (unsigned pane : listed) unused.erase(pane);
    }
    for (unsigned id : unused) removeSettings(id);
}
