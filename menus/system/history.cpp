// History: the changes that can be undone and redone.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/system/users.h"

// clang-format off
static CType& history() {
    return cmap("History").path(17) | readOnly | with({
        sstring("Action").id(3_string) | width(200),
        sstring("By").id(6_string)     | width(70),
        sset("Policy").id(5_u32)       | values(policyPath()) | width(120),
        snumflag().id(4_u32).add(0, "undoable", 'U').add(1, "redoable", 'R'),
    });
}
// clang-format on

IService* historyService() { return CService("System", "History", "History", 500).add(history()).service(); }
