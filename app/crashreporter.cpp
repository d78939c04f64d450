#include "app/crashreporter.h"

#include <algorithm>
#include <concepts>
#include <cstring>

#include "api/connection/chunks.h"
#include "base/client.h"
#include "platform/crash.h"
#include "platform/desktop.h"
#include "platform/sockets.h"
#include "platform/system.h"
#include "wtk/window/messagering.h"

static constexpr unsigned char crashChannel = 4;
static constexpr int patience = 1000; // milliseconds that a dying client waits for its router

static std::uint64_t stackTop = 0;
static SOCKET crashSocket = INVALID_SOCKET;

void setCrashSocket(unsigned socket) { crashSocket = socket; }

// Output to the router and to the log

static void sendRaw(const void* bytes, unsigned length) {
    if (crashSocket == INVALID_SOCKET) return;
    if (!sendLastWords(crashSocket, static_cast<const char*>(bytes), length, patience))
        crashSocket = INVALID_SOCKET;
}

// Splits the bytes into chunks as writeChunks does, but without using the heap, which may be broken.
void sendCrashData(const char* bytes, unsigned length) {
    for (unsigned char channel = crashChannel; length; channel = continuedChunk) {
        char chunk[2 + 255];
        const unsigned count = std::min(length, 255u);
        chunk[0] = static_cast<char>(count);
        chunk[1] = static_cast<char>(channel);
        std::memcpy(chunk + 2, bytes, count);
        sendRaw(chunk, 2 + count);
        bytes += count;
        length -= count;
    }
}

// The crash may have come when the link had sent only a part of a chunk. 256 zeros complete that chunk,
// whatever its length, and the router reads the spare zeros in pairs, as empty chunks. The last three bytes
// (1, 0, 0) end on a chunk boundary whether or not a single zero was left over.
static void endOpenChunk() {
    char filling[259] = {};
    filling[256] = 1;
    sendRaw(filling, sizeof filling);
}

static void endReport() {
    static constexpr unsigned char end[] = {1, continuedChunk, 0};
    sendRaw(end, sizeof end);
    if (crashSocket != INVALID_SOCKET) awaitLastWords(crashSocket, patience);
}

static void log(const char* text, unsigned length) {
    writeToConsole(GetStdHandle(STD_OUTPUT_HANDLE), text, length);
}

// The text

namespace {

// One part of the report. What doesn't fit is left out.
class Report {
public:
    // Takes texts and unsigned numbers. Numbers are written in hexadecimal, with leading zeros.
    template<class... Parts> void add(const Parts&... parts) { (append(parts), ...); }
    void writeTo(void (*output)(const char*, unsigned)) { // also empties the text for the next part
        output(text, length);
        length = 0;
    }

private:
    void append(char character) {
        if (length < sizeof text) text[length++] = character;
    }
    void append(const char* characters) {
        while (*characters) append(*characters++);
    }
    void append(std::unsigned_integral auto number) {
        for (int bit = 8 * sizeof number; bit > 0; bit -= 4)
            append("0123456789abcdef"[number >> (bit - 4) & 15]);
    }

    char text[2600];
    unsigned length = 0;
};

} // namespace

static Report report; // static, because the heap may be broken and the stack is small

static void addName(DWORD code) {
    static constexpr struct {
        DWORD code;
        const char* name;
    } exceptions[] = {{EXCEPTION_ACCESS_VIOLATION, "ACCESS VIOLATION EXCEPTION"},
                      {EXCEPTION_DATATYPE_MISALIGNMENT, "DATATYPE MISALIGNMENT EXCEPTION"},
                      {EXCEPTION_FLT_DIVIDE_BY_ZERO, "FLT DIVIDE BY ZERO EXCEPTION"},
                      {EXCEPTION_INT_DIVIDE_BY_ZERO, "INT DIVIDE BY ZERO EXCEPTION"},
                      {EXCEPTION_STACK_OVERFLOW, "STACK OVERFLOW EXCEPTION"}};
    for (const auto& exception : exceptions)
        if (exception.code == code) return report.add(exception.name);
    report.add("UNKNOWN EXCEPTION ", code);
}

