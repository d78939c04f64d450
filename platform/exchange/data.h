#pragma once

#include "platform/comobject.h"
#include "platform/exchange.h"
#include "platform/otherprograms.h"

// Data objects as other programs see them, and other programs' data as a data object.

std::vector<Content> contentsOf(IDataObject* data);
std::optional<std::string> contentOf(IDataObject* data, Content content);

// An object that has these formats, makes a block when it is asked for one, and takes no data.
using BlockMaker = std::function<HGLOBAL(UINT format)>;
IDataObject* readOnlyData(std::vector<UINT> formats, BlockMaker make);

// What another program offers and gives
using Reader = std::function<std::optional<std::string>(Content)>;
IDataObject* foreignData(const std::vector<Content>& offered, Reader read);
UINT formatOf(Content content);
HGLOBAL blockFrom(Content content, const std::string& data); // in the layout of its format
HGLOBAL markedBlockFrom(const std::string& text);            // for CF_MARKEDTEXT
HGLOBAL copyOf(HGLOBAL block);

// The other programs on this display, who hear of our data from now on
OtherPrograms& otherPrograms();

// The two halves of what they hear: clipboard.cpp and dragging.cpp
void forgetClipboard();
Held<IDataObject> offeredOnClipboard(); // none when another program's data lies there
Held<IDataObject> offeredByDrag();
enum class DragNews { input, answered, moved, dropped, left };
void hearOfDrag(DragNews news, POINT screen = {}, DWORD allowed = 0);
