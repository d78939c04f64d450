#pragma once

// A table window with tabs keeps each pane in a settings record of its own, and lists their numbers in its
// record under this key.
constexpr const char* paneListKey = "panes";

// A window that is left open gets new records every time. Called before the settings are saved, this removes
// those of panes that no window lists any more.
void removeUnusedPaneSettings();
