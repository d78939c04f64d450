#pragma once

#include <span>
#include <string>
#include <vector>

#include "platform/com.h"

// The clipboard, and dragging. Text and file lists go to other programs and come from them; every other
// format stays in this process. What others give has any size and any bytes. One that doesn't answer within a
// second counts as having nothing.

// Memory blocks: what is exchanged lies in them. A lock gives the bytes; they stay where they are until the
// block is freed.

HGLOBAL GlobalAlloc(UINT flags, std::size_t size); // zeroed
void* GlobalLock(HGLOBAL block);
BOOL GlobalUnlock(HGLOBAL block);
std::size_t GlobalSize(HGLOBAL block); // exactly the size asked for
HGLOBAL GlobalFree(HGLOBAL block);     // 0 when it was freed

// Formats: text ends at its first NUL and has CR LF between lines. A name has the same number for the whole
// run.

constexpr UINT CF_TEXT = 1, CF_HDROP = 15;
UINT RegisterClipboardFormatA(const char* name);
int GetClipboardFormatNameA(UINT format, char* buffer, int size); // 0 for formats without a name

// The clipboard: open it, use it, close it. A block that it was given belongs to it; one that it gave may be
// read until it is closed.

BOOL OpenClipboard(HWND window);
BOOL CloseClipboard();
BOOL EmptyClipboard();
HANDLE SetClipboardData(UINT format, HGLOBAL block);
HANDLE GetClipboardData(UINT format);
BOOL IsClipboardFormatAvailable(UINT format); // also while it is closed

// Data objects on the clipboard: asked only when somebody pastes

HRESULT OleInitialize(void* none);
HRESULT OleSetClipboard(IDataObject* data);  // null empties it
HRESULT OleGetClipboard(IDataObject** data); // our own object itself, or a read-only one for other data
void ReleaseStgMedium(STGMEDIUM* medium);
FORMATETC inBlock(UINT format);                                  // how data in a memory block is asked for
IEnumFORMATETC* listFormats(std::span<const FORMATETC> formats); // for a data object's EnumFormatEtc

// A list of files as format 15: a DROPFILES, then each path with its NUL, then one more NUL. Paths are the
// file system's own bytes.

struct DROPFILES {
    DWORD pFiles; // where the list starts
    POINT pt;
    BOOL fNC, fWide;
};
static_assert(sizeof(DROPFILES) == 20);

// One path by index, as far as it fits, and its length; without a buffer only the length. Index 0xFFFFFFFF
// answers how many there are.
UINT DragQueryFileA(HGLOBAL files, UINT index, char* buffer, UINT size);
std::vector<std::string> listDroppedFiles(HGLOBAL files); // all at once

// Dragging: a drop goes to the first registered window from the mouse upwards through the parents. DoDragDrop
// returns when the drag is over; messages and timers run on meanwhile. While the mouse rests, a WM_MOUSEMOVE
// sent to GetCapture() asks the target again.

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
