#include "wtk/persist/settings.h"

#include <unistd.h>

#include "base/check.h"
#include "base/reference.h"
#include "tests/fuzz/hostilerouter.h"
#include "tests/fuzz/quiet.h"

// A settings file and the router's copy of the settings hold any bytes. What is read from them can be saved,
// and comes back the same. The input is the file's bytes, and a list of blobs: a length (1 byte) and so many
// bytes.

static string contentOf(IMessage* record) {
    static char buffer[0x20000];
    const int size = record->writeBlob(buffer, sizeof buffer);
    check(size >= 0);
    return string(buffer, size);
}

static void tryFile(const uint8_t* data, size_t size) {
    static std::FILE *const file = std::tmpfile(), *const copy = std::tmpfile();
    std::rewind(file);
    check(std::fwrite(data, 1, size, file) == size && std::fflush(file) == 0);
    check(ftruncate(fileno(file), off_t(size)) == 0);
    std::rewind(file);
    for (Reference<IMessage> record = createMessage(); record->readFile(file); record = createMessage()) {
        std::rewind(copy);
        const unsigned written = record->writeFile(copy);
        std::rewind(copy);
        const Reference<IMessage> again = createMessage();
        check(written && again->readFile(copy) == written);
        check(contentOf(again) == contentOf(record));
    }
}

static void tryBlobs(Input input) {
    vector<nv::bytes> blobs, saved, savedAgain;
    while (!input.isOver()) blobs.push_back(input.takeBytes());
    loadSettings(blobs);
    saveSettings(saved);
    loadSettings(saved);
    saveSettings(savedAgain);
    check(saved == savedAgain);
    check(getSettings(0, nullptr, 0));
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    silenceLog();
    tryFile(data, size);
    tryBlobs({data, size});
    return 0;
}
