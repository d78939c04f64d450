#pragma once

// All that a menu is declared with. These headers stay thin: they name the toolkit's classes, and include
// none.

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

// Slots that hold a value
#include "gen/slots/address.h"
#include "gen/slots/boolean.h"
#include "gen/slots/changerate.h"
#include "gen/slots/choice.h"
#include "gen/slots/list.h"
#include "gen/slots/mac.h"
#include "gen/slots/modifier.h"
#include "gen/slots/number.h"
#include "gen/slots/range.h"
#include "gen/slots/section.h"
#include "gen/slots/text.h"
#include "gen/slots/times.h"
#include "gen/slots/tuple.h"
#include "gen/slots/union.h"

// Slots that shape windows and tables
