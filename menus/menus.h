#pragma once

class IService;

// The router's menus, one builder each.
IService* resourcesService();
IService* undoService();
IService* newTerminalService();
