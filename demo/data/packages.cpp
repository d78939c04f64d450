// The software that is installed, and where newer versions come from.
#include "demo/data/office.h"

namespace sample {
namespace {

// clang-format off
void addInstalled(DemoRouter& router) {
    constexpr Text name{1}, version{2};
    constexpr Number built{3}, bundle{6}, scheduled{7};
    enum : unsigned { unschedule = 1, uninstall, disable, enable };
    enum : unsigned { nothing, forUninstall, forDisable, forEnable };
    constexpr unsigned whole = 1;
    // Every package starts from these fields. Later fields in a list replace earlier ones, which
    // is how ipv6 gets forEnable although release says nothing is scheduled; release must
    // therefore stay first.
    const Fields release{version("6.0"), built(now() - 40 * day), scheduled(nothing)};
    // The commands write only the scheduled field of the package that the request names. Its
    // disabled flag stays as it is.
    router.add({.path = {21}, .name = "package", .access = Section::readOnly, .commands = {
        setting(unschedule, scheduled(nothing)),    setting(uninstall, scheduled(forUninstall)),
        setting(disable,    scheduled(forDisable)), setting(enable,    scheduled(forEnable)),
    }}, {
        {release, id(whole), name("kestrune"), bundle(noID)},
        {release, name("system"),   bundle(whole)},
        {release, name("routing"),  bundle(whole)},
        {release, name("ipv6"),     bundle(whole), disabled, scheduled(forEnable)},
        {release, name("wireless"), bundle(noID)},
    });
}
// clang-format on

constexpr Number state{104}, completed{105};
enum : unsigned { installed, downloaded, downloading, waiting, available };

// Plays a download with timers: the state changes at once, then four steps follow at 1000, 2000,
// 3000 and 4000 ms, which show 25, 50, 75 and 100 percent. The last step also sets the state to
// downloaded.
void startDownload(DemoRouter& router, Section& packages, unsigned id) {
    constexpr unsigned steps = 4, stepTime = 1000; // milliseconds
    // This must happen before returning. It takes the package out of the available state, so that
    // download refuses a second request and the loop in downloadAll moves on.
    router.set(packages, id, {state(downloading), completed(0)});
    // The timers hold references to the router and the section, so both must outlive the last
    // step. The id and the step are copied, since the loop has ended before a timer runs.
    for (unsigned step = 1; step <= steps; ++step)
        router.after(step * stepTime, [=, &router, &packages] {
            // Multiplying before dividing keeps the percentage in whole numbers: 100 * 3 / 4 is
            // 75, while 3 / 4 alone would be 0.
            router.set(packages, id,
                       {state(step < steps ? downloading : downloaded), completed(100 * step / steps)});
        });
}

Answer download(DemoRouter& router, Section& packages, const Request& request) {
    // Packages that are installed, downloaded or already downloading are all refused with the same
    // text.
    if (state.of(packages.get(request.id()).fields) != available) return {ERROR_FAILED, "it is here already"};
    startDownload(router, packages, request.id());
    return {};
}

Answer downloadAll(DemoRouter& router, Section& packages, const Request&) {
    // Each turn searches again from the start. The loop ends because startDownload changes the
    // state of the package it was given; with the objects below it starts kestrune and ntp, then
    // finds noID.
    for (unsigned id; (id = packages.find(state(available))) != noID;) startDownload(router, packages, id);
    return {};
}

// clang-format off
void addUpgrades(DemoRouter& router) {
    constexpr Address source{10};
    constexpr Text name{100}, version{101};
    enum : unsigned { refresh = 1, fetchAll, fetchOne = 6 };
    constexpr unsigned write = DemoRouter::writePolicy;
    const Fields offered = source("198.51.100.80");
    // Both fetching commands need the write policy. The refresh command is a bare number without a
    // handler of its own.
    router.add({.path = {72, 3}, .name = "available package", .access = Section::readOnly,
                .commands = {refresh, {fetchAll, downloadAll, write}, {fetchOne, download, write}}}, {
        {offered, name("kestrune"), version("6.1"), state(available)},
        {offered, name("wireless"), version("6.1"), state(downloaded), completed(100)},
        {offered, name("wireless"), version("6.0"), state(installed)},
        {offered, name("ntp"),      version("6.1"), state(available)},
    });

    constexpr Text user{11}, password{12};
    router.add({.path = {72, 2}, .name = "package source", .secrets = {password.number}}, {{offered, user("office")}});

    constexpr Flag mirrors{200};
    constexpr Address primary{201}, secondary{202};
    constexpr Number checkInterval{203};
    constexpr Text mirrorUser{204}, mirrorPassword{205}, softwareID{206};
    router.add({.path = {72, 4}, .name = "mirror", .kind = Section::item, .secrets = {mirrorPassword.number}}, {
        {mirrors(false), primary("198.51.100.80"), secondary("198.51.100.81"), checkInterval(day), mirrorUser("office"),
         softwareID("DEMO-0001")},
    });
}
// clang-format on

} // namespace

void addPackages(DemoRouter& router) {
    addInstalled(router);
    addUpgrades(router);
}

} // namespace sample
