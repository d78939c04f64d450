#pragma once

#include "base/eventlistener.h"
#include "base/string.h"
#include "wtk/winmgr/iwindowproducer.h"

class IMenuEntry;
class IWindow;

// The list of menus at the left of the main window. Services and add-ons add their entries once the main
// window exists. Entries with a smaller order number come first, those with the same number as they were
// added.
IWindow* createLauncher();

// A click opens the producer's window or brings it forward, or tells the listener.
void addToLauncher(IWindowProducer* producer, const string& name, unsigned order);
void addToLauncher(EventListener* listener, const string& name, unsigned order);
void addToLauncher(IMenuEntry* entry, unsigned order);

// Into the group of that name, which the first entry makes and places. A group is sorted by name.
void addToLauncherGroup(IWindowProducer* producer, const string& group, const string& name, unsigned order);
void addToLauncherGroup(EventListener* listener, const string& group, const string& name, unsigned order);
