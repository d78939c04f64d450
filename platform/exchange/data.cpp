/*
 * Translates between data objects, memory blocks and the strings that are exchanged with other
 * programs. On the way out, Listener picks the object of the clipboard or the drag, and contentOf
 * turns its block into a string. On the way in, foreignData wraps a reader in a ReadOnlyData,
 * which fetches the string when asked and lays it out as a block. In these strings a file list is
 * a row of paths, each with its NUL.
 */
#include "platform/exchange/data.h"

#include <algorithm>
#include <cstring>

#include "platform/codepage.h"
#include "platform/display.h"

FORMATETC inBlock(UINT format) {
    // The index -1 asks for the whole content, not for a single page.
    return {static_cast<WORD>(format), nullptr, DVASPECT_CONTENT, -1, TYMED_HGLOBAL};
}

// Contents and formats

UINT formatOf(Content content) { return content == Content::text ? CF_TEXT : CF_HDROP; }

// The result has text before files, whatever order the object itself prefers. A null object offers
// nothing.
std::vector<Content> contentsOf(IDataObject* data) {
    std::vector<Content> contents;
    for (Content content : {Content::text, Content::files}) {
        FORMATETC format = inBlock(formatOf(content));
        if (data && data->QueryGetData(&format) == S_OK) contents.push_back(content);
    }
    return contents;
}

static std::string readBlock(Content content, HGLOBAL block) {
    if (content == Content::text) {
        auto* text = static_cast<const char*>(GlobalLock(block));
        // The block may come without a NUL, so its size limits the search.
        return text ? std::string(text, strnlen(text, GlobalSize(block))) : std::string();
    }
    std::string paths;
    for (UINT i = 0, count = DragQueryFileA(block, 0xFFFFFFFF, nullptr, 0); i < count; ++i) {
        // The extra byte makes room for the NUL, without which the path would be cut: "/a" has
        // length 2 and needs 3 bytes.
        std::string path(DragQueryFileA(block, i, nullptr, 0) + 1, '\0');
        DragQueryFileA(block, i, path.data(), static_cast<UINT>(path.size()));
        paths += path; // with its NUL
    }
    return paths;
}

std::optional<std::string> contentOf(IDataObject* data, Content content) {
    FORMATETC format = inBlock(formatOf(content));
    STGMEDIUM medium{};
    // No value means that there is no such data. An empty string means that the data is there but
    // has no bytes.
    if (!data || data->GetData(&format, &medium) != S_OK) return {};
    std::string bytes = readBlock(content, medium.hGlobal);
    // The string is a copy by now, so the block may go.
    ReleaseStgMedium(&medium);
    return bytes;
}

static HGLOBAL blockOf(const std::string& bytes) {
    HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    if (block) std::memcpy(GlobalLock(block), bytes.data(), bytes.size());
    return block;
}

// Text is cut at its first NUL and then gets exactly one: "ab" becomes 3 bytes. Without a NUL,
// find returns npos and substr keeps everything.
HGLOBAL markedBlockFrom(const std::string& text) { return blockOf(text.substr(0, text.find('\0')) + '\0'); }

HGLOBAL blockFrom(Content content, const std::string& data) {
    if (content == Content::text) {
        std::string text = data;
        // Plain CF_TEXT gets a question mark in place of the internal mark, which only
        // CF_MARKEDTEXT keeps.
        std::ranges::replace(text, missingLetter, '?');
        return markedBlockFrom(text);
    }
    const DROPFILES header{sizeof(DROPFILES), {}, false, false};
    // The paths start right behind the header, as pFiles says. The last NUL ends the list: for the
    // single path "/a" the block has 20 + 3 + 1 = 24 bytes.
    return blockOf(std::string(reinterpret_cast<const char*>(&header), sizeof header) + data + '\0');
}

// The copy is the caller's to free, and the original is left alone. A handle without a block gives
// 0.
HGLOBAL copyOf(HGLOBAL block) {
    auto* bytes = static_cast<const char*>(GlobalLock(block));
    return bytes ? blockOf(std::string(bytes, GlobalSize(block))) : 0;
}

// Objects

namespace {

class FormatList final : public ComObject<IEnumFORMATETC> {
public:
    FormatList(std::vector<FORMATETC> formats, std::size_t next)
        : ComObject(IID_IEnumFORMATETC), formats(std::move(formats)), next(next) {}

    HRESULT Next(ULONG count, FORMATETC* wanted, ULONG* fetched) override {
        // Whoever asks for several formats must take the count, or could not tell how many were
        // filled in.
        if (!count || (count > 1 && !fetched)) return S_FALSE;
        // With three formats and next at 2, a request for two copies one and returns S_FALSE.
        const auto given = static_cast<ULONG>(std::min<std::size_t>(count, formats.size() - next));
        std::copy_n(formats.begin() + std::ptrdiff_t(next), given, wanted);
        next += given;
        if (fetched) *fetched = given;
        return given == count ? S_OK : S_FALSE;
    }
    HRESULT Skip(ULONG count) override {
        // Comparing with what remains avoids an overflow in next + count. A skip that is too long
        // leaves the position unchanged.
        if (count > formats.size() - next) return S_FALSE;
        next += count;
        return S_OK;
    }
    HRESULT Reset() override {
        next = 0;
        return S_OK;
    }
    // The copy starts at the present position, and from there the two advance separately.
    HRESULT Clone(IEnumFORMATETC** copy) override {
        if (!copy) return E_POINTER;
        *copy = new FormatList(formats, next);
        return S_OK;
    }

private:
    const std::vector<FORMATETC> formats;
    // Never more than formats.size(), so the subtractions above can't wrap below zero.
    std::size_t next;
};

// Offers a fixed list of formats but makes a block anew for each request, so a format on offer can
// still fail with E_FAIL when its data can't be had.
class ReadOnlyData final : public ComObject<IDataObject> {
public:
    ReadOnlyData(std::vector<UINT> formats, BlockMaker make)
        : ComObject(IID_IDataObject), formats(std::move(formats)), make(std::move(make)) {}

