// The router's console in a terminal window: it echoes what is typed, and prints coloured text of any length.
#include <cstdlib>

#include "base/eventlistener.h"
#include "demo/router.h"

namespace {

enum : unsigned { TERM_LOGIN = 0xA0065, TERM_CLOSE, TERM_DATA, TERM_WINCH };

constexpr unsigned largestUnacknowledged = 1 << 20, pieceSize = 16384; // bytes
constexpr char prompt[] = "[admin@Demo] > ";
constexpr char help[] = "print SIZE  coloured text, for example print 50M (Ctrl+C stops it)\r\n"
                        "quit        end the session\r\n";

struct Console {
    unsigned id;
    Reference<Session> session;
    vector<unsigned> client; // the path to which messages for the terminal are sent
    string line = {};
    // Both count bytes and may wrap around; only their difference is used, which unsigned
    // arithmetic keeps right.
    unsigned sent = 0, acknowledged = 0;
    unsigned long long toPrint = 0, printed = 0;
};

class ConsoleService : public Service {
public:
    bool answer(const Request& request, Answer& answer) override;
    void sessionClosed(Session& session) override;

private:
    Console* find(unsigned id);
    void greetSoon(unsigned id);
    void type(Console& console, const nv::bytes& keys);
    void run(Console& console);
    void print(Console& console);
    void write(Console& console, std::string_view text);
    void close(Console& console); // tells the terminal, then forgets the console
    void forget(Console& console);

    // A list keeps its other elements in place when one is added or erased, so references to a
    // console stay valid and forget can find it by address.
    list<Console> consoles;
    unsigned lastID = 0;
};

} // namespace

const string& colouredText() {
    static const string text = [] {
        string lines;
        // Each line has 83 bytes: 7 to set one of seven colours, 70 characters and 6 to end it.
        // The loop stops after 790 lines, at 65570 bytes, the first total to reach 4 * 16384 =
        // 65536.
        for (unsigned i = 0; lines.size() < 4 * pieceSize; ++i) {
            lines += "\x1b[1;3";
            lines += static_cast<char>('1' + i % 7);
            lines += "m";
            for (unsigned j = 0; j < 70; ++j) lines += static_cast<char>('!' + (i + j) % 94);
            lines += "\x1b[0m\r\n";
        }
        return lines;
    }();
    return text;
}

Service* createConsoleService(DemoRouter&) { return new ConsoleService; }

Console* ConsoleService::find(unsigned id) {
    for (Console& console : consoles)
        if (console.id == id) return &console;
    return nullptr;
}

bool ConsoleService::answer(const Request& request, Answer& answer) {
    if (!(request.path == Path{76})) return false;
    if (request.command == TERM_LOGIN) {
        consoles.push_back({++lastID, &request.session, request.sender});
        answer.fields.setU32(STD_ID, lastID);
        greetSoon(lastID);
        return true;
    }
    Console* console = find(request.id());
    if (!console || console->session != &request.session) {
        answer.error = ERROR_UNKNOWNID;
    } else if (request.command == TERM_CLOSE) {
        forget(*console); // its terminal is gone
    } else if (request.command == TERM_DATA) {
        console->acknowledged = request.fields.getU32(3);
        type(*console, request.fields.getRaw(2));
        // Typing may have run quit and erased the console, so it is looked up anew. The new
        // acknowledgement may also have made room to go on printing.
        if ((console = find(request.id()))) print(*console);
    }
    return true;
}

// Sends the first prompt from a timer, so that it arrives after the reply to the login.
void ConsoleService::greetSoon(unsigned id) {
    // Keeps the id and not a pointer to the console, which may be gone when the timer fires.
    const auto greet = [kept = Reference<ConsoleService>(this), id](IEvent*) {
        if (Console* console = kept->find(id)) kept->write(*console, prompt);
    };
    addTimer(0, bindFunction(greet), nullptr, false);
}

