/*
 * Holds what this process has copied, and answers each read from our blocks, our data object or
 * another program. Blocks are set between opening and closing, after EmptyClipboard has made the
 * clipboard ours, and other programs are told at the close. A data object is instead announced
 * first and stored only if that succeeds. Other programs get our content through
 * offeredOnClipboard, which makes blocks look like a data object, and forgetClipboard drops it
 * when one of them takes over.
 */
#include <algorithm>
#include <map>
#include <utility>

#include "platform/codepage.h"
#include "platform/exchange/data.h"
#include "platform/testing.h"

namespace {

constexpr DWORD ERROR_CLIPBOARD_NOT_OPEN = 1418;

using Blocks = std::map<UINT, HGLOBAL>;

// The clipboard holds either our data, as blocks or as a data object, or another program's data.
struct Clipboard {
    bool ours = false, changed = false; // changed: other programs have not yet been told of the new data
    // Raised by each replace, also when another program takes over. It is only compared for
    // equality, so it may wrap round.
    unsigned changes = 0;
    Blocks blocks;
    Held<IDataObject> data;

    bool open = false;
    HWND openedBy = 0;
    Blocks given; // blocks made for GetClipboardData; they live until the clipboard is closed
};

Clipboard& clipboard() {
    static auto* only = new Clipboard;
    return *only;
}

void freeAll(Blocks& blocks) {
    // The map is emptied before the first block is freed, so it never holds a freed handle.
    for (auto& [format, block] : std::exchange(blocks, {})) GlobalFree(block);
}

// The old content is released last: releasing a data object runs its owner's code, which may use the
// clipboard again.
void replace(bool ours, IDataObject* data) {
    Clipboard& now = clipboard();
    // Old blocks and old object are both moved out before anything is released, so code that runs
    // during the release already finds the new content.
    Blocks oldBlocks = std::exchange(now.blocks, {});
    const Held oldData = std::exchange(now.data, Held(data));
    now.ours = ours;
    now.changes++;
    freeAll(oldBlocks);
}

bool isOpen() {
    if (!clipboard().open) SetLastError(ERROR_CLIPBOARD_NOT_OPEN);
    return clipboard().open;
}

Held<IDataObject> blocksAsData() {
    std::vector<UINT> formats;
    for (auto& [format, block] : clipboard().blocks) formats.push_back(format);
    // The object may outlive the blocks that it describes. So each request looks the format up
    // again and hands out a copy, or 0 if the format is gone.
    return Held<IDataObject>::adopt(readOnlyData(formats, [](UINT format) {
        auto& blocks = clipboard().blocks;
        return blocks.contains(format) ? copyOf(blocks[format]) : 0;
    }));
}

} // namespace

BOOL OpenClipboard(HWND window) {
    if (testdesk::takeFailure("OpenClipboard")) return false;
    Clipboard& now = clipboard();
    // The same window may open it again. Openings are not counted, so a single close ends them
    // all.
    if (now.open && now.openedBy != window) {
        SetLastError(ERROR_ACCESS_DENIED);
        return false;
    }
    now.open = true;
    now.openedBy = window;
    return true;
}

BOOL CloseClipboard() {
    if (!isOpen()) return false;
    Clipboard& now = clipboard();
    now.open = false;
    freeAll(now.given);
    // One announcement covers all formats set during this opening, and a clipboard that was only
    // read is not announced.
    if (std::exchange(now.changed, false)) otherPrograms().takeClipboard(otherPrograms().getTime());
    return true;
}

BOOL EmptyClipboard() {
    if (!isOpen()) return false;
    clipboard().changed = true;
    replace(true, nullptr);
    return true;
}

HANDLE SetClipboardData(UINT format, HGLOBAL block) {
    // GlobalLock serves as a test that the block exists. When this function returns 0, the block
    // still belongs to the caller.
    if (!isOpen() || !GlobalLock(block)) return 0;
    Clipboard& now = clipboard();
    if (!now.ours || now.data) {
        SetLastError(ERROR_ACCESS_DENIED); // the caller must call EmptyClipboard first
        return 0;
    }
    HGLOBAL& place = now.blocks[format];
    // Setting the same block again must not free it, since it stays in use.
    if (place && place != block) GlobalFree(place);
    now.changed = true;
    return place = block;
}

