#pragma once

#include "api/container/iobjectmap.h"
#include "api/object/iobject.h"
#include "base/numberpair.h"
#include "demo/sample.h"

// A kind of router object for the tests of table panes, written by hand.
namespace hosts {

// As the router has it
constexpr sample::Text name{1}, password{7};
constexpr sample::Number load{2}, zone{3}, kind{4};
constexpr sample::Address address{5}, mask{6};
constexpr sample::Numbers signal{8};

// As the client has it. Its window is an empty frame with the title "Host" and its name.
class Host : public IObject {
public:
    static void* make(const nv::message& message);
    template<unsigned kind> static void* makeOfKind(const nv::message& message) {
        auto* host = static_cast<Host*>(make(message));
        host->kind = kind;
        return host;
    }
    static inline Reference<Host> lastOpened;

    IPacker* getPacker() override;
    IBase* createWindow() override;
    using IObject::createWindow;
    string toString() override { return name; }
    bool canRemove() override { return !dynamic; }

    string name, comment, password;
    unsigned load = 0, zone = 0, kind = 0;
    NumberPair network{};
    vector<unsigned> signal;
    bool enabled = true, dynamic = false;
};

template<class T> member field(T Host::*which) {
    const Host sample;
    return memberOf(&sample, sample.*which);
}

} // namespace hosts
