/*
 * Keeps data in several formats for the clipboard or for drag and drop, and offers helpers that
 * read and write such data as blocks of bytes. The data object owns a list of entries, each a
 * format with its medium: SetData adds or replaces them, GetData hands out copies. Two private
 * formats carry the window handles of source and target, from which isLocalCopy tells whether data
 * returns to the window it came from.
 */
#include "wtk/exchange/dataobject.h"

#include <cstring>

#include "base/log.h"
#include "base/reference.h"
#include "base/vector.h"
#include "platform/exchange.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/window/iwindow.h"

static HGLOBAL createBlock(const void* bytes, std::size_t size) {
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE | GMEM_ZEROINIT | GMEM_SHARE, size);
    // With a size of 0 nothing is read, so `bytes` may then be null.
    if (block && size) std::memcpy(GlobalLock(block), bytes, size);
    return block;
}

// Copies a medium. A stream, a storage or a medium with its own releaser is shared by one more reference; a
// block of memory is duplicated.
static bool copyMedium(const STGMEDIUM& from, STGMEDIUM& to) {
    STGMEDIUM copy = from;
    if (from.pUnkForRelease) {
        from.pUnkForRelease->AddRef();
    } else if (from.tymed == TYMED_ISTREAM || from.tymed == TYMED_ISTORAGE) {
        // Streams and storages share a union in STGMEDIUM, and AddRef has the same place in both
        // interfaces, so this call serves either.
        from.pstm->AddRef();
    } else {
        // A medium of another kind, such as a file or a bitmap, has no bytes here, and the copy
        // fails. `to` is written only after success.
        const void* bytes = from.tymed == TYMED_HGLOBAL ? GlobalLock(from.hGlobal) : nullptr;
        copy.hGlobal = bytes ? createBlock(bytes, GlobalSize(from.hGlobal)) : 0;
        if (!copy.hGlobal) return false;
    }
    to = copy;
    return true;
}

namespace {

class DataObject final : public ComObject<IDataObject> {
public:
    explicit DataObject(ICopyHooks* hooks) : ComObject(IID_IDataObject), hooks(hooks) {}
    ~DataObject() override {
        AddRef(); // the hooks may take and drop a reference, which must not delete this object again
        // The hooks are told while the media still exist, so this must come before the loop that
        // releases them. An object that was never filled tells them nothing.
        if (hooks && !entries.empty()) hooks->dataReleased(this);
        for (Entry& entry : entries) ReleaseStgMedium(&entry.medium);
    }

    HRESULT GetData(FORMATETC* format, STGMEDIUM* medium) override {
        // Refusals are nonzero and S_OK is 0. Past this line an entry is sure to exist, so the
        // result of `find` needs no check.
        if (const HRESULT refused = QueryGetData(format)) return refused;
        return copyMedium(find(*format)->medium, *medium) ? S_OK : E_OUTOFMEMORY;
    }
    HRESULT QueryGetData(FORMATETC* format) override {
        const Entry* entry = find(*format);
        if (!entry) return E_NOTIMPL;
        // The caller must accept the stored kind of medium. With TYMED_HGLOBAL (1) stored, a wish
        // for 1 or 4 (5) leaves 1 & ~5 = 0 and is granted, while a wish for TYMED_ISTREAM (4)
        // alone leaves 1 and is refused.
        return entry->format.tymed & ~format->tymed ? DV_E_TYMED : S_OK;
    }
    // New data for a format that is there already keeps that format's place in the order.
    HRESULT SetData(FORMATETC* format, STGMEDIUM* medium, BOOL release) override {
        // With `release` set, the object takes over the caller's medium, which the caller must no
        // longer free. Otherwise it stores a copy, and a failed copy leaves the entries as they
        // were.
        STGMEDIUM taken = *medium;
        if (!release && !copyMedium(*medium, taken)) return E_NOTIMPL;
        if (Entry* entry = find(*format)) {
            ReleaseStgMedium(&entry->medium);
            entry->medium = taken;
        } else {
            entries.push_back({*format, taken});
        }
        return S_OK;
    }
    HRESULT EnumFormatEtc(DWORD direction, IEnumFORMATETC** list) override {
        if (direction != DATADIR_GET) return E_NOTIMPL;
        if (!list) return E_POINTER;
        vector<FORMATETC> formats;
        // Formats are listed in the order they were first set. That matters because receivers
        // commonly take the first one they understand.
        for (const Entry& entry : entries) formats.push_back(entry.format);
        *list = listFormats({formats.begin(), formats.end()});
        return S_OK;
    }

    HRESULT GetDataHere(FORMATETC*, STGMEDIUM*) override { return E_NOTIMPL; }
    HRESULT GetCanonicalFormatEtc(FORMATETC*, FORMATETC*) override { return E_NOTIMPL; }
    HRESULT DAdvise(FORMATETC*, DWORD, IUnknown*, DWORD*) override { return E_NOTIMPL; }
    HRESULT DUnadvise(DWORD) override { return E_NOTIMPL; }
    HRESULT EnumDAdvise(IUnknown**) override { return E_NOTIMPL; }

private:
    struct Entry {
        FORMATETC format;
        STGMEDIUM medium;
    };

