#pragma once

#include <functional>

#include "platform/types.h"

// Objects that count their references and are asked for their interfaces: what the clipboard, drags and
// hosted controls are made of. The order of the operations is fixed. An object starts with a count of 1, and
// the last Release destroys it.

struct GUID {
    DWORD Data1;
    WORD Data2, Data3;
    BYTE Data4[8];
    friend bool operator==(const GUID&, const GUID&) = default;
};
using _GUID = GUID;
using ULONG = std::uint32_t;

struct IUnknown {
    virtual HRESULT QueryInterface(const GUID& id, void** object) = 0;
    virtual ULONG AddRef() = 0;
    virtual ULONG Release() = 0;

protected:
    ~IUnknown() = default;
};

constexpr HRESULT S_OK = 0, S_FALSE = 1, E_NOTIMPL = HRESULT(0x80004001), E_NOINTERFACE = HRESULT(0x80004002),
                  E_POINTER = HRESULT(0x80004003), E_FAIL = HRESULT(0x80004005),
                  E_UNEXPECTED = HRESULT(0x8000FFFF), E_OUTOFMEMORY = HRESULT(0x8007000E),
                  E_INVALIDARG = HRESULT(0x80070057), REGDB_E_CLASSNOTREG = HRESULT(0x80040154);
constexpr bool SUCCEEDED(HRESULT result) { return result >= 0; }
constexpr bool FAILED(HRESULT result) { return result < 0; }

// Makes an object of a class that this process provides.
HRESULT CoCreateInstance(const GUID& classId, IUnknown* outer, DWORD context, const GUID& interfaceId,
                         void** object);
constexpr DWORD CLSCTX_INPROC_SERVER = 1, CLSCTX_INPROC_HANDLER = 2;

// Registers a class for CoCreateInstance. `make` returns new objects with a count of 1; an empty `make`
// unregisters the class.
void provideClass(const GUID& classId, std::function<IUnknown*()> make);

// Data in one or more formats

using HGLOBAL = HANDLE; // a memory block: exchange.h

struct FORMATETC {
    WORD cfFormat;
    void* ptd; // always null: no data is made for a certain device
    DWORD dwAspect;
    LONG lindex;
    DWORD tymed;
};

struct STGMEDIUM {
    DWORD tymed; // says which field of the union is in use
    union {
        HGLOBAL hGlobal;
        IUnknown* pstm; // a stream or a storage, held by reference
    };
    IUnknown* pUnkForRelease; // when set, this object owns the data, and is released in place of the data
};

constexpr DWORD TYMED_NULL = 0, TYMED_HGLOBAL = 1, TYMED_ISTREAM = 4, TYMED_ISTORAGE = 8,
                DVASPECT_CONTENT = 1, DATADIR_GET = 1;
constexpr HRESULT DV_E_FORMATETC = HRESULT(0x80040064), DV_E_TYMED = HRESULT(0x80040069);

struct IEnumFORMATETC : IUnknown {
    virtual HRESULT Next(ULONG count, FORMATETC* formats, ULONG* fetched) = 0;
    virtual HRESULT Skip(ULONG count) = 0;
    virtual HRESULT Reset() = 0;
    virtual HRESULT Clone(IEnumFORMATETC** copy) = 0;
};

struct IDataObject : IUnknown {
    virtual HRESULT GetData(FORMATETC* format, STGMEDIUM* medium) = 0;
    virtual HRESULT GetDataHere(FORMATETC* format, STGMEDIUM* medium) = 0;
    virtual HRESULT QueryGetData(FORMATETC* format) = 0;
    virtual HRESULT GetCanonicalFormatEtc(FORMATETC* format, FORMATETC* canonical) = 0;
    virtual HRESULT SetData(FORMATETC* format, STGMEDIUM* medium, BOOL release) = 0;
    virtual HRESULT EnumFormatEtc(DWORD direction, IEnumFORMATETC** formats) = 0;
    virtual HRESULT DAdvise(FORMATETC* format, DWORD flags, IUnknown* sink, DWORD* connection) = 0;
    virtual HRESULT DUnadvise(DWORD connection) = 0;
    virtual HRESULT EnumDAdvise(IUnknown** connections) = 0;
};

// Both ends of a drag

struct IDropSource : IUnknown {
    virtual HRESULT QueryContinueDrag(BOOL escape, DWORD keys) = 0;
    virtual HRESULT GiveFeedback(DWORD effect) = 0;
};

struct IDropTarget : IUnknown {
    virtual HRESULT DragEnter(IDataObject* data, DWORD keys, POINT screen, DWORD* effect) = 0;
    virtual HRESULT DragOver(DWORD keys, POINT screen, DWORD* effect) = 0;
    virtual HRESULT DragLeave() = 0;
    virtual HRESULT Drop(IDataObject* data, DWORD keys, POINT screen, DWORD* effect) = 0;
};

struct SHDRAGIMAGE {
    SIZE sizeDragImage;
    POINT ptOffset; // the mouse's position inside the picture
    HBITMAP hbmpDragImage;
    COLORREF crColorKey; // pixels of this colour are transparent
};

