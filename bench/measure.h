/*
 * Small helpers for timing, for reading a process's memory and for wording results.
 */
#pragma once

#include <sys/types.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <string>

// What the programs that measure the whole client have in common.

inline double now() { // milliseconds
    // Counts from an arbitrary start, so only differences mean anything.
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

// Answers 0 if the process is gone or the line is absent.
inline long residentKilobytes(pid_t process) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmRSS:")) return std::atol(line.c_str() + 6);
    return 0;
}

inline const char* verdict(bool holds) { return holds ? "holds" : "MISSED"; }
