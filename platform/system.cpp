/*
 * Carries out Windows-style file, folder and console calls with POSIX ones, for callers that
 * expect BOOL results, handles and GetLastError. A HANDLE is the file descriptor itself as a
 * number, so handles need no table. A failing system call leaves its reason in errno, and
 * succeeded or toHandle turns that into the number for SetLastError, so nothing that changes errno
 * may come between. Several calls ask testdesk::takeFailure first, which lets a test make them
 * fail before they touch anything. The only state kept between calls is the set of console
 * descriptors in openWithoutWaiting.
 */
#include "platform/system.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <dirent.h>
#include <fcntl.h>
#include <filesystem>
#include <poll.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

#include "platform/testing.h"

namespace {

// Reads errno only when `good` is false, so a success leaves the last error as it was.
BOOL succeeded(bool good) {
    if (!good) SetLastError(toErrorNumber(errno));
    return good;
}

// Writes everything: waits while the file takes no more, and goes on after an interrupt.
bool writeAll(int file, const char* data, size_t size) {
    while (size > 0) {
        ssize_t count = write(file, data, size);
        // A write may take only a part: if 4 of 10 bytes go out, the next round starts at byte 4
        // with 6 left.
        if (count >= 0) {
            data += count;
            size -= count;
        } else if (errno == EAGAIN) {
            pollfd wait{file, POLLOUT, 0};
            // Waits without a limit. The result doesn't matter, since the next write tells whether
            // there is room or an error.
            poll(&wait, 1, -1);
        } else if (errno != EINTR) {
            return false;
        }
    }
    return true;
}

// A descriptor that doesn't wait, for the terminal or the pipe that the process was given. The given one
// can't be told not to wait, since it shares its flags with the shell and with other programs. -1 for what
// can't be opened again: a socket, or the terminal of another user.
int openWithoutWaiting(int console) {
    // One slot for each of descriptors 0 to 2, so `console` must be one of these unless it leads
    // to a regular file.
    static struct {
        dev_t device;
        ino_t file;
        int descriptor = -1;
    } opened[STDERR_FILENO + 1];
    struct stat given;
    // A regular file is used as given: opened again, it would have a position of its own, starting
    // at 0, and the output would overwrite what is there.
    if (fstat(console, &given) != 0 || S_ISREG(given.st_mode)) return console;
    auto& own = opened[console];
    // Device and inode tell whether the descriptor still leads to the same place. A failed open is
    // remembered too, as -1, and not tried again at each write.
    if (own.device == given.st_dev && own.file == given.st_ino) return own.descriptor;
    if (own.descriptor >= 0) close(own.descriptor);
    char path[32] = "/dev/tty"; // the process's own terminal is open to every user
    // tcgetpgrp fails for all but the process's controlling terminal. Anything else is opened
    // through its entry in /proc, which gives a new open file with flags of its own.
    if (tcgetpgrp(console) < 0) snprintf(path, sizeof path, "/proc/self/fd/%d", console);
    own = {given.st_dev, given.st_ino, open(path, O_WRONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC)};
    return own.descriptor;
}

void flushToDisk(const char* path) {
    int file = open(path, O_RDONLY | O_CLOEXEC);
    if (file < 0) return;
    fsync(file);
    close(file);
}

// Moves a file to another file system: copies it beside the target, and renames the copy when it is complete.
bool moveByCopy(const char* from, const char* to) {
    namespace fs = std::filesystem;
    // The copy lies in the target's folder, so that the rename stays within one file system and
    // replaces the target in one step.
    std::string copy = std::string(to) + ".new";
    std::error_code error, ignored;
    if (fs::copy_file(from, copy, fs::copy_options::overwrite_existing, error)) {
        // The contents must reach the disk before the rename, or a crash could leave the target's
        // name on an incomplete file.
        flushToDisk(copy.c_str());
        fs::rename(copy, to, error);
    }
    // After a failure the partial copy goes and the source stays; after a success the source goes.
    // A source that can't be removed doesn't turn the move into a failure.
    fs::remove(error ? copy : from, ignored);
    errno = error.value();
    return !error;
}

HANDLE toHandle(int file) { return succeeded(file >= 0) ? static_cast<HANDLE>(file) : INVALID_HANDLE_VALUE; }

// Each errno value, and the number that GetLastError gives for it
constexpr std::pair<int, DWORD> errorNumbers[] = {{ENOENT, ERROR_FILE_NOT_FOUND},
                                                  {ENOTDIR, 3},
                                                  {EMFILE, 4},
                                                  {EACCES, ERROR_ACCESS_DENIED},
                                                  {EBADF, ERROR_INVALID_HANDLE},
                                                  {EXDEV, 17},
                                                  {EROFS, 19},
                                                  {EINVAL, ERROR_INVALID_PARAMETER},
                                                  {EPIPE, 109},
                                                  {ENOSPC, ERROR_DISK_FULL},
                                                  {EDQUOT, ERROR_DISK_FULL},
                                                  {EEXIST, 183},
                                                  {ENAMETOOLONG, 206},
                                                  {EFBIG, 223}};

} // namespace

