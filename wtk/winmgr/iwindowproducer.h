#pragma once

#include "base/ibase.h"
#include "base/string.h"

class IWindow;

// Anything that makes a window and can be found again after the next login. Its type names the provider to
// ask (provider.h), and that provider finds it by its subtype and identifier.
class IWindowProducer : public IBase {
public:
    static constexpr unsigned castId = 110;

    void* cast(unsigned id) override { return id == castId ? this : nullptr; }

    virtual IBase* createWindow() = 0; // the new window, or null
    virtual IBase* createWindow(void* key) = 0;
    virtual string getType() = 0;
    virtual string getSubtype() = 0;
    virtual unsigned getID() = 0; // 0xFFFFFFFF: none
};

// The application's window manager opens all windows. A window that is open already comes to the front.
void openWindow(IWindowProducer* producer, void* key); // only the producer interprets the key; null for none
void openWindow(IBase* window, const string& type);    // has no producer, so the next run can't reopen it
bool openedWindow(IWindowProducer* producer, void* key);        // whether that window is open
IWindow* getOpenedWindow(IWindowProducer* producer, void* key); // or null
