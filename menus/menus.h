#pragma once

class IService;

// The router's menus, one builder each.
IService* newTerminalService();
IService* resourcesService();
IService* undoService();