void ConsoleService::type(Console& console, const nv::bytes& keys) {
    for (const unsigned char key : keys) {
        if (key == 3) { // Ctrl+C
            console.toPrint = 0;
            console.line.clear();
            write(console, string("\x1b[0m^C\r\n") + prompt);
        } else if (key == '\r') {
            write(console, "\r\n");
            // The id is copied because run may erase the console, after which the reference
            // mustn't be used.
            const unsigned id = console.id;
            run(console);
            if (!find(id)) return;
        } else if ((key == 8 || key == 127) && !console.line.empty()) {
            console.line.resize(console.line.size() - 1);
            // Steps back, blanks the character and steps back again. On an empty line the key is
            // ignored, so the prompt stays.
            write(console, "\b \b");
        } else if (key == 27) {
            return; // an escape sequence, as of an arrow key: the rest of the input is dropped
        } else if (key >= ' ' && key != 127) {
            console.line += static_cast<char>(key);
            write(console, {reinterpret_cast<const char*>(&key), 1});
        }
    }
}

void ConsoleService::run(Console& console) {
    const string line = std::move(console.line);
    console.line.clear();
    if (line == "quit") return close(console);
    if (line.find("print ") == 0) {
        char* unit;
        console.printed = 0;
        // unit ends up at the first character after the digits: for print 50M the size is 50 << 20
        // = 52428800. A size of 0, or none, falls through to the error message below. Otherwise
        // print itself writes the next prompt, when all is sent.
        console.toPrint = std::strtoull(line.c_str() + 6, &unit, 10);
        if (*unit == 'k' || *unit == 'K') console.toPrint <<= 10;
        if (*unit == 'M') console.toPrint <<= 20;
        if (console.toPrint) return print(console);
    }
    if (line == "help")
        write(console, help);
    else if (!line.empty())
        write(console, "\x1b[31mbad command name " + line + "\x1b[0m (try help)\r\n");
    write(console, prompt);
}

// Sends more of the coloured text, but stays within largestUnacknowledged bytes of what the terminal has
// acknowledged.
void ConsoleService::print(Console& console) {
    if (!console.toPrint) return;
    const string& text = colouredText();
    // The test leaves room for a whole piece: at most 1048576 - 16384 = 1032192 bytes may be open
    // before one more goes out. When it fails, printing rests until a TERM_DATA brings a higher
    // acknowledgement.
    while (console.toPrint && console.sent - console.acknowledged <= largestUnacknowledged - pieceSize) {
        const unsigned at = console.printed % text.size();
        // A piece ends at the end of the text as well: after four pieces of 16384, 34 of the 65570
        // bytes are left, and then the text starts over.
        const unsigned piece = std::min<unsigned long long>({pieceSize, text.size() - at, console.toPrint});
        write(console, {text.begin() + at, piece});
        console.printed += piece;
        console.toPrint -= piece;
    }
    if (!console.toPrint) write(console, string("\x1b[0m\r\n") + prompt);
}

void ConsoleService::write(Console& console, std::string_view text) {
    nv::message message;
    message.setU32Array(SYS_TO, console.client);
    message.setU32(SYS_CMD, TERM_DATA);
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    message.setRaw(2, {bytes, bytes + text.size()});
    // Echoes and prompts pass here too, and so take part in the limit that print keeps.
    console.sent += text.size();
    console.session->send(message);
}

void ConsoleService::close(Console& closed) {
    nv::message message;
    message.setU32Array(SYS_TO, closed.client);
    message.setU32(SYS_CMD, TERM_CLOSE);
    closed.session->send(message);
    // Comes last, because it destroys the client path and the session reference used above.
    forget(closed);
}

void ConsoleService::forget(Console& closed) {
    for (auto console = consoles.begin(); console != consoles.end(); ++console)
        if (&*console == &closed) {
            consoles.erase(console);
            return;
        }
}

void ConsoleService::sessionClosed(Session& session) {
    // erase returns the element after the erased one, so the loop has no step of its own; a
    // session may have several consoles.
    for (auto console = consoles.begin(); console != consoles.end();)
        console = console->session == &session ? consoles.erase(console) : std::next(console);
}
