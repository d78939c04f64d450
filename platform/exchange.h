#pragma once

#include <span>
#include <string>
#include <vector>

#include "platform/com.h"

// The clipboard, and dragging. Text and file lists go to other programs and come from them; every other
// format stays in this process. Data from other programs may have any size and any bytes. A program that
// doesn't answer within a second counts as having nothing.

// Memory blocks hold the data that is exchanged. GlobalLock returns the address of a block's bytes, which
// stays valid until the block is freed.

HGLOBAL GlobalAlloc(UINT flags, std::size_t size); // zeroed
void* GlobalLock(HGLOBAL block);
BOOL GlobalUnlock(HGLOBAL block);
std::size_t GlobalSize(HGLOBAL block); // exactly the size asked for
HGLOBAL GlobalFree(HGLOBAL block);     // 0 when it was freed

// Formats: text ends at its first NUL and has CR LF between lines. A registered format name keeps its number
// as long as the process runs.

constexpr UINT CF_TEXT = 1, CF_HDROP = 15;
UINT RegisterClipboardFormatA(const char* name);
int GetClipboardFormatNameA(UINT format, char* buffer, int size); // 0 for formats without a name

// The clipboard: open it, use it, close it. A block passed to SetClipboardData belongs to the clipboard; a
// block from GetClipboardData may be read until the clipboard is closed.

BOOL OpenClipboard(HWND window);
BOOL CloseClipboard();
BOOL EmptyClipboard();
HANDLE SetClipboardData(UINT format, HGLOBAL block);
HANDLE GetClipboardData(UINT format);
BOOL IsClipboardFormatAvailable(UINT format); // works also while the clipboard is closed

// Data objects on the clipboard: an object is asked for its data only when somebody pastes

HRESULT OleInitialize(void* none);
HRESULT OleSetClipboard(IDataObject* data);  // null empties the clipboard
HRESULT OleGetClipboard(IDataObject** data); // the object that we put there, or else a read-only stand-in
void ReleaseStgMedium(STGMEDIUM* medium);
FORMATETC inBlock(UINT format); // the FORMATETC that asks for the format in a memory block
IEnumFORMATETC* listFormats(std::span<const FORMATETC> formats); // for a data object's EnumFormatEtc

// Data that takes long to fetch must not replace what is copied meanwhile. So note the moment of the copy,
// and set the clipboard once the data is there: that fails if anything was copied since, here or elsewhere.
struct CopyMoment {
    unsigned changes; // how often the clipboard had changed, as far as this program knows
    DWORD time;       // on the desktop's clock, by which the server orders the copies of all programs
};
CopyMoment getCopyMoment();
bool setClipboardSince(const CopyMoment& copied, IDataObject* data);

// A list of files in the format CF_HDROP: a DROPFILES, then each path with its NUL, then one more NUL. Paths
// are the file system's own bytes. A file that lies elsewhere, such as on a network share, has an address
// like smb://office/plans.txt in place of its path.

struct DROPFILES {
    DWORD pFiles; // the offset of the first path in the block
    POINT pt;
    BOOL fNC, fWide;
};
static_assert(sizeof(DROPFILES) == 20);

// Copies the path with that index, cut to fit the buffer, and returns the length copied; without a buffer it
// returns the path's length. Index 0xFFFFFFFF returns the number of paths.
UINT DragQueryFileA(HGLOBAL files, UINT index, char* buffer, UINT size);
std::vector<std::string> listDroppedFiles(HGLOBAL files); // all paths at once

// Dragging: a drop goes to the window under the mouse or, if that is not registered, to its nearest
// registered parent. DoDragDrop returns when the drag is over; messages and timers run on meanwhile. While
// the mouse rests, a WM_MOUSEMOVE sent to GetCapture() asks the target again.

HRESULT RegisterDragDrop(HWND window, IDropTarget* target);
HRESULT RevokeDragDrop(HWND window);
HRESULT DoDragDrop(IDataObject* data, IDropSource* source, DWORD allowed, DWORD* effect);

constexpr DWORD DROPEFFECT_NONE = 0, DROPEFFECT_COPY = 1, DROPEFFECT_MOVE = 2, DROPEFFECT_LINK = 4;
constexpr HRESULT DRAGDROP_S_DROP = 0x00040100, DRAGDROP_S_CANCEL = 0x00040101,
                  DRAGDROP_S_USEDEFAULTCURSORS = 0x00040102, DRAGDROP_E_NOTREGISTERED = HRESULT(0x80040100),
                  DRAGDROP_E_ALREADYREGISTERED = HRESULT(0x80040101),
                  DRAGDROP_E_INVALIDHWND = HRESULT(0x80040102), CO_E_NOTINITIALIZED = HRESULT(0x800401F0),
                  CLIPBRD_E_CANT_OPEN = HRESULT(0x800401D0);
constexpr UINT GMEM_MOVEABLE = 2, GMEM_ZEROINIT = 0x40, GMEM_SHARE = 0x2000, GMEM_DDESHARE = 0x2000;
