#include "platform/x11/keyboard.h"

#define explicit isExplicit // the next header uses this keyword as a field's name
#include <xcb/xkb.h>
#undef explicit
#include <xkbcommon/xkbcommon-keysyms.h>
#include <xkbcommon/xkbcommon-x11.h>

#include <algorithm>
#include <cstring>

#include "platform/codepage.h"
#include "platform/desktop.h"

Keyboard::Keyboard(Connection& connection)
    : connection(connection), context(xkb_context_new(XKB_CONTEXT_NO_FLAGS)) {
    std::uint8_t first = 0;
    if (xkb_x11_setup_xkb_extension(connection.xcb, XKB_X11_MIN_MAJOR_XKB_VERSION,
                                    XKB_X11_MIN_MINOR_XKB_VERSION, XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS,
                                    nullptr, nullptr, &first, nullptr)) {
        firstEvent = first;
        // A held key sends presses and, at its end, one release.
        connection.answer(xcb_xkb_per_client_flags_reply,
                          xcb_xkb_per_client_flags(connection.xcb, XCB_XKB_ID_USE_CORE_KBD,
                                                   XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT,
                                                   XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT, 0, 0, 0));
        constexpr std::uint16_t changes =
            XCB_XKB_EVENT_TYPE_NEW_KEYBOARD_NOTIFY | XCB_XKB_EVENT_TYPE_MAP_NOTIFY;
        // The server tells of a changed map only for the parts of it that are named here.
        constexpr std::uint16_t parts =
            XCB_XKB_MAP_PART_KEY_TYPES | XCB_XKB_MAP_PART_KEY_SYMS | XCB_XKB_MAP_PART_MODIFIER_MAP;
        xcb_xkb_select_events(connection.xcb, XCB_XKB_ID_USE_CORE_KBD, changes, 0, changes, parts, parts,
                              nullptr);
    }
}

// Called at the first key, not at start: the table is slow to load, and the window shall not wait for it.
void Keyboard::loadDeadKeys() {
    hasSoughtDeadKeys = true;
    const char* locale = "C";
    for (auto name : {"LANG", "LC_CTYPE", "LC_ALL"})
        if (auto value = std::getenv(name); value && *value) locale = value;
    for (auto wanted : {locale, "en_US.UTF-8"}) {
        if (!composing)
            composeTable.reset(
                xkb_compose_table_new_from_locale(context.get(), wanted, XKB_COMPOSE_COMPILE_NO_FLAGS));
        if (composeTable && !composing)
            composing.reset(xkb_compose_state_new(composeTable.get(), XKB_COMPOSE_STATE_NO_FLAGS));
    }
}

void Keyboard::loadLayouts() {
    isStale = false;
    std::int32_t device = firstEvent < 0 ? -1 : xkb_x11_get_core_keyboard_device_id(connection.xcb);
    keymap.reset(device < 0 ? nullptr
                            : xkb_x11_keymap_new_from_device(context.get(), connection.xcb, device,
                                                             XKB_KEYMAP_COMPILE_NO_FLAGS));
    if (!keymap) keymap.reset(xkb_keymap_new_from_names(context.get(), nullptr, XKB_KEYMAP_COMPILE_NO_FLAGS));
    state.reset(keymap ? xkb_state_new(keymap.get()) : nullptr);
}

bool Keyboard::handle(const xcb_generic_event_t& event) {
    bool changed = firstEvent >= 0 ? kindOf(event) == firstEvent : kindOf(event) == XCB_MAPPING_NOTIFY;
    isStale = isStale || changed; // one change sends several events: reload at the next key
    return changed;
}

// Sets the keyboard state to the modifiers and the layout that were in force at this event.
bool Keyboard::follow(const xcb_key_press_event_t& event) {
    if (isStale) loadLayouts();
    if (state) xkb_state_update_mask(state.get(), event.state & 0xFF, 0, 0, 0, 0, event.state >> 13 & 3);
    return state != nullptr;
}

// Keys