DWORD toErrorNumber(int systemError) {
    for (auto [error, number] : errorNumbers)
        if (error == systemError) return number;
    return 31; // the general error: "a device does not work"
}

// Takes the first match in the table: ERROR_DISK_FULL gives the text for ENOSPC, even if it came
// from EDQUOT. Numbers that the table lacks, such as 31, get the text for EIO.
std::string describeError(DWORD wanted) {
    for (auto [error, number] : errorNumbers)
        if (number == wanted) return strerror(error);
    return strerror(EIO);
}

// Ignores SIGPIPE, so that writing to a console that has gone away fails instead of ending the process.
HANDLE GetStdHandle(int which) {
    signal(SIGPIPE, SIG_IGN);
    if (which == STD_OUTPUT_HANDLE) return STDOUT_FILENO;
    if (which == STD_ERROR_HANDLE) return STDERR_FILENO;
    SetLastError(ERROR_INVALID_HANDLE);
    return 0;
}

BOOL writeToConsole(HANDLE console, const void* data, DWORD size) {
    const int given = static_cast<int>(console), own = openWithoutWaiting(given);
    // Without a descriptor of our own, the output is tried as a socket: MSG_DONTWAIT holds for
    // this one call and leaves the shared flags alone.
    ssize_t count = own < 0 ? send(given, data, size, MSG_DONTWAIT) : write(own, data, size);
    pollfd room{given, POLLOUT, 0};
    // Not a socket either, so poll asks, without waiting, whether there is room. If there is none,
    // a count of 0 drops the text and still counts as success.
    if (own < 0 && count < 0 && errno == ENOTSOCK) count = poll(&room, 1, 0) ? write(given, data, size) : 0;
    return succeeded(count >= 0 || errno == EAGAIN || errno == EINTR);
}

BOOL WriteFile(HANDLE file, const void* data, DWORD size, DWORD* written, void*) {
    *written = 0;
    if (testdesk::takeFailure("WriteFile")) return false;
    // After a failure `written` stays 0, even if a part has reached the file.
    if (!succeeded(writeAll(static_cast<int>(file), static_cast<const char*>(data), size))) return false;
    *written = size;
    return true;
}

std::string getApplicationDataFolder() {
    const char* configured = getenv("XDG_CONFIG_HOME");
    const char* home = getenv("HOME");
    std::string folder =
        configured && *configured == '/' ? configured : std::string(home ? home : "") + "/.config";
    // Makes only the last folder of the path. The result is ignored, since the folder usually
    // exists already.
    mkdir(folder.c_str(), 0700);
    return folder;
}

BOOL CreateDirectoryA(const char* path, void*) { return succeeded(mkdir(path, 0777) == 0); }

DWORD GetFileAttributesA(const char* path) {
    struct stat found;
    if (!succeeded(stat(path, &found) == 0)) return INVALID_FILE_ATTRIBUTES;
    return S_ISDIR(found.st_mode) ? FILE_ATTRIBUTE_DIRECTORY : FILE_ATTRIBUTE_NORMAL;
}

UINT GetTempFileNameA(const char* folder, const char* prefix, UINT, char* path) {
    if (testdesk::takeFailure("GetTempFileNameA")) return 0;
    // Uses at most three characters of the prefix: "settings" in "/a" gives "/a/setXXXXXX.tmp".
    // snprintf returns the length that the whole path needs, so MAX_PATH or more means that it was
    // cut.
    if (snprintf(path, MAX_PATH, "%s/%.3sXXXXXX.tmp", folder, prefix) >= MAX_PATH) {
        SetLastError(toErrorNumber(ENAMETOOLONG));
        return 0;
    }
    // The 4 is the length of ".tmp", which stays behind the replaced X's. The file is created at
    // once, which reserves the name after the descriptor is closed.
    int file = mkostemps(path, 4, O_CLOEXEC);
    if (!succeeded(file >= 0)) return 0;
    close(file);
    return 1;
}

BOOL MoveFileExA(const char* from, const char* to, DWORD flags) {
    if (testdesk::takeFailure("MoveFileExA")) return false;
    if (!(flags & MOVEFILE_REPLACE_EXISTING) && access(to, F_OK) == 0) {
        SetLastError(toErrorNumber(EEXIST));
        return false;
    }
    flushToDisk(from);
    if (rename(from, to) == 0) return true;
    // If rename failed for another reason than EXDEV, or copying isn't allowed, errno is still
    // that of rename; otherwise moveByCopy has set it.
    return succeeded(errno == EXDEV && (flags & MOVEFILE_COPY_ALLOWED) && moveByCopy(from, to));
}

