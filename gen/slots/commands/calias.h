#pragma once

#include "gen/slots/commands/link.h"
#include "gen/type/ctype.h"

// A type without objects: opening it follows a link to another menu, as an entry in a table's menu would.
class CAlias : public CType {
public:
    CAlias& open(const char* group, const char* service, const char* type);
    CAlias& link(const char* targetSlot, LinkConverter fill); // `fill` gets a null source slot and record

    IBase* open(bool embedded) override; // follows the link, and returns null

private:
    SContextMenu& menu = scontextMenu("");
};

CAlias& calias(const char* name);