static constexpr struct {
    xkb_keysym_t first, last;
    int key; // the VK_ number of `first`; the others follow in order
} namedKeys[] = {
    {XKB_KEY_BackSpace, XKB_KEY_BackSpace, VK_BACK},
    {XKB_KEY_Tab, XKB_KEY_Tab, VK_TAB},
    {XKB_KEY_ISO_Left_Tab, XKB_KEY_ISO_Left_Tab, VK_TAB},
    {XKB_KEY_Return, XKB_KEY_Return, VK_RETURN},
    {XKB_KEY_KP_Enter, XKB_KEY_KP_Enter, VK_RETURN},
    {XKB_KEY_Escape, XKB_KEY_Escape, VK_ESCAPE},
    {XKB_KEY_space, XKB_KEY_space, VK_SPACE},
    {XKB_KEY_Shift_L, XKB_KEY_Shift_L, VK_SHIFT},
    {XKB_KEY_Shift_R, XKB_KEY_Shift_R, VK_SHIFT},
    {XKB_KEY_Control_L, XKB_KEY_Control_L, VK_CONTROL},
    {XKB_KEY_Control_R, XKB_KEY_Control_R, VK_CONTROL},
    {XKB_KEY_Alt_L, XKB_KEY_Alt_L, VK_MENU},
    {XKB_KEY_Alt_R, XKB_KEY_Alt_R, VK_MENU},
    {XKB_KEY_Meta_L, XKB_KEY_Meta_L, VK_MENU},
    {XKB_KEY_Meta_R, XKB_KEY_Meta_R, VK_MENU},
    {XKB_KEY_ISO_Level3_Shift, XKB_KEY_ISO_Level3_Shift, VK_RMENU},
    {XKB_KEY_Super_L, XKB_KEY_Super_L, VK_LWIN},
    {XKB_KEY_Super_R, XKB_KEY_Super_R, VK_LWIN},
    {XKB_KEY_Home, XKB_KEY_Home, VK_HOME},
    {XKB_KEY_Left, XKB_KEY_Down, VK_LEFT}, // both numberings run left, up, right, down
    {XKB_KEY_Prior, XKB_KEY_Prior, VK_PRIOR},
    {XKB_KEY_Next, XKB_KEY_Next, VK_NEXT},
    {XKB_KEY_End, XKB_KEY_End, VK_END},
    {XKB_KEY_Insert, XKB_KEY_Insert, VK_INSERT},
    {XKB_KEY_Delete, XKB_KEY_Delete, VK_DELETE},
    {XKB_KEY_Menu, XKB_KEY_Menu, VK_APPS},
    {XKB_KEY_KP_Home, XKB_KEY_KP_Home, VK_HOME},
    {XKB_KEY_KP_Left, XKB_KEY_KP_Down, VK_LEFT},
    {XKB_KEY_KP_Prior, XKB_KEY_KP_Prior, VK_PRIOR},
    {XKB_KEY_KP_Next, XKB_KEY_KP_Next, VK_NEXT},
    {XKB_KEY_KP_End, XKB_KEY_KP_End, VK_END},
    {XKB_KEY_KP_Insert, XKB_KEY_KP_Insert, VK_INSERT},
    {XKB_KEY_KP_Delete, XKB_KEY_KP_Delete, VK_DELETE},
    {XKB_KEY_KP_Multiply, XKB_KEY_KP_Divide, VK_MULTIPLY}, // times, plus, separator, minus, decimal, divide
    {XKB_KEY_KP_0, XKB_KEY_KP_9, VK_NUMPAD0},
    {XKB_KEY_F1, XKB_KEY_F24, VK_F1},
};

static constexpr struct {
    char character;
    int key;
} punctuation[] = {{';', 186},          {'=', VK_OEM_PLUS},   {'+', VK_OEM_PLUS}, {',', VK_OEM_COMMA},
                   {'-', VK_OEM_MINUS}, {'.', VK_OEM_PERIOD}, {'/', 191},         {'`', 192},
                   {'[', 219},          {'\\', 220},          {']', 221},         {'\'', 222}};

// Where no layout has Latin letters, the keys are named by their places.
static constexpr struct {
    xkb_keycode_t first;
    const char* keys;
} places[] = {{10, "1234567890"}, {24, "QWERTYUIOP"}, {38, "ASDFGHJKL"}, {52, "ZXCVBNM"}};

constexpr int otherKey = 0xE7; // for a key that types a character but has no VK_ number of its own

static bool isDigit(char32_t c) { return c >= '0' && c <= '9'; }

