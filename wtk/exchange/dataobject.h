#pragma once

#include "platform/comobject.h"

class IBase;
class ICopyHooks;

// What travels through the clipboard and in drags: blocks of bytes, one for each format. The data also names
// the window that it comes from and, while it is pasted or dropped, the window that it goes to.

// An empty data object with a reference count of 1. If it holds data when it is destroyed, it calls
// dataReleased of the hooks, which may be null.
IDataObject* createDataObject(ICopyHooks* hooks);

bool hasData(IDataObject* data, unsigned format);
bool getData(IDataObject* data, unsigned format, STGMEDIUM* medium); // the caller releases the medium
bool getData(IDataObject* data, unsigned format, void* buffer, unsigned size); // false: under `size` bytes
bool setData(IDataObject* data, unsigned format, const void* bytes, unsigned size);
void setDropEffect(IDataObject* data, DWORD effect); // what the source prefers: DROPEFFECT_ bits

HWND getWindowHandle(IBase* object); // 0 unless the object is a realized window
bool addSource(IDataObject* data, IBase* window);
bool addTarget(IDataObject* data, IBase* windowOrNull);
bool isLocalCopy(IDataObject* data); // whether the data goes to the very window that it comes from

void dumpFormats(IDataObject* data);                   // into the log
void* createCOMObject(GUID classId, GUID interfaceId); // null when nobody provides the class
