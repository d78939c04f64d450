#pragma once

#include "wtk/window/iwindow.h"

// A hidden window that passes one kind of message to its listener, as a MsgEvent with the two parameters.
// Timers, sockets and look-ups reach the program through such windows. The window lives until destroy().
IWindow* createNullWindow(unsigned message, EventListener* listener);

// Whether such a listener is at work. What happens then comes by itself: the user has not just asked for it.
bool isHandlingNews();

// Says so while it lives.
class News {
public:
    News();
    ~News();
    News(const News&) = delete;
    News& operator=(const News&) = delete;

private:
    const bool before;
};
