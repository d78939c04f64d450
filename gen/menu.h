#pragma once

// The one header that a menu includes. The headers below stay quick to compile: they forward-declare the
// toolkit's classes, and include none of the toolkit's headers.

#include "gen/holders/formenums.h"
#include "gen/holders/iconlist.h"
#include "gen/literals.h"
#include "gen/predicates/predicates.h"
#include "gen/service/cservice.h"
#include "gen/type/caction.h"
#include "gen/type/cdoit.h"
#include "gen/type/citem.h"
#include "gen/type/cquery.h"
#include "gen/type/csetup.h"
#include "gen/type/cterminal.h"
#include "gen/type/slotref.h"
#include "gen/words.h"
#include "platform/types.h"

// Slots that hold one value
#include "gen/slots/single/address.h"
#include "gen/slots/single/alias.h"
#include "gen/slots/single/boolean.h"
#include "gen/slots/single/changerate.h"
#include "gen/slots/single/choice.h"
#include "gen/slots/single/community.h"
#include "gen/slots/single/concat.h"
#include "gen/slots/single/fixedfont.h"
#include "gen/slots/single/mac.h"
#include "gen/slots/single/number.h"
#include "gen/slots/single/onlyifset.h"
#include "gen/slots/single/range.h"
#include "gen/slots/single/text.h"
#include "gen/slots/single/times.h"

// Slots that hold other slots
#include "gen/slots/compound/autoset.h"
#include "gen/slots/compound/list.h"
#include "gen/slots/compound/modifier.h"
#include "gen/slots/compound/numbertable.h"
#include "gen/slots/compound/section.h"
#include "gen/slots/compound/tuple.h"
#include "gen/slots/compound/union.h"

// Slots that shape forms and tables
#include "gen/slots/layout/category.h"
#include "gen/slots/layout/deck.h"
#include "gen/slots/layout/group.h"
#include "gen/slots/layout/label.h"
#include "gen/slots/layout/page.h"
#include "gen/slots/layout/slotgrid.h"
#include "gen/slots/layout/table.h"
#include "gen/slots/layout/toggle.h"

// Buttons, and links to other menus
#include "gen/slots/commands/button.h"
#include "gen/slots/commands/calias.h"
#include "gen/slots/commands/command.h"
#include "gen/slots/commands/constantlinks.h"
#include "gen/slots/commands/forget.h"
#include "gen/slots/commands/link.h"
#include "gen/slots/commands/toolbar.h"

// Standard fields, flags, status rows and graphs
#include "gen/slots/status/flag.h"
#include "gen/slots/status/graph.h"
#include "gen/slots/status/standard.h"
#include "gen/slots/status/status.h"
#include "gen/slots/status/statusbar.h"
