#pragma once

class IService;

// The builders of the client's own menus, grouped by folder. Each builder declares a menu's types and returns
// its service, without sending anything to the router. registration.cpp calls each once, in a fixed order.

// interfaces/
IService* quickSetService();
IService* interfacesService();
IService* bridgeService();
IService* switchService();
IService* meshService();

// ip/
IService* addressesService();
IService* poolService();
IService* arpService();
IService* socksService();
IService* smbService();
IService* upnpService();
IService* trafficFlowService();
IService* accountingService();
IService* ipServicesService();
IService* packingService();
IService* neighborsService();
IService* dnsService();
IService* snmpService();
IService* tftpService();
IService* webProxyService();

// routing/
IService* routesService();

// firewall/
IService* marksService();
IService* firewallService();

// queues/
IService* queuesService();

// files/
IService* filesService();

// system/
IService* portsService();
IService* specialLoginService();
IService* driversService();
IService* identityService();
IService* clockService();
IService* sntpClientService();
IService* resourcesService();
IService* packagesService();
IService* autoUpgradeService();
IService* loggingService();
IService* historyService();
IService* undoService();
IService* consoleService();
IService* scriptsService();
IService* schedulerService();
IService* watchdogService();
IService* healthService();
IService* rebootService();
IService* shutdownService();
IService* resetConfigurationService();
IService* logService();
IService* usersService();
IService* radiusService();
IService* passwordService();
IService* certificatesService();
IService* nestivoService();
IService* storesService();
IService* makeKernixService();
IService* ledsService();
IService* manualService();

// tools/
IService* pingService();
IService* tracerouteService();
IService* profileService();
IService* bandwidthTestService();
IService* ratexServerService();
IService* trafficMonitorService();
IService* packetSnifferService();
IService* trafficGeneratorService();
IService* trafficGeneratorStatsService();
IService* torchService();
IService* newTerminalService();
IService* telnetService();
IService* macServerService();
IService* graphingService();
IService* emailService();