static void addRegisters(const Crash& crash) {
    report.add(instructionName, "=", crash.instruction, " ", flagsName, "=", crash.flags, "\n");
    for (unsigned i = 0; i < std::size(registerNames); ++i)
        report.add(registerNames[i], "=", crash.registers[i], i % 4 < 3 ? " " : "\n");
    report.add("\n");
}

// Calls `visit` with the return address of each stack frame, and returns the frame pointer at which the walk
// stopped. A frame begins with the address of its caller's frame, which lies higher, and the return address.
static std::uint64_t visitFrames(std::uint64_t frame, std::uint64_t stackPointer, auto visit) {
    std::uint64_t words[2];
    for (auto lowest = stackPointer; frame >= lowest && frame < stackTop; frame = words[0]) {
        if (readMemory(frame, words, sizeof words) != sizeof words) break;
        visit(words[1]);
        lowest = frame + 1;
    }
    return frame;
}

// The system's libraries (abort is in one) use the frame pointer's register for other things, but save its
// old value on the stack. After a crash in such code, the backtrace starts at the first word on the stack
// from which a chain of frames leads to stackTop.
static std::uint64_t findFirstFrame(const Crash& crash) {
    if (crash.frame >= crash.stack && crash.frame < stackTop) return crash.frame;
    std::uint64_t words[512];
    const auto count = readMemory(crash.stack, words, sizeof words) / sizeof *words;
    for (unsigned i = 0; i < count; ++i)
        if (words[i] < stackTop && visitFrames(words[i], crash.stack, [](auto) {}) == stackTop)
            return words[i];
    return 0;
}

static void addBacktrace(const Crash& crash) {
    report.add("backtrace:\n");
    visitFrames(findFirstFrame(crash), crash.stack, [](std::uint64_t caller) { report.add(caller, " "); });
}

static void addStack(const Crash& crash) {
    report.add("\n\nstack:\n");
    std::uint64_t words[16];
    const auto count = readMemory(crash.stack, words, sizeof words) / sizeof *words;
    for (unsigned i = 0; i < count; ++i) report.add(words[i], " ");
    report.add("\n\n");
}

static void addModules() {
    report.add("modules:\n");
    listModules([](std::uint64_t base, const char* name) { report.add(base, "    ", name, "\n"); });
}

// The latest window messages, newest first. Key messages lose their parameters: what the user types is
// private.
static void addMessages() {
    report.add("\nlocal msgs:\n");
    constexpr unsigned count = std::size(messageRing);
    for (unsigned age = 1; age <= count; ++age) {
        const MessageRecord& record = messageRing[(messageRingIndex + count - age) % count];
        if (!record.message) break;
        const bool isTyped = record.message >= WM_KEYFIRST && record.message <= WM_KEYLAST;
        report.add("wnd=", record.window, " msg=", record.message, ", wParam=", isTyped ? 0 : record.wParam,
                   ", lParam=", isTyped ? 0 : record.lParam, "\n");
    }
}

static void addCode(const Crash& crash) {
    report.add("\ncode:\n");
    unsigned char bytes[16];
    const auto count = readMemory(crash.instruction, bytes, sizeof bytes);
    for (unsigned i = 0; i < count; ++i) report.add(bytes[i], " ");
    report.add("\n");
}

static void writeReport(const Crash& crash, void (*output)(const char*, unsigned)) {
    addName(crash.code);
    report.add(" at address: ", crash.instruction, "\n\n");
    addRegisters(crash);
    addBacktrace(crash);
    addStack(crash);
    report.writeTo(output);
    addModules();
    report.writeTo(output);
    addMessages();
    report.writeTo(output);
    addCode(crash);
    report.writeTo(output);
}

// The router gets the report first: perhaps nobody reads the log.
static void reportCrash(const Crash& crash) {
    endOpenChunk();
    writeReport(crash, sendCrashData);
    endReport();
    log("\n", 1);
    writeReport(crash, log);
}

void installCrashHandler(void* top) {
    stackTop = reinterpret_cast<std::uint64_t>(top);
    catchCrashes(reportCrash);
}
