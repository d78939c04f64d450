#pragma once

class IService;

// Puts "Exit" at the end of the launcher.
IService* createExitService();
