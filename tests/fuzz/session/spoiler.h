#pragma once

#include "tests/fuzz/session/dice.h"
#include "tests/fuzz/session/dictionary.h"

// Turns what a router says at one path into what none should say. It keeps close to the truth, for what is
// plainly nonsense doesn't get far into the client.
class Spoiler {
public:
    Spoiler(Dice& dice, const Vocabulary& words) : dice(dice), words(words) {}

    void spoil(nv::message& message); // its routing stays
    nv::message inventNotification();

private:
    void spoilOnce(nv::message& message);
    void spoilFields(nv::message& message);
    void spoilField(nv::message& message, unsigned tag);
    void fillAsDeclared(nv::message& message);
    void refuse(nv::message& reply);
    nv::message inventObject();
    void addObjects(nv::message& message);

    unsigned spoiled(unsigned number);
    unsigned long long spoiled(unsigned long long number);
    bool spoiled(bool) { return dice.oneIn(2); }
    IP6Address spoiled(const IP6Address& address);
    string spoiled(const string& text);
    nv::bytes spoiled(const nv::bytes& raw);
    nv::bytes spoiledMessage(const nv::bytes& flat);
    template<class T, class Spoil> vector<T> spoiledList(vector<T> list, Spoil spoilOne);
    template<class T> vector<T> spoiledList(const vector<T>& list);

    Dice& dice;
    const Vocabulary& words;
    int depth = 0; // of inner messages
};