BOOL DeleteFileA(const char* path) { return succeeded(unlink(path) == 0); }

static FileInfo describe(const struct stat& found, bool isLink) {
    // Size and time stay 0 for all but regular files, so a changed folder still compares equal.
    if (!S_ISREG(found.st_mode)) return {S_ISDIR(found.st_mode) ? FileInfo::folder : FileInfo::other, isLink};
    return {FileInfo::regular, isLink, static_cast<std::uint64_t>(found.st_size),
            found.st_mtim.tv_sec * 1'000'000'000 + found.st_mtim.tv_nsec};
}

FileInfo getFileInfo(const char* path) {
    struct stat found;
    if (!succeeded(lstat(path, &found) == 0)) return {};
    const bool isLink = S_ISLNK(found.st_mode);
    // The second call replaces the link's data with its target's. A link that leads nowhere gives
    // `missing` with isLink set, unlike a path where nothing is.
    if (isLink && !succeeded(stat(path, &found) == 0)) return {FileInfo::missing, true};
    return describe(found, isLink);
}

FileInfo getOpenFileInfo(HANDLE file) {
    struct stat found;
    // A descriptor no longer shows whether a link led to it, so this never equals what getFileInfo
    // gives for a link.
    return succeeded(fstat(static_cast<int>(file), &found) == 0) ? describe(found, false) : FileInfo();
}

std::optional<std::vector<std::string>> listFolder(const char* path) {
    if (testdesk::takeFailure("listFolder")) return {};
    DIR* folder = opendir(path);
    if (!succeeded(folder)) return {};
    std::vector<std::string> names;
    // readdir returns null both at the end and on an error, so errno is cleared before each call
    // to tell them apart.
    for (dirent* entry; errno = 0, entry = readdir(folder);)
        if (strcmp(entry->d_name, ".") && strcmp(entry->d_name, "..")) names.push_back(entry->d_name);
    // Must come before closedir, which may change errno. A list cut short by an error is
    // discarded, not returned as if complete.
    const bool whole = succeeded(errno == 0);
    closedir(folder);
    if (!whole) return {};
    std::ranges::sort(names);
    return names;
}

std::string createTemporaryFolder(const char* prefix) {
    if (testdesk::takeFailure("createTemporaryFolder")) return {};
    const char* configured = getenv("TMPDIR");
    std::string path = std::string(configured && *configured == '/' ? configured : P_tmpdir);
    path += std::string(path.ends_with('/') ? "" : "/") + prefix + "XXXXXX";
    // mkdtemp replaces the X's within the string itself, so `path` then holds the real name.
    return succeeded(mkdtemp(path.data())) ? path : std::string();
}

BOOL removeFolder(const char* path) {
    std::error_code error;
    // A path that doesn't exist is no error here, so removing it succeeds.
    std::filesystem::remove_all(path, error);
    errno = error.value();
    return succeeded(!error);
}

BOOL RemoveDirectoryA(const char* path) { return succeeded(rmdir(path) == 0); }

// Opens without blocking, and checks the kind afterwards: what was a file when it was listed may be a pipe by
// now.
HANDLE openFile(const char* path) {
    if (testdesk::takeFailure("openFile")) return INVALID_HANDLE_VALUE;
    const int file = open(path, O_RDONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC);
    struct stat found;
    if (file < 0 || (fstat(file, &found) == 0 && S_ISREG(found.st_mode))) return toHandle(file);
    close(file);
    SetLastError(ERROR_INVALID_PARAMETER);
    return INVALID_HANDLE_VALUE;
}

HANDLE createFile(const char* path) {
    if (testdesk::takeFailure("createFile")) return INVALID_HANDLE_VALUE;
    // O_NONBLOCK makes opening a pipe without a reader fail instead of wait; writeAll does the
    // waiting when such a file takes no more.
    return toHandle(open(path, O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC, 0666));
}

BOOL ReadFile(HANDLE file, void* data, DWORD size, DWORD* done, void*) {
    *done = 0;
    if (testdesk::takeFailure("ReadFile")) return false;
    // One read may give less than was asked, so only a count of 0 means the end: with 30 bytes
    // left and 100 wanted, `done` becomes 30 and the call succeeds.
    while (*done < size) {
        const ssize_t count = read(static_cast<int>(file), static_cast<char*>(data) + *done, size - *done);
        if (count == 0) break;
        if (count > 0)
            *done += static_cast<DWORD>(count);
        else if (errno != EINTR)
            return succeeded(false);
    }
    return true;
}

BOOL CloseHandle(HANDLE file) {
    // On Linux the descriptor is gone even when close was interrupted. Closing it again could hit
    // a file that has since been given the same number.
    const bool closed = close(static_cast<int>(file)) == 0 || errno == EINTR;
    // The file is really closed before a test's failure is taken, so the descriptor doesn't leak.
    return succeeded(closed) && !testdesk::takeFailure("CloseHandle");
}