struct IDragSourceHelper : IUnknown {
    // Takes ownership of the bitmap.
    virtual HRESULT InitializeFromBitmap(SHDRAGIMAGE* image, IDataObject* data) = 0;
};

struct IDropTargetHelper : IUnknown {
    virtual HRESULT DragEnter(HWND target, IDataObject* data, POINT* screen, DWORD effect) = 0;
    virtual HRESULT DragLeave() = 0;
    virtual HRESULT DragOver(POINT* screen, DWORD effect) = 0;
    virtual HRESULT Drop(IDataObject* data, POINT* screen, DWORD effect) = 0;
};

// A control that is hosted in one of our windows, and the site that hosts it. Wide text has 16-bit units.

struct IOleClientSite : IUnknown {
    virtual HRESULT SaveObject() = 0;
    virtual HRESULT GetMoniker(DWORD assign, DWORD which, IUnknown** moniker) = 0;
    virtual HRESULT GetContainer(IUnknown** container) = 0;
    virtual HRESULT ShowObject() = 0;
    virtual HRESULT OnShowWindow(BOOL shown) = 0;
    virtual HRESULT RequestNewObjectLayout() = 0;
};

struct IOleWindow : IUnknown {
    virtual HRESULT GetWindow(HWND* window) = 0;
    virtual HRESULT ContextSensitiveHelp(BOOL enter) = 0;
};

struct OLEINPLACEFRAMEINFO {
    UINT cb;
    BOOL fMDIApp;
    HWND hwndFrame;
    HANDLE haccel;
    UINT cAccelEntries;
};

struct MSG;

struct IOleInPlaceFrame : IOleWindow {
    virtual HRESULT GetBorder(RECT* border) = 0;
    virtual HRESULT RequestBorderSpace(const RECT* widths) = 0;
    virtual HRESULT SetBorderSpace(const RECT* widths) = 0;
    virtual HRESULT SetActiveObject(IUnknown* object, const char16_t* name) = 0;
    virtual HRESULT InsertMenus(HMENU menu, LONG* widths) = 0;
    virtual HRESULT SetMenu(HMENU menu, HANDLE descriptor, HWND object) = 0;
    virtual HRESULT RemoveMenus(HMENU menu) = 0;
    virtual HRESULT SetStatusText(const char16_t* text) = 0;
    virtual HRESULT EnableModeless(BOOL enable) = 0;
    virtual HRESULT TranslateAccelerator(MSG* message, WORD id) = 0;
};

struct IOleInPlaceSite : IOleWindow {
    virtual HRESULT CanInPlaceActivate() = 0;
    virtual HRESULT OnInPlaceActivate() = 0;
    virtual HRESULT OnUIActivate() = 0;
    virtual HRESULT GetWindowContext(IOleInPlaceFrame** frame, IUnknown** document, RECT* position,
                                     RECT* clip, OLEINPLACEFRAMEINFO* info) = 0;
    virtual HRESULT Scroll(SIZE extent) = 0;
    virtual HRESULT OnUIDeactivate(BOOL undoable) = 0;
    virtual HRESULT OnInPlaceDeactivate() = 0;
    virtual HRESULT DiscardUndoState() = 0;
    virtual HRESULT DeactivateAndUndo() = 0;
    virtual HRESULT OnPosRectChange(const RECT* position) = 0;
};

struct IOleObject : IUnknown {
    virtual HRESULT SetClientSite(IOleClientSite* site) = 0;
    virtual HRESULT DoVerb(LONG verb, MSG* message, IOleClientSite* site, LONG lindex, HWND parent,
                           const RECT* position) = 0;
    virtual HRESULT GetMiscStatus(DWORD aspect, DWORD* status) = 0;
};

struct IOleInPlaceObject : IOleWindow {};

constexpr LONG OLEIVERB_INPLACEACTIVATE = -4;
constexpr DWORD OLEMISC_SETCLIENTSITEFIRST = 0x20000;

// Identifiers

constexpr GUID systemInterface(DWORD number) { return {number, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}}; }
constexpr GUID IID_IUnknown = systemInterface(0), IID_IEnumFORMATETC = systemInterface(0x103),
               IID_IDataObject = systemInterface(0x10E), IID_IDropSource = systemInterface(0x121),
               IID_IDropTarget = systemInterface(0x122), IID_IOleObject = systemInterface(0x112),
               IID_IOleInPlaceObject = systemInterface(0x113), IID_IOleInPlaceFrame = systemInterface(0x116),
               IID_IOleClientSite = systemInterface(0x118), IID_IOleInPlaceSite = systemInterface(0x119);
constexpr GUID
    CLSID_DragDropHelper = {0x4657278A, 0x411B, 0x11D2, {0x83, 0x9A, 0, 0xC0, 0x4F, 0xD9, 0x18, 0xD0}},
    IID_IDropTargetHelper = {0x4657278B, 0x411B, 0x11D2, {0x83, 0x9A, 0, 0xC0, 0x4F, 0xD9, 0x18, 0xD0}},
    IID_IDragSourceHelper = {0xDE5BF786, 0x477A, 0x11D2, {0x83, 0x9D, 0, 0xC0, 0x4F, 0xD9, 0x18, 0xD0}};
