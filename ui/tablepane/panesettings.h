#pragma once

// A table window with tabs keeps each pane's state in a separate settings record, and lists the numbers of
// those records in its own record under this key.
constexpr const char* paneListKey = "panes";

// Removes the records of panes that no window lists any more; call it before the settings are saved. Without
// it they would pile up, since a window that is left open gets new records in every run.
void removeUnusedPaneSettings();
