#pragma once

#include "gen/declaration.h"
#include "gen/holders/cenum.h"

class IObject;

// A holder whose single enumeration is made by make(), which may return null for "not yet".
template<class Make> CEnum* holderOf(Make make) {
    struct Holder : CEnum {
        explicit Holder(Make make) : make(make) {}
        IEnum* create() override { return make(); }
        Make make;
    };
    return &declare<Holder>(make);
}

// A holder that makes a new enumeration for each form, by make(IObject*, IObjectPane*). Whoever asks without
// a form gets the enumeration of `plain`, or null if `plain` is null.
template<class Make> CEnum* formHolderOf(CEnum* plain, Make make) {
    struct Holder : CEnum {
        Holder(CEnum* plain, Make make) : plain(plain), make(make) {}
        IEnum* get() override { return plain ? plain->get() : nullptr; }
        IEnum* getFor(void* record, IObjectPane* pane) override {
            return make(static_cast<IObject*>(record), pane);
        }
        CEnum* plain;
        Make make;
    };
    return &declare<Holder>(plain, make);
}
