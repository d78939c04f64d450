#include <cstring>

#include "platform/sockets.h"
#include "ui/view/textview.h"
#include "ui/view/views.h"
#include "values/convertors/networks.h"
#include "wtk/edit/ipaddressedit.h"
#include "wtk/window/events.h"
#include "wtk/window/nullwindow.h"

namespace {

constexpr unsigned answerMessage = WM_APP + 1;

// Digits and dots alone are a mistyped address, such as 10.1.300, which a look-up would turn into some other
// address. A text with a colon is no host name either.
bool mayBeHostName(const string& text) {
    return text.find_first_not_of("0123456789.") != string::npos && text.find(':') == string::npos &&
           !isRangeWithCutEnd(text);
}

// A typed text that the convertor refuses is taken for a host name. It is looked up when the user leaves the
// field or applies the form, and counts as invalid until its address is known.
class IpAddressView : public TextView {
public:
    IpAddressView(const string& name, void* value, IConvertor* convertor, unsigned width)
        : TextView(name, value, convertor, width, 1) {}
    ~IpAddressView() override { endLookUps(nullptr); }

    IWindow* createWidgets(IWindow* label) override {
        TextView::createWidgets(label);
        edit->addFocusLostListener(on(&IpAddressView::onFocusLost));
        edit->addDestroyListener(on(&IpAddressView::endLookUps));
        return widget;
    }
    void load() override {
        cancelValidation();
        TextView::load();
    }

    bool isValid() override {
        return isAccepted() || (!isTouched() && TextView::isValid()) || (namesHost() && !address.empty());
    }
    void reportError(string& title, string& text) override { reportExpected("ip address", title, text); }
    bool isValidating(EventListener* listener) override {
        if (!lookUp) startLookUp();
        waiting = lookUp ? listener : nullptr;
        return lookUp;
    }
    // The waiting listener is never called: it would send a form that the user has gone on editing.
    void cancelValidation() override {
        waiting = nullptr;
        if (!lookUp) return;
        WSACancelAsyncRequest(std::exchange(lookUp, 0));
        host.clear();
    }

private:
    ITextEdit* createEdit(bool) override { return createIPAddressEdit(); }
    void writeValue() override {
        if (isAccepted())
            TextView::writeValue();
        else
            convertor->parse(value, address);
    }
    void onTextChanged(IEvent*) override {
        if (!isActive()) return;
        setEdited();
        cancelValidation();
    }
    void onFocusLost(IEvent*) {
        if (!isModified() || isValid()) return;
        setState(ChangedInvalid);
        if (!lookUp) startLookUp();
    }

    bool namesHost() { return !host.empty() && widget->getTrimmedText() == host; }

    void startLookUp() {
        const string text = widget->getTrimmedText();
        if (closed || !isTouched() || !mayBeHostName(text) || isAccepted() || namesHost()) return;
        host = text;
        address.clear();
        if (!answerWindow) answerWindow = createNullWindow(answerMessage, on(&IpAddressView::onAnswer));
        lookUp = WSAAsyncGetHostByName(answerWindow->getHandle(), answerMessage, host.c_str(), hostEntry,
                                       sizeof hostEntry);
    }

    void onAnswer(MsgEvent* answer) {
        if (!lookUp || answer->getCode() != lookUp) return; // the answer is for an earlier text
        lookUp = 0;
        if (HIWORD(answer->getValue()) == 0) address = readAddress();
        setState(isValid() ? Changed : ChangedInvalid);
        tell(std::exchange(waiting, nullptr), createEvent());
    }

    string readAddress() {
        const auto* entry = reinterpret_cast<const HOSTENT*>(hostEntry);
        DWORD first = 0;
        if (entry->h_addr_list[0]) std::memcpy(&first, entry->h_addr_list[0], sizeof first);
        const string text = inet_ntoa({first});
        return first && convertor->isValid(text) ? text : string();
    }

    void endLookUps(IEvent*) {
        closed = true;
        cancelValidation();
        if (const Reference<IWindow> leaving = std::exchange(answerWindow, nullptr)) leaving->destroy();
    }

    string host;       // the name that was last looked up
    string address;    // the host's first address, in dotted form; empty while none is known
    HANDLE lookUp = 0; // the running look-up, which writes to hostEntry; or 0
    Reference<EventListener> waiting;
    Reference<IWindow> answerWindow;
    bool closed = false;
    alignas(HOSTENT) char hostEntry[1024];
};

} // namespace

IView* ipAddressView(const string& name, void* value, IConvertor* convertor, unsigned width) {
    return new IpAddressView(name, value, convertor, width);
}
