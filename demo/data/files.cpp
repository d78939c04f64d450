// The files that the router has from the start.
#include "demo/data/office.h"

namespace sample {

// clang-format off
void addFiles(DemoRouter& router) {
    constexpr Number created{4}, built{102};
    constexpr Text packageName{100}, version{101};
    router.add({.path = {72}, .name = "file", .access = Section::editable | Section::removable});
    router.add({.path = {67}, .name = "backup", .kind = Section::commandsOnly,
                .commands = {{1, {}, DemoRouter::writePolicy}, {2, {}, DemoRouter::writePolicy}}});

    FileStore& files = *router.files;
    files.put("nightly.backup",           nv::bytes(14200, 'b'),                 created(now() - day / 3));
    files.put("wireless-6.0.pkg",         nv::bytes(96000, 'p'),
              Fields{created(now() - 12 * day), packageName("wireless"), version("6.0"), built(now() - 40 * day)});
    files.put("admin.pub",                "not a key, only its place\n",         created(now() - 30 * day));
    files.put("office.crt",               "not a certificate, only its place\n", created(now() - 30 * day));
    files.put("scripts/guests.script",    "add address 192.168.10.1/24 to vlan10\n", created(now() - 5 * day));
    files.put("scripts/read me.txt",      "These scripts set up the office.\n",  created(now() - 5 * day));
}
// clang-format on

} // namespace sample
