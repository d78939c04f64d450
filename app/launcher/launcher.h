#pragma once

#include "base/eventlistener.h"
#include "base/string.h"
#include "wtk/winmgr/iwindowproducer.h"

class IMenuEntry;
class IWindow;

// The list of menus at the left of the main window. Services and add-ons add their entries once the main
// window exists. Entries with a smaller order number come first; entries with the same number stand in the
// order in which they were added.
IWindow* createLauncher();

// A click opens the producer's window or brings it forward, or tells the listener.
void addToLauncher(IWindowProducer* producer, const string& name, unsigned order);
void addToLauncher(EventListener* listener, const string& name, unsigned order);
void addToLauncher(IMenuEntry* entry, unsigned order);

// Adds an entry to the named group. The group is created with its first entry, whose `order` places the group
// in the launcher. Within a group, entries are sorted by name.
void addToLauncherGroup(IWindowProducer* producer, const string& group, const string& name, unsigned order);
void addToLauncherGroup(EventListener* listener, const string& group, const string& name, unsigned order);