int Keyboard::namedKey(xkb_keysym_t symbol) const {
    for (auto& named : namedKeys)
        if (symbol >= named.first && symbol <= named.last)
            return named.key + static_cast<int>(symbol - named.first);
    return 0;
}

// The key's VK_ number, by what is printed on it in this layout; or 0. Digits may need Shift, as on French
// keyboards.
int Keyboard::printedKey(xkb_keycode_t code, xkb_layout_index_t layout) const {
    auto printed = [&](xkb_level_index_t level) -> char32_t {
        const xkb_keysym_t* symbols;
        int count = xkb_keymap_key_get_syms_by_level(keymap.get(), code, layout, level, &symbols);
        return count == 1 ? xkb_keysym_to_utf32(symbols[0]) : 0;
    };
    char32_t plain = printed(0), shifted = printed(1);
    if (plain >= 'a' && plain <= 'z') return static_cast<int>(plain - 'a' + 'A');
    if ((plain >= 'A' && plain <= 'Z') || isDigit(plain)) return static_cast<int>(plain);
    if (isDigit(shifted)) return static_cast<int>(shifted);
    for (auto [character, key] : punctuation)
        if (plain == static_cast<char32_t>(character)) return key;
    return 0;
}

int Keyboard::keyOf(const xcb_key_press_event_t& event) {
    if (!follow(event)) return 0;
    xkb_keycode_t code = event.detail;
    if (int key = namedKey(xkb_state_key_get_one_sym(state.get(), code))) return key;

    auto current = xkb_state_serialize_layout(state.get(), XKB_STATE_LAYOUT_EFFECTIVE);
    if (int key = printedKey(code, current)) return key;
    for (xkb_layout_index_t layout = 0; layout < xkb_keymap_num_layouts(keymap.get()); ++layout)
        if (int key = printedKey(code, layout)) return key;
    for (auto& row : places)
        if (code >= row.first && code < row.first + std::strlen(row.keys)) return row.keys[code - row.first];
    return xkb_state_key_get_utf32(state.get(), code) ? otherKey : 0;
}

// Text

// Stands for a result of dead keys that is more than one character, such as a letter and a combining accent.
constexpr char32_t severalCharacters = 0xFFFD;

// Feeds a key into the dead-key sequence. Returns the finished character, or 0 while there is none.
char32_t Keyboard::compose(xkb_keysym_t symbol) {
    if (!hasSoughtDeadKeys) loadDeadKeys();
    if (!composing || xkb_compose_state_feed(composing.get(), symbol) == XKB_COMPOSE_FEED_IGNORED)
        return xkb_keysym_to_utf32(symbol);
    switch (xkb_compose_state_get_status(composing.get())) {
    case XKB_COMPOSE_COMPOSING:
        return 0;
    case XKB_COMPOSE_CANCELLED:
        xkb_compose_state_reset(composing.get());
        return 0;
    case XKB_COMPOSE_COMPOSED:
        symbol = xkb_compose_state_get_one_sym(composing.get());
        if (symbol == XKB_KEY_NoSymbol) return severalCharacters;
        break;
    case XKB_COMPOSE_NOTHING:
        break;
    }
    return xkb_keysym_to_utf32(symbol);
}

// Ctrl with a letter, or with one of the five characters that follow the letters, types a control character.
static std::string controlText(int key, char32_t character) {
    switch (key) {
    case VK_BACK:
        return "\x7F";
    case VK_RETURN:
        return "\n";
    case VK_ESCAPE:
        return "\x1B";
    case VK_SPACE:
        return " ";
    }
    if (key >= 'A' && key <= 'Z') return {static_cast<char>(key - '@')};
    if (character >= '[' && character <= '_') return {static_cast<char>(character - '@')};
    return {};
}

std::string Keyboard::textOf(const xcb_key_press_event_t& press, int key) {
    if (key == VK_DELETE || !follow(press)) return {};
    xkb_keysym_t symbol = xkb_state_key_get_one_sym(state.get(), press.detail);
    if (press.state & XCB_MOD_MASK_CONTROL) return controlText(key, xkb_keysym_to_utf32(symbol));
    if (key == VK_TAB) return "\t";
    char32_t character = compose(symbol);
    if (!character) return {};
    return {toByte(character).value_or(missingLetterKey)};
}
