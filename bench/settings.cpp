// Saving and loading settings of a thousand records, as after a long day with many open windows.

#include "wtk/persist/settings.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "base/log.h"

namespace {

void fillSettings() {
    setenv("XDG_CONFIG_HOME", (std::filesystem::temp_directory_path() / "bench-settings").c_str(), 1);
    cout.rdbuf(nullptr); // the log would be printed between the results
    loadSettings("bench");
    loadSettings(vector<vector<unsigned char>>());
    for (int i = 0; i < 1000; ++i) {
        unsigned id;
        IMessage* record = getSettings(noSettings, &id, 0);
        for (const char* key : {"winsize", "columns", "sort", "filter", "children"})
            record->set(key, string(20, 'x'));
    }
    saveSettings();
}

void saveSettingsFile(benchmark::State& state) {
    fillSettings();
    for (auto _ : state) saveSettings();
}

void loadSettingsFile(benchmark::State& state) {
    fillSettings();
    for (auto _ : state) loadSettings("bench");
}

BENCHMARK(saveSettingsFile)->Unit(benchmark::kMicrosecond);
BENCHMARK(loadSettingsFile)->Unit(benchmark::kMicrosecond);

} // namespace
