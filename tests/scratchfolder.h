#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

// A folder of a test's own, which goes with it. Names may have folders in front, which are made.
class ScratchFolder {
public:
    ScratchFolder() : path(std::filesystem::temp_directory_path() / "kestrun-XXXXXX") {
        if (!mkdtemp(path.data())) std::abort();
    }
    ~ScratchFolder() { std::filesystem::remove_all(path); }
    ScratchFolder(const ScratchFolder&) = delete;

    std::string operator/(const std::string& name) const { return path + "/" + name; }
    std::string write(const std::string& name, const std::string& contents) const { // answers the path
        std::filesystem::create_directories(std::filesystem::path(*this / name).parent_path());
        std::ofstream(*this / name, std::ios::binary) << contents;
        return *this / name;
    }

    std::string path;
};

inline std::string readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Bytes in which no piece equals another.
inline std::string noise(unsigned size) {
    std::string bytes(size, 0);
    unsigned state = size;
    for (char& byte : bytes) byte = char((state = state * 1664525 + 1013904223) >> 24);
    return bytes;
}

// An environment variable with another value, for a while.
class ScopedVariable {
public:
    ScopedVariable(const char* name, const std::string& value)
        : name(name), wasSet(std::getenv(name)), before(wasSet ? std::getenv(name) : "") {
        setenv(name, value.c_str(), true);
    }
    ~ScopedVariable() { wasSet ? setenv(name, before.c_str(), true) : unsetenv(name); }

private:
    const char* const name;
    const bool wasSet;
    const std::string before;
};
