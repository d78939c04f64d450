/*
 * Gives the text field a tooltip that shows the address inet_addr has read from the text, in
 * dotted form, and then the host's name. The name is looked up asynchronously: the answer comes as
 * a message to a separate window, made at the first look-up and destroyed with the field. The
 * tooltip's end cancels a look-up that still runs.
 */
#include "wtk/edit/ipaddressedit.h"

#include "platform/sockets.h"
#include "wtk/window/events.h"
#include "wtk/window/nullwindow.h"

static constexpr unsigned answerMessage = WM_APP + 1;

ITextEdit* createIPAddressEdit() { return new IPAddressEdit; }

void IPAddressEdit::destroyed() {
    if (answerWindow) answerWindow->destroy();
    answerWindow = nullptr;
    TextEdit::destroyed();
}

IWindow* IPAddressEdit::getTooltipWindow(const Point&) {
    const string text = getText();
    const DWORD address = inet_addr(text.c_str());
    if (address == INADDR_NONE && !(text == "255.255.255.255")) return nullptr;
    tooltip = createTooltip(inet_ntoa({address}));
    tooltip->addDestroyListener(bindCounted(this, &IPAddressEdit::onTooltipGone));
    if (address && address != INADDR_NONE && !running) lookUp(address);
    return tooltip;
}

void IPAddressEdit::lookUp(DWORD address) {
    if (!answerWindow)
        answerWindow = createNullWindow(answerMessage, bindMember(this, &IPAddressEdit::onAnswer));
    running = WSAAsyncGetHostByAddr(answerWindow->getHandle(), answerMessage,
                                    reinterpret_cast<const char*>(&address), sizeof address, AF_INET, host,
                                    sizeof host);
}

void IPAddressEdit::onAnswer(MsgEvent* answer) {
    if (answer->getCode() != running) return; // the answer to a look-up that was given up
    running = 0;
    // The high word is the error code, 0 for success.
    const bool found = HIWORD(answer->getValue()) == 0;
    if (found && tooltip) tooltip->addLines(reinterpret_cast<const HOSTENT*>(host)->h_name);
}

void IPAddressEdit::onTooltipGone(IEvent*) {
    if (running) WSACancelAsyncRequest(running);
    running = 0;
    tooltip = nullptr;
}