    HRESULT GetData(FORMATETC* format, STGMEDIUM* medium) override {
        // S_OK is zero, so only a refusal returns here, and the maker sees no format outside the
        // list.
        if (HRESULT refused = QueryGetData(format)) return refused;
        // This block passes to the receiver. The medium names no object for its release, so
        // ReleaseStgMedium frees the block.
        HGLOBAL block = make(format->cfFormat);
        if (!block) return E_FAIL;
        *medium = {TYMED_HGLOBAL, {block}, nullptr};
        return S_OK;
    }
    HRESULT QueryGetData(FORMATETC* format) override {
        if (std::find(formats.begin(), formats.end(), format->cfFormat) == formats.end())
            return DV_E_FORMATETC;
        // tymed is a set of bits: a caller may accept several kinds of medium, as long as a memory
        // block is among them.
        return format->tymed & TYMED_HGLOBAL ? S_OK : DV_E_TYMED;
    }
    HRESULT EnumFormatEtc(DWORD direction, IEnumFORMATETC** list) override {
        if (direction != DATADIR_GET) return E_NOTIMPL;
        if (!list) return E_POINTER;
        std::vector<FORMATETC> described;
        std::ranges::transform(formats, std::back_inserter(described), inBlock);
        *list = listFormats(described);
        return S_OK;
    }
    HRESULT GetDataHere(FORMATETC*, STGMEDIUM*) override { return E_NOTIMPL; }
    HRESULT GetCanonicalFormatEtc(FORMATETC*, FORMATETC*) override { return E_NOTIMPL; }
    HRESULT SetData(FORMATETC*, STGMEDIUM*, BOOL) override { return E_NOTIMPL; }
    HRESULT DAdvise(FORMATETC*, DWORD, IUnknown*, DWORD*) override { return E_NOTIMPL; }
    HRESULT DUnadvise(DWORD) override { return E_NOTIMPL; }
    HRESULT EnumDAdvise(IUnknown**) override { return E_NOTIMPL; }

private:
    const std::vector<UINT> formats;
    const BlockMaker make;
};

} // namespace

IEnumFORMATETC* listFormats(std::span<const FORMATETC> formats) {
    // The formats are copied, so the caller's array need not outlive the list.
    return new FormatList({formats.begin(), formats.end()}, 0);
}

IDataObject* readOnlyData(std::vector<UINT> formats, BlockMaker make) {
    return new ReadOnlyData(std::move(formats), std::move(make));
}

IDataObject* foreignData(const std::vector<Content>& offered, Reader read) {
    std::vector<UINT> formats;
    for (Content content : offered) formats.push_back(formatOf(content));
    // Each request reads from the other program again; nothing is kept between requests.
    return readOnlyData(formats, [read = std::move(read)](UINT format) -> HGLOBAL {
        // GetData lets only offered formats through, and these come from formatOf, so whatever
        // isn't text is the file list.
        const Content content = format == CF_TEXT ? Content::text : Content::files;
        auto data = read(content);
        return data ? blockFrom(content, *data) : 0;
    });
}

// Other programs

namespace {

// Lets other programs read our data as it is at the moment of the request. News of a drag is only
// passed on to hearOfDrag, which posts it for later handling.
class Listener final : public ExchangeListener {
public:
    std::vector<Content> offered(Place place) override { return contentsOf(dataIn(place).get()); }
    std::optional<std::string> read(Place place, Content content) override {
        return contentOf(dataIn(place).get(), content);
    }
    void clipboardTaken() override { forgetClipboard(); }

    void dragAnswered() override { hearOfDrag(DragNews::answered); }
    void dragMoved(POINT screen, DWORD allowed) override { hearOfDrag(DragNews::moved, screen, allowed); }
    void dragDropped() override { hearOfDrag(DragNews::dropped); }
    void dragLeft() override { hearOfDrag(DragNews::left); }

private:
    // The returned reference keeps the object alive while it is read, even if the clipboard or the
    // drag lets go of it meanwhile. It may be null, which contentsOf and contentOf accept.
    static Held<IDataObject> dataIn(Place place) {
        return place == clipboard ? offeredOnClipboard() : offeredByDrag();
    }
};

} // namespace

OtherPrograms& otherPrograms() {
    static auto* listener = new Listener; // the display may outlive every static object
    OtherPrograms& others = display().otherPrograms();
    // Set at each call, so that no caller can reach the other programs before they have a way to
    // read our data.
    others.setListener(listener);
    return others;
}
