#pragma once

#include <string>

#include "platform/types.h"

// Files, folders and the console. A call that fails answers 0 (FALSE) and leaves its reason for
// GetLastError. Paths are joined with "/".

// The console

constexpr int STD_OUTPUT_HANDLE = -11, STD_ERROR_HANDLE = -12;

HANDLE GetStdHandle(int which);
BOOL WriteFile(HANDLE file, const void* data, DWORD size, DWORD* written, void* none); // all of it, or fails

// Folders and files

std::string getApplicationDataFolder(); // where the user's settings belong; made when it is missing
BOOL CreateDirectoryA(const char* path, void* none);
DWORD GetFileAttributesA(const char* path); // INVALID_FILE_ATTRIBUTES: there is no such file or folder
// Creates the empty file, and answers its path.
UINT GetTempFileNameA(const char* folder, const char* prefix, UINT none, char* path);
// At any moment the target is the old file or all of the new one.
BOOL MoveFileExA(const char* from, const char* to, DWORD flags);
BOOL DeleteFileA(const char* path);

constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF, FILE_ATTRIBUTE_DIRECTORY = 0x10,
                FILE_ATTRIBUTE_NORMAL = 0x80;
constexpr DWORD MOVEFILE_REPLACE_EXISTING = 1, MOVEFILE_COPY_ALLOWED = 2;
constexpr int MAX_PATH = 260; // the buffer for a temporary name

// The number that GetLastError gives for an error number of the system below.
DWORD toErrorNumber(int systemError);
