// The text of a whole message in the log.
#include "api/message/messagerepresentation.h"
#include "api/message/protocol.h"
#include "base/log.h"

namespace nv {

static constexpr int deepest = 16; // levels of nested messages; a hostile message could have thousands

static ostream& begin(ostream& out, const string& start, unsigned tag) {
    static const char* const types[] = {"bool", "u32", "u64", "addr6", "string", "message", "raw"};
    return out << start << " " << types[tag >> 27 & 7] << (tag & arrayType ? "[]" : "") << " [" << idName(tag)
               << "]";
}

static string textOf(unsigned long long number) {
    char text[24];
    snprintf(text, sizeof text, "%llu", number);
    return text;
}
static string textOf(unsigned number) { return textOf(static_cast<unsigned long long>(number)); }
static string textOf(bool value) { return value ? "true" : "false"; }
static string textOf(const IP6Address& address) { return hexText(address); }
static string textOf(const string& text) { return text.c_str(); } // up to a zero byte
static string textOf(const bytes& raw) { return "#" + textOf(raw.size()); }

// A number by its name if it has a name, else in three ways: signed, hexadecimal and as an IPv4 address.
static string textOf(unsigned tag, unsigned value) {
    if (const char* name = valueName(tag, value)) return name;
    char text[80];
    snprintf(text, sizeof text, "%d 0x%x %u.%u.%u.%u", value, value, value & 0xff, value >> 8 & 0xff,
             value >> 16 & 0xff, value >> 24);
    return text;
}

// The first number of SYS_TO or SYS_FROM is a handler of the router: gives that handler's name in brackets.
static string pathName(unsigned tag, unsigned handler) {
    const char* name = tag == SYS_TO || tag == SYS_FROM ? handlerName(handler) : nullptr;
    return name ? string("(") + name + ")" : string();
}

template<class T> static void putValue(ostream& out, unsigned, const T& value) {
    out << "=" << textOf(value);
}

template<class T> static void putValue(ostream& out, unsigned tag, const vector<T>& array) {
    out << "=";
    for (auto& element : array) {
        out << textOf(element);
        if constexpr (std::is_same_v<T, unsigned>)
            if (&element == array.begin()) out << pathName(tag, element);
        out << ", ";
    }
}
static void putValue(ostream& out, unsigned, const bytes& raw) { out << "=" << textOf(raw); }

void message::dump(ostream& out, const string& prefix, int indent) const {
    if (indent >= deepest) return;
    const string start = prefix + string(4 * indent, ' ');
    out << start << "--- nv::message --------" << endl;
    rep->forEachBool(
        [&](unsigned tag, bool value) { begin(out, start, tag) << "=" << textOf(value) << endl; });
    const auto& numbers = rep->numbers;
    for (unsigned i = numbers.next(numbers.none); i < numbers.getCapacity(); i = numbers.next(i)) {
        auto [tag, value] = numbers.at(i);
        begin(out, start, tag) << "=" << textOf(tag, value) << endl;
    }
    for (node* field : {rep->scalars, rep->arrays})
        for (; field; field = field->next) {
            begin(out, start, field->tag);
            switch (field->tag & typeMask) {
            case messageType:
                out << "..." << endl;
                message(valueOf<bytes>(field)).dump(out, prefix, indent + 1);
                break;
            case arrayType + messageType:
                out << ".." << endl;
                for (auto& flat : valueOf<vector<bytes>>(field)) message(flat).dump(out, prefix, indent + 1);
                out << endl;
                break;
            default:
                withValue(field, [&](auto& value) { putValue(out, field->tag, value); });
                out << endl;
            }
        }
    out << start << "------------------------" << endl;
}

} // namespace nv
