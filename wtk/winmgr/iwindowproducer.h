#pragma once

#include "base/ibase.h"
#include "base/string.h"

class IWindow;

// Anything that makes a window and can be found again after the next login: by its type, under which a
// provider is registered, and there by its subtype and identifier.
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

// The window manager of the application opens all windows. One that is open already comes to the front.
void openWindow(IWindowProducer* producer, void* key); // the key is the producer's affair; null for none
void openWindow(IBase* window, const string& type);    // one that nobody can find again
bool openedWindow(IWindowProducer* producer, void* key);
IWindow* getOpenedWindow(IWindowProducer* producer, void* key); // or null
