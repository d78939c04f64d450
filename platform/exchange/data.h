#pragma once

#include "platform/comobject.h"
#include "platform/exchange.h"
#include "platform/otherprograms.h"

// Data objects as other programs see them, and other programs' data as a data object.

std::vector<Content> contentsOf(IDataObject* data);
std::optional<std::string> contentOf(IDataObject* data, Content content);

// A data object that offers these formats, calls `make` for a block when data is asked for, and refuses
// SetData.
using BlockMaker = std::function<HGLOBAL(UINT format)>;
IDataObject* readOnlyData(std::vector<UINT> formats, BlockMaker make);

// A data object for the contents that another program offers; `read` fetches a content when it is asked for.
using Reader = std::function<std::optional<std::string>(Content)>;
IDataObject* foreignData(const std::vector<Content>& offered, Reader read);
UINT formatOf(Content content);
HGLOBAL blockFrom(Content content, const std::string& data); // laid out as CF_TEXT or CF_HDROP
HGLOBAL markedBlockFrom(const std::string& text);            // for CF_MARKEDTEXT: keeps each `missingLetter`
HGLOBAL copyOf(HGLOBAL block);

// The other programs on this display. The call also installs the listener through which they get our data.
OtherPrograms& otherPrograms();

// What that listener calls, in clipboard.cpp and dragging.cpp
void forgetClipboard();
Held<IDataObject> offeredOnClipboard(); // null when another program owns the clipboard
Held<IDataObject> offeredByDrag();
enum class DragNews { input, answered, moved, dropped, left };
void hearOfDrag(DragNews news, POINT screen = {}, DWORD allowed = 0);
