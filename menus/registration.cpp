#include "api/services.h"
#include "app/entry.h"
#include "menus/menus.h"

// The client's own menus, in the order in which they are prepared and started. Launcher entries with the same
// order number also appear in this order.
// clang-format off
static IService* (*const builders[])() = {
    quickSetService,
    interfacesService,
    bridgeService,
    switchService,
    meshService,
    addressesService,
    routesService,
    poolService,
    arpService,
    marksService,
    firewallService,
    socksService,
    smbService,
    upnpService,
    trafficFlowService,
    accountingService,
    ipServicesService,
    packingService,
    neighborsService,
    dnsService,
    portsService,
    specialLoginService,
    queuesService,
    driversService,
    identityService,
    clockService,
    sntpClientService,
    resourcesService,
    packagesService,
    autoUpgradeService,
    filesService,
    loggingService,
    historyService,
    undoService,
    consoleService,
    scriptsService,
    schedulerService,
    watchdogService,
    healthService,
    rebootService,
    shutdownService,
    resetConfigurationService,
    logService,
    snmpService,
    tftpService,
    usersService,
    radiusService,
    pingService,
    tracerouteService,
    profileService,
    bandwidthTestService,
    ratexServerService,
    trafficMonitorService,
    packetSnifferService,
    trafficGeneratorService,
    trafficGeneratorStatsService,
    torchService,
    newTerminalService,
    telnetService,
    macServerService,
    graphingService,
    passwordService,
    certificatesService,
    nestivoService,
    storesService,
    makeKernixService,
    webProxyService,
    emailService,
    ledsService,
    manualService,
};
// clang-format on

static void addonCtor() {
    for (auto build : builders) getServiceManager()->addService(build());
}

// Runs when the library is loaded.
[[gnu::constructor]] static void registerLibrary() { registerCtor(addonCtor, "kestrun"); }
