#pragma once

#include "base/eventlistener.h"
#include "base/string.h"

class IMessageEvent;

constexpr unsigned sensitivePolicy = 0x4000; // one of the user's rights (getPolicy): to see passwords

// Whether the login, or the fetching or saving of preferences, went well.
class LoginEvent : public IEvent {
public:
    explicit LoginEvent(bool good) : good(good) {}
    virtual bool isGood() const { return good; }

private:
    bool good;
};

// The client's one login to the router, and the user's preferences, which the router keeps. Success is
// reported only when the router has told all that menus need to know of it (the variables at the end of this
// file). The password is sent only to routers too old for a challenge, and it is never logged.
class Login : public virtual IBase {
public:
    virtual void login(const string& user, const string& password, EventListener* listener);
    virtual void loadPreferences(EventListener* listener);

    // Saves the client's settings on the router, unless the run option "persist" is "0". If the router's copy
    // could not be fetched before, saving might overwrite settings that the client has never seen: so the
    // copy is asked for once more, and replaced only if the router refuses again. The listener is told when
    // they are on their way, or can't be saved.
    virtual void savePreferences(EventListener* listener = nullptr);

    virtual string getUser() { return user; }
    virtual string getPassword() { return password; }
    virtual unsigned getPolicy() { return policy; } // a bit for each right of the user
    virtual string getBoardArch();
    virtual bool hasDefaultConfiguration() { return defaultConfiguration; }
    virtual string getManualAddress() { return manualAddress; }
    virtual void setPassword(const string& newPassword) { password = newPassword; }

private:
    void onChallenge(IMessageEvent* event);
    void onLoginReply(IMessageEvent* event);
    void onCapsReply(IMessageEvent* event);
    void onPreferences(IMessageEvent* event);
    void onLastPreferences(IMessageEvent* event);
    void requestPreferences(void (Login::*reply)(IMessageEvent*), unsigned timeout);
    void sendPreferences();

    string user, password;
    unsigned policy = 0;
    bool defaultConfiguration = false;
    bool loggedIn = false;
    bool preferencesKnown = false; // the router's copy was fetched, so the client may replace it
    string manualAddress;
    Reference<EventListener> resultListener, preferencesListener, savedListener;
};

Login* getLogin();

// What the router has said of itself; empty before the login.
extern string boardArch;   // its architecture: "x86", "mipsbe"
extern string boardName;   // its board
extern string daughter;    // its board's extension card
extern string boardFamily; // its board's family (boards.h)
extern unsigned qsCaps;    // the modes that Quick Set can offer: bit 0 station, bit 1 access point
