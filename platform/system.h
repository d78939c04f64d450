#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/types.h"

// Files, folders and the console. A call that fails answers 0 (FALSE), an INVALID_ value or an empty result,
// and leaves its reason for GetLastError. Paths are joined with "/".

// The console

constexpr int STD_OUTPUT_HANDLE = -11, STD_ERROR_HANDLE = -12;

HANDLE GetStdHandle(int which);
// Never waits: what a stopped terminal or a full pipe doesn't take is lost. False when nobody can read any
// more.
BOOL writeToConsole(HANDLE console, const void* data, DWORD size);
BOOL WriteFile(HANDLE file, const void* data, DWORD size, DWORD* written, void* none); // all of it, or fails

// Folders and files

std::string getApplicationDataFolder(); // where the user's settings belong; made when it is missing
BOOL CreateDirectoryA(const char* path, void* none);
DWORD GetFileAttributesA(const char* path); // INVALID_FILE_ATTRIBUTES: there is no such file or folder
// Creates an empty file with a new name in the folder, and writes its path to `path` (MAX_PATH bytes).
UINT GetTempFileNameA(const char* folder, const char* prefix, UINT none, char* path);
// At any moment the target is the old file or all of the new one.
BOOL MoveFileExA(const char* from, const char* to, DWORD flags);
BOOL DeleteFileA(const char* path);

constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF, FILE_ATTRIBUTE_DIRECTORY = 0x10,
                FILE_ATTRIBUTE_NORMAL = 0x80;
constexpr DWORD MOVEFILE_REPLACE_EXISTING = 1, MOVEFILE_COPY_ALLOWED = 2;
constexpr int MAX_PATH = 260; // the size of the buffer for GetTempFileNameA

// What a path leads to. getFileInfo opens nothing, so it never blocks, as opening a pipe would.
struct FileInfo {
    enum Kind { missing, regular, folder, other };
    Kind kind = missing;
    bool isLink = false; // then all else is that of its target
    std::uint64_t size = 0;
    std::int64_t changedAt = 0; // when its contents last changed, in nanoseconds

    bool operator==(const FileInfo&) const = default;
};
FileInfo getFileInfo(const char* path);
FileInfo getOpenFileInfo(HANDLE file);
std::optional<std::vector<std::string>> listFolder(const char* path); // names, sorted; without "." and ".."

// A new folder that only this user can open; empty on failure.
std::string createTemporaryFolder(const char* prefix);
BOOL removeFolder(const char* path);     // with all that is in it; links go, their targets stay
BOOL RemoveDirectoryA(const char* path); // only an empty folder

// The contents of files

constexpr HANDLE INVALID_HANDLE_VALUE = 0xFFFFFFFF;

HANDLE openFile(const char* path);   // for reading; only a regular file
HANDLE createFile(const char* path); // empty, for writing; it replaces a file, but follows no link
// Reads fewer than `size` bytes only at the file's end.
BOOL ReadFile(HANDLE file, void* data, DWORD size, DWORD* read, void* none);
BOOL CloseHandle(HANDLE file); // fails when what was written could not be stored after all

// Errors

DWORD toErrorNumber(int systemError); // what GetLastError gives for an errno value
std::string describeError(DWORD number);
