#include "menus/interfaces/wireless.h"

#include "api/login/boards.h"

// The bits of the slot "wbands": the standards that the radio supports.
namespace radioCan {
enum : unsigned { b = 0x1, a = 0x2, turboA = 0x4, g = 0x8, turboG = 0x10, n5GHz = 0x200, n2GHz = 0x400 };
}

static Predicate* canAll(unsigned abilities) { return pslot("wbands", createMaskPredicate(abilities)); }

static Predicate* canAny(unsigned abilities) {
    return pslot("wbands", createNotPredicate(createMaskPredicate(abilities, 0)));
}

// clang-format off
enumfilter bandsEnum() {
    using namespace radioCan;
    return enumfilter({{0, "2GHz-B"}, {1, "2GHz-only-G"}, {2, "2GHz-B/G"}, {6, "2GHz-only-N"}, {7, "2GHz-B/G/N"},
                       {3, "5GHz-A"}, {4, "5GHz-only-N"}, {5, "5GHz-A/N"}}, {
        {0, canAll(b)},     {3, canAll(a)},         {1, canAll(g)},     {2, canAll(b | g)},
        {4, canAll(n5GHz)}, {5, canAll(a | n5GHz)}, {6, canAll(n2GHz)}, {7, canAll(b | n2GHz)},
    });
}

const MapEntry* channelWidthNames() {
    static constexpr MapEntry names[] = {
        {0, "20MHz"}, {1, "40MHz Turbo"}, {2, "10MHz"}, {3, "5MHz"}, {101, "20/40MHz HT Above"}, {102, "20/40MHz HT Below"}, {}};
    return names;
}

enumfilter wbandsEnum() {
    using namespace radioCan;
    return enumfilter(channelWidthNames(), {
        {0}, {1, canAny(turboA | turboG)}, {2}, {3}, {101, canAny(n5GHz | n2GHz)}, {102, canAny(n5GHz | n2GHz)},
    });
}

const MapEntry* wirelessProtocolNames() {
    static constexpr MapEntry names[] = {{0, "any"}, {1, "802.11"}, {2, "zemtrak"}, {3, "tq2"}, {}};
    return names;
}

const MapEntry* countryNames() {
    static constexpr MapEntry names[] = {
        {0, "no_country_set"},           {8, "albania"},               {12, "algeria"},           {32, "argentina"},
        {51, "armenia"},                 {36, "australia"},            {40, "austria"},           {31, "azerbaijan"},
        {48, "bahrain"},                 {112, "belarus"},             {56, "belgium"},           {84, "belize"},
        {68, "bolvia"},                  {76, "brazil"},               {96, "brunei darussalam"}, {100, "bulgaria"},
        {124, "canada"},                 {152, "chile"},               {156, "china"},            {170, "colombia"},
        {188, "costa rica"},             {191, "croatia"},             {196, "cyprus"},           {203, "czech republic"},
        {208, "denmark"},                {214, "dominican republic"},  {218, "ecuador"},          {818, "egypt"},
        {222, "el salvador"},            {233, "estonia"},             {246, "finland"},          {250, "france"},
        {255, "france_res"},             {268, "georgia"},             {276, "germany"},          {300, "greece"},
        {320, "guatemala"},              {340, "honduras"},            {344, "hong kong"},        {348, "hungary"},
        {352, "iceland"},                {356, "india"},               {360, "indonesia"},        {364, "iran"},
        {372, "ireland"},                {376, "israel"},              {380, "italy"},            {392, "japan"},
        {393, "japan1"},                 {394, "japan2"},              {395, "japan3"},           {396, "japan4"},
        {397, "japan5"},                 {400, "jordan"},              {398, "kazakhstan"},       {408, "north korea"},
        {410, "korea republic"},         {411, "korea republic2"},     {414, "kuwait"},           {428, "latvia"},
        {422, "lebanon"},                {438, "liechtenstein"},       {440, "lithuania"},        {442, "luxembourg"},
        {446, "macau"},                  {807, "macedonia"},           {458, "malaysia"},         {484, "mexico"},
        {492, "monaco"},                 {504, "morocco"},             {528, "netherlands"},      {554, "new zealand"},
        {578, "norway"},                 {512, "oman"},                {586, "pakistan"},         {591, "panama"},
        {604, "peru"},                   {608, "philippines"},         {616, "poland"},           {620, "portugal"},
        {630, "puerto rico"},            {634, "qatar"},               {642, "romania"},          {643, "russia"},
        {682, "saudi arabia"},           {702, "singapore"},           {703, "slovak republic"},  {705, "slovenia"},
        {710, "south africa"},           {724, "spain"},               {752, "sweden"},           {756, "switzerland"},
        {760, "syria"},                  {158, "taiwan"},              {764, "thailand"},         {780, "trinidad & tobago"},
        {788, "tunisia"},                {792, "turkey"},              {804, "ukraine"},          {784, "united arab emirates"},
        {826, "united kingdom"},         {840, "united states"},       {858, "uruguay"},          {860, "uzbekistan"},
        {862, "venezuela"},              {704, "vietnam"},             {887, "yemen"},            {716, "zimbabwe"},
        {891, "serbia"},                 {61441, "us 5.8 direct"},     {61442, "uk 5.8 fixed"},   {61443, "germany 5.8 fixed p-p"},
        {61444, "germany 5.8 fixed ap"}, {61445, "us 2.4 crossroads"}, {61446, "norway 5.8 p-p"}, {61447, "brazil-922"},
        {61448, regionalProfileName},    {61449, "brazil direct"},
        {}};
    return names;
}
// clang-format on