    // The kind of medium isn't compared, so that QueryGetData can tell a wrong medium from an
    // unknown format.
    Entry* find(const FORMATETC& wanted) {
        for (Entry& entry : entries) {
            const FORMATETC& format = entry.format;
            if (format.cfFormat == wanted.cfFormat && format.dwAspect == wanted.dwAspect &&
                format.lindex == wanted.lindex)
                return &entry;
        }
        return nullptr;
    }

    const Reference<ICopyHooks> hooks;
    vector<Entry> entries;
};

} // namespace

IDataObject* createDataObject(ICopyHooks* hooks) { return new DataObject(hooks); }

// Blocks of bytes

bool hasData(IDataObject* data, unsigned format) {
    FORMATETC wanted = inBlock(format);
    return data->QueryGetData(&wanted) == S_OK;
}

// On success the caller owns the medium and must free it with ReleaseStgMedium.
bool getData(IDataObject* data, unsigned format, STGMEDIUM* medium) {
    FORMATETC wanted = inBlock(format);
    return data->GetData(&wanted, medium) == S_OK;
}

bool getData(IDataObject* data, unsigned format, void* buffer, unsigned size) {
    STGMEDIUM medium{};
    if (!getData(data, format, &medium)) return false;
    // Windows may round a block up, so a larger one is accepted and only its first `size` bytes
    // are read. A smaller one leaves the buffer untouched.
    const bool enough = medium.tymed == TYMED_HGLOBAL && GlobalSize(medium.hGlobal) >= size;
    if (enough) std::memcpy(buffer, GlobalLock(medium.hGlobal), size);
    ReleaseStgMedium(&medium);
    return enough;
}

bool setData(IDataObject* data, unsigned format, const void* bytes, unsigned size) {
    const HGLOBAL block = createBlock(bytes, size);
    if (!block) return false;
    FORMATETC description = inBlock(format);
    STGMEDIUM medium{TYMED_HGLOBAL, {block}, nullptr};
    // Success hands the block to the data object; after a failure it still belongs to this
    // function and is freed below.
    if (SUCCEEDED(data->SetData(&description, &medium, true))) return true;
    cout << "SetData failed" << endl;
    GlobalFree(block);
    return false;
}

void setDropEffect(IDataObject* data, DWORD effect) {
    static const UINT format = RegisterClipboardFormatA("Preferred DropEffect");
    setData(data, format, &effect, sizeof effect);
}

// Where data comes from and goes

static UINT getSourceFormat() {
    // Windows gives the same number to the same name in every program, so another running instance
    // can read this format too.
    static const UINT format = RegisterClipboardFormatA("Gradek DataSource");
    return format;
}

static UINT getTargetFormat() {
    static const UINT format = RegisterClipboardFormatA("Gradek DataTarget");
    return format;
}

// Returns 0 for an object that isn't a window or has not been realized yet.
HWND getWindowHandle(IBase* object) {
    auto* window = castTo<IWindow>(object);
    return window && window->isRealized() ? window->getHandle() : 0;
}

static bool setWindow(IDataObject* data, UINT format, IBase* object) {
    const HWND handle = getWindowHandle(object);
    return setData(data, format, &handle, sizeof handle);
}

bool addSource(IDataObject* data, IBase* window) { return setWindow(data, getSourceFormat(), window); }

bool addTarget(IDataObject* data, IBase* window) { return setWindow(data, getTargetFormat(), window); }

bool isLocalCopy(IDataObject* data) {
    HWND source = 0, target = 0;
    // A handle of 0 means that no window was known, so two zeros don't count as the same window.
    return getData(data, getSourceFormat(), &source, sizeof source) &&
           getData(data, getTargetFormat(), &target, sizeof target) && source && source == target;
}

void dumpFormats(IDataObject* data) {
    IEnumFORMATETC* listed = nullptr;
    if (FAILED(data->EnumFormatEtc(DATADIR_GET, &listed))) return;
    const auto formats = Held<IEnumFORMATETC>::adopt(listed);
    FORMATETC format;
    while (formats->Next(1, &format, nullptr) == S_OK) {
        // Predefined formats have no registered name and leave this empty; CF_TEXT, for instance,
        // shows only its number, 1.
        char name[128] = "";
        GetClipboardFormatNameA(format.cfFormat, name, sizeof name);
        cout << "clipformat=" << name << " (" << unsigned(format.cfFormat) << "), medium=" << hex
             << format.tymed << dec << ", lindex=" << format.lindex << ", aspect=" << format.dwAspect << endl;
    }
}

void* createCOMObject(GUID classId, GUID interfaceId) {
    // Remains null if the class can't be created, which is how callers notice the failure.
    // Otherwise the caller owns the reference.
    void* object = nullptr;
    CoCreateInstance(classId, nullptr, CLSCTX_INPROC_SERVER | CLSCTX_INPROC_HANDLER, interfaceId, &object);
    return object;
}
