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

// Slots that shape windows and tables
