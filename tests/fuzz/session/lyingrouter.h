#pragma once

#include <deque>

#include "api/routing/proxy.h"
#include "demo/router.h"
#include "tests/fuzz/session/dice.h"
#include "tests/fuzz/session/dictionary.h"

// Stands between the client and the demo router, and spoils, holds back, repeats and invents what that says.
// Nothing reaches the client but in `talk`, `notify` and `flood`.
class LyingRouter : public IProxy {
public:
    LyingRouter(DemoRouter& honest, Dictionary& dictionary);

    void send(nv::message& request) override;

    bool talk(Dice& dice); // false: the two have more to say
    void changeMood(Dice& dice);
    void becomeHonest(); // and says at last what it has kept back
    void hangUp() { link->isOpen = false; }
    void notify(Dice& dice);
    void flood(Dice& dice); // with one notification, until it is sure that the client doesn't grow by it

private:
    struct Mood { // one message in so many; 0: none
        unsigned spoils = 0, delays = 0, repeats = 0, withholds = 0;
    };
    struct Listener {
        vector<unsigned> address;
        Path path;
    };
    class Link;

    void pass(nv::message message, Dice& dice);
    void deliver(const nv::message& message);
    Vocabulary& wordsFor(const nv::message& answer);
    Listener pickListener(Dice& dice) const;
    nv::message inventNotification(const Listener& listener, Dice& dice);

    DemoRouter& honest;
    Dictionary& dictionary;
    const Reference<Session> link;
    Mood mood;
    unsigned uptime = 0; // the last one seen

    std::deque<nv::message> requests, answers, withheld;
    std::vector<Listener> listeners;                          // all who have asked, the latest last
    std::map<std::pair<unsigned, unsigned>, Path> askedPaths; // by the handler's and the request's number
};
