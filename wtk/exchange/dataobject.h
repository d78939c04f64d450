#pragma once

#include "platform/comobject.h"

class IBase;
class ICopyHooks;

// What travels through the clipboard and in drags: blocks of bytes, one for each format. Each transfer says
// where it comes from and, while it is pasted or dropped, where it goes.

// Empty, with a count of 1. The hooks, if any, hear when it goes.
IDataObject* createDataObject(ICopyHooks* hooks);

bool hasData(IDataObject* data, unsigned format);
bool getData(IDataObject* data, unsigned format, STGMEDIUM* medium);           // to be released
bool getData(IDataObject* data, unsigned format, void* buffer, unsigned size); // false when there is less
bool setData(IDataObject* data, unsigned format, const void* bytes, unsigned size);
void setDropEffect(IDataObject* data, DWORD effect); // what the source prefers: DROPEFFECT_ bits

HWND getWindowHandle(IBase* object); // 0 when it is no realized window
bool addSource(IDataObject* data, IBase* window);
bool addTarget(IDataObject* data, IBase* windowOrNull);
bool isLocalCopy(IDataObject* data); // it goes to the very window that it comes from

void dumpFormats(IDataObject* data);                   // into the log
void* createCOMObject(GUID classId, GUID interfaceId); // null when nobody provides the class
