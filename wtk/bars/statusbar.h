#pragma once

#include "wtk/exchange/istatustext.h"
#include "wtk/window/iwindow.h"

class EventListener;

// A row of sunken texts along the bottom of a window. The owner gives each field a number. When two fields
// have the same number, operations act on the first; an unknown number is ignored. getText returns the texts
// of all fields, with tabs between them.
class IStatusBar : public IWindow {
public:
    static constexpr unsigned castId = 7;

    virtual void setMargins(const Insets& margins) = 0;
    virtual void addField(unsigned id) = 0;
    virtual void removeField(unsigned id) = 0;
    virtual void removeAllFields() = 0;
    virtual void setFieldText(unsigned id, const string& text) = 0;
    virtual void setFieldColor(unsigned id, const Color& color) = 0;
    virtual void setFieldWidth(unsigned id, int weight) = 0; // its share of the bar's width; 6 by default
    virtual void setFieldListener(unsigned id, EventListener* listener) = 0; // hears of double clicks
    virtual void removeFieldListener(unsigned id, EventListener* listener) = 0;
};

IStatusBar* createStatusBar();
IStatusText* createStatusText(IStatusBar* bar, unsigned id); // an IStatusText that writes to the field
