// The files that the router has from the start.
#include "demo/data/office.h"

namespace sample {

// clang-format off
void addFiles(DemoRouter& router) {
    // Calling one of these constants with a value makes one field of a file's record; the number
    // in braces is the field's.
    constexpr Number kind{3}, created{4}, built{102};
    constexpr Text kindName{7}, packageName{100}, version{101};
    constexpr unsigned store = 9;
    router.add({.path = {72}, .name = "file", .access = Section::editable | Section::removable});
    router.add({.path = {67}, .name = "backup", .kind = Section::commandsOnly,
                .commands = {{1, {}, DemoRouter::writePolicy}, {2, {}, DemoRouter::writePolicy}}});

    // router.files must already point to a store when this runs.
    FileStore& files = *router.files;
    files.put("nightly.backup",           nv::bytes(14200, 'b'),                 created(lastAt(3 * hour)));
    // Whole days are taken off outside lastAt, so they move the date and leave the time of day
    // alone. The two times differ: the file was created 12 days back, the package in it built 40
    // days back.
    files.put("wireless-6.0.pkg",         nv::bytes(96000, 'p'),
              Fields{created(lastAt(9 * hour + 754) - 12 * day), packageName("wireless"), version("6.0"), built(lastAt(17 * hour + 2291) - 40 * day)});
    files.put("admin.pub",                "not a key, only its place\n",         created(lastAt(11 * hour + 128) - 30 * day));
    files.put("office.crt",               "not a certificate, only its place\n", created(lastAt(11 * hour + 1307) - 30 * day));
    files.put("last month.kxr",           nv::bytes(5200, 's'),                  created(lastAt(14 * hour + 86) - 28 * day));
    // This entry has no content; kind and kindName tell what it is.
    files.put("web-proxy1",               "",
              Fields{created(lastAt(10 * hour + 1543) - 30 * day), kind(store), kindName("store")});
    // The folder is only part of the name, as no entry is put for it here.
    files.put("scripts/guests.script",    "add address 192.168.10.1/24 to vlan10\n", created(lastAt(16 * hour + 415) - 5 * day));
    files.put("scripts/read me.txt",      "These scripts set up the office.\n",  created(lastAt(16 * hour + 972) - 5 * day));
}
// clang-format on

} // namespace sample
