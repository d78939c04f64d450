/*
 * Plays both parties of an OLE drag, so a test can steer their answers and read back the calls.
 * The source asks a replaceable callback whether a released button means a drop. The target adds a
 * word to one string per call, so a drag reads as "enter over drop ". A helper hangs a picture on
 * the data before the drag starts.
 */
#pragma once

#include <functional>
#include <string>

#include "platform/comobject.h"
#include "platform/drawing/objects.h"
#include "platform/exchange.h"

// Both ends of a drag, which write down what they are told.
template<class Interface> struct Uncounted : Interface {
    HRESULT QueryInterface(const GUID&, void**) override { return E_NOINTERFACE; }
    // The counts are constants and no release destroys anything: these objects belong to the test
    // and must outlive the drag or registration that uses them.
    ULONG AddRef() override { return 2; }
    ULONG Release() override { return 1; }
};

struct Source final : Uncounted<IDropSource> {
    std::function<HRESULT()> complete = [] { return DRAGDROP_S_DROP; }; // asked when the button is released
    std::function<void(DWORD effect)> feedback = [](DWORD) {};

    HRESULT QueryContinueDrag(BOOL escape, DWORD keys) override {
        if (escape) return DRAGDROP_S_CANCEL;
        // Bit 1 is the left button. Escape was looked at first, so it cancels without asking the
        // callback.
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
        // With no answer passed on, the caller's effect stays as it was before the drop.
        return tell("drop ", nullptr);
    }

private:
    HRESULT tell(const char* word, DWORD* answer) {
        told += word;
        if (answer) *answer = effect;
        return S_OK;
    }
};

// The next drag of the data shows 20 by 10 pixels, held at (5, 5): red, but for a clear stripe from x = 10
// to 14.
constexpr std::uint32_t dragImageColor = 0xFF0000;
inline void giveDragImage(IDataObject* data) {
    const auto bitmap = std::make_shared<Bitmap>(std::make_shared<Surface>(20, 10));
    constexpr std::uint32_t clear = 0x0000FF;
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 20; ++x) bitmap->picture->row(y)[x] = x >= 10 && x < 15 ? clear : dragImageColor;
    SHDRAGIMAGE image{{20, 10}, {5, 5}, addObject(bitmap), colorOf(clear)};
    void* helper = nullptr;
    CoCreateInstance(CLSID_DragDropHelper, nullptr, 0, IID_IDragSourceHelper, &helper);
    Held<IDragSourceHelper>::adopt(static_cast<IDragSourceHelper*>(helper))
        ->InitializeFromBitmap(&image, data);
}