HANDLE GetClipboardData(UINT format) {
    if (!isOpen()) return 0;
    Clipboard& now = clipboard();
    if (format == CF_MARKEDTEXT && now.ours) format = CF_TEXT; // text that we copied has nothing to mark
    if (auto own = now.blocks.find(format); own != now.blocks.end()) return own->second;
    // Asking again before the close returns the same block, so addresses that the caller already
    // has stay valid.
    if (auto known = now.given.find(format); known != now.given.end()) return known->second;

    HGLOBAL block = 0;
    // Our own reference keeps the object alive even if its GetData replaces the clipboard's
    // content.
    if (const Held data = now.data) {
        FORMATETC wanted = inBlock(format);
        STGMEDIUM medium{};
        if (data->GetData(&wanted, &medium) == S_OK) {
            // The medium may be released by its own object, so the clipboard keeps a copy whose
            // lifetime it controls.
            block = copyOf(medium.hGlobal);
            ReleaseStgMedium(&medium);
        }
    } else if (format == CF_MARKEDTEXT) {
        if (auto text = otherPrograms().readClipboard(Content::text)) block = markedBlockFrom(*text);
    } else if (!now.ours) {
        for (Content content : {Content::text, Content::files})
            if (formatOf(content) == format)
                if (auto data = otherPrograms().readClipboard(content)) block = blockFrom(content, *data);
    }
    // A failed read is not remembered, so the next call tries again.
    if (block) now.given[format] = block;
    return block;
}

BOOL IsClipboardFormatAvailable(UINT format) {
    Clipboard& now = clipboard();
    // Only asks what is on offer, and fetches no data.
    if (const Held data = now.data) {
        FORMATETC wanted = inBlock(format);
        return data->QueryGetData(&wanted) == S_OK;
    }
    if (now.ours) return now.blocks.contains(format);
    auto offered = otherPrograms().clipboard();
    return std::any_of(offered.begin(), offered.end(),
                       [&](Content content) { return formatOf(content) == format; });
}

// Data objects

HRESULT OleSetClipboard(IDataObject* data) {
    return setClipboardSince(getCopyMoment(), data) ? S_OK : CLIPBRD_E_CANT_OPEN;
}

CopyMoment getCopyMoment() { return {clipboard().changes, otherPrograms().getTime()}; }

// If the moment was noted at change 7 and EmptyClipboard has since made it 8, this fails without
// asking the display. Copies made elsewhere are found by takeClipboard, from the time. On failure
// the present content stays as it was.
bool setClipboardSince(const CopyMoment& copied, IDataObject* data) {
    if (clipboard().open || clipboard().changes != copied.changes) return false;
    if (!otherPrograms().takeClipboard(copied.time)) return false;
    replace(true, data);
    return true;
}

HRESULT OleGetClipboard(IDataObject** data) {
    if (!data) return E_POINTER;
    // The caller gets our own object itself if there is one. Another program's data is only
    // fetched when the returned object is asked for it.
    if (const Held ours = offeredOnClipboard()) {
        ours->AddRef(); // this reference belongs to the caller
        *data = ours.get();
    } else {
        *data = foreignData(otherPrograms().clipboard(),
                            [](Content content) { return otherPrograms().readClipboard(content); });
    }
    return S_OK;
}

// After EmptyClipboard the result is an object without formats, not null: the clipboard is still
// ours, only empty.
Held<IDataObject> offeredOnClipboard() {
    const Clipboard& now = clipboard();
    if (!now.ours) return {};
    return now.data ? now.data : blocksAsData();
}

// This counts as a change too, so a CopyMoment noted before another program took over no longer
// fits.
void forgetClipboard() { replace(false, nullptr); }
