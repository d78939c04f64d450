#pragma once

#include <functional>
#include <string>

#include "platform/exchange.h"

// Both ends of a drag, which write down what they are told.
template<class Interface> struct Uncounted : Interface {
    HRESULT QueryInterface(const GUID&, void**) override { return E_NOINTERFACE; }
    ULONG AddRef() override { return 2; }
    ULONG Release() override { return 1; }
};

struct Source final : Uncounted<IDropSource> {
    std::function<HRESULT()> complete = [] { return DRAGDROP_S_DROP; }; // asked when the button is released
    std::function<void(DWORD effect)> feedback = [](DWORD) {};

    HRESULT QueryContinueDrag(BOOL escape, DWORD keys) override {
        if (escape) return DRAGDROP_S_CANCEL;
        return keys & 1 ? S_OK : complete();
    }
    HRESULT GiveFeedback(DWORD effect) override {
        feedback(effect);
        return DRAGDROP_S_USEDEFAULTCURSORS;
    }
};

struct Target final : Uncounted<IDropTarget> {
    explicit Target(DWORD effect = DROPEFFECT_COPY) : effect(effect) {}
    DWORD effect;
    std::string told;
    std::function<void(IDataObject*)> take = [](IDataObject*) {};

    HRESULT DragEnter(IDataObject*, DWORD, POINT, DWORD* answer) override { return tell("enter ", answer); }
    HRESULT DragOver(DWORD, POINT, DWORD* answer) override { return tell("over ", answer); }
    HRESULT DragLeave() override { return tell("leave ", nullptr); }
    HRESULT Drop(IDataObject* data, DWORD, POINT, DWORD*) override {
        take(data);
        return tell("drop ", nullptr);
    }

private:
    HRESULT tell(const char* word, DWORD* answer) {
        told += word;
        if (answer) *answer = effect;
        return S_OK;
    }
};
