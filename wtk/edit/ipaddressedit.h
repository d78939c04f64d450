#pragma once

#include "wtk/edit/textedit.h"
#include "wtk/widget/tooltip.h"

class MsgEvent;

// A field for an IPv4 address. Its tooltip shows the address in full and, as soon as it is known, the name of
// its host.
class IPAddressEdit : public TextEdit {
public:
    IPAddressEdit() { setColumns(8); }

    void destroyed() override;
    IWindow* getTooltipWindow(const Point&) override;

private:
    void lookUp(DWORD address);
    void onAnswer(MsgEvent* answer);
    void onTooltipGone(IEvent*);

    Reference<Tooltip> tooltip; // while it is shown; its destroy listener keeps this field alive
    HANDLE running = 0;         // the running look-up of the host's name, or 0
    Reference<IWindow> answerWindow;
    alignas(8) char host[256];
};

ITextEdit* createIPAddressEdit();
