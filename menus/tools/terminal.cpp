#include "menus/tools/terminal.h"

#include <algorithm>

#include "api/connection/connection.h"
#include "api/container/iobjectmap.h"
#include "api/login/boards.h"
#include "api/login/login.h"
#include "api/routing/handler.h"
#include "api/routing/proxy.h"
#include "api/routing/showerror.h"
#include "base/address.h"
#include "base/ienum.h"
#include "base/log.h"
#include "menus/shared/interfaces.h"
#include "menus/system/nestivo.h"
#include "ui/terminal/view.h"
#include "values/convertors/mac.h"
#include "values/convertors/numbers.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/window/straykeys.h"
#include "wtk/winmgr/iwindowproducer.h"
#include "wtk/winmgr/mdipane.h"
#include "wtk/winmgr/provider.h"

static constexpr unsigned terminalPath[] = {76, noID};
enum : unsigned { TERM_LOGIN = 0xA0065, TERM_CLOSE, TERM_DATA, TERM_WINCH };
enum : unsigned { // the fields of the TERM_ messages
    loginNameField = 1,
    dataField = 2,
    receivedField = 3,
    columnsField = 5,
    rowsField = 6,
    terminalTypeField = 7,
    sessionTypeField = 8,
    addressField = 9,
    userField = 10,
};
static constexpr char endOfInput = 4;                // Ctrl+D
static constexpr unsigned acknowledgementDelay = 10; // milliseconds
static constexpr unsigned pauseAfterFailure = 1000;  // milliseconds
static constexpr unsigned largestPiece = 0x8000; // bytes of input in one message, which must stay below 64 KB
static constexpr unsigned roomForOthers = 1 << 20; // bytes of the link's send buffer

static string findIPAddress(const nv::message& parameters) {
    if (const unsigned ip = parameters.getU32(terminal::ipAddress)) return ip4ToString(&ip);
    if (!parameters.hasField(nv::makeTag(terminal::ip6Address, nv::addr6Type))) return {};
    const string address = ip6ToString(parameters.getAddr6(terminal::ip6Address));
    const unsigned zone = parameters.getU32(terminal::zone);
    return zone ? address + "%" + number2string(zone, 10) : address;
}

// The Telnet form sends the fields of all session types, with whatever they held last, so `type` decides
// which field counts.
static string findAddress(TerminalType type, const nv::message& parameters) {
    const bool hasMac = parameters.hasField(nv::makeTag(terminal::macAddress, nv::rawType));
    const unsigned instance = parameters.getU32(terminal::instance);
    if (type == TerminalType::telnet || type == TerminalType::ssh) return findIPAddress(parameters);
    if (type == TerminalType::macTelnet && hasMac) return mac2string(parameters.getRaw(terminal::macAddress));
    if (type == TerminalType::instance && instance) return number2string(instance, 10);
    return {};
}

static unsigned readNumber(const string& digits) { return std::strtoul(digits.c_str(), nullptr, 10); }

// The client keeps an IPv6 zone as the id of its interface; the router wants the interface's link number.
static string withLinkAsZone(const string& address) {
    const auto mark = address.find('%');
    if (mark == string::npos) return address;
    return address.substr(0, mark + 1) +
           number2string(interfaceLink(readNumber(address.substr(mark + 1))), 10);
}

static bool runsOnX86() { return boardFamily == boards::x86; }

static IEnum* findInstances() {
    static constexpr unsigned x86Path[] = {112, 1, noID}; // only an add-on declares the machines of x86
    if (!runsOnX86()) return nestivoMap();
    IObjectMap* machines = getObjectMap(x86Path);
    return machines ? machines->getEnum() : nullptr;
}

static string findInstanceName(const string& number) {
    string name;
    if (IEnum* instances = findInstances()) instances->name(readNumber(number), &name);
    return name;
}

namespace {

// A terminal session and its window. The object lives until its frame is destroyed and the router has
// answered the login, because a session that opens after the frame has gone must still be closed.
class TerminalWindow : public IHandlerHooks, public IPersistent, public IObjectConsumer {
public:
    explicit TerminalWindow(const nv::message& parameters);
    ~TerminalWindow() override { unregisterPersistent(frame, this); }

    void onMessage(const nv::message& message) override;
    void onUnexpectedReply(unsigned, const nv::message&) override {}
    void* cast(unsigned id) override { return frame->cast(id); }
    void load(IMessage* record) override;
    void save(IMessage* record, unsigned) override;

    // What has become of the interface that a link-local address names
    void consume(IWindowProducer* interface) override;
    void lookupFailed() override;

private:
    void awaitZone(IEvent*);
    string getTitle() const;
    void startSession();
    void logIn();
    void onLogin(const nv::message& reply);
    void show(const nv::bytes& data);
    void acknowledge(IEvent*);
    void onLaidOut(IEvent*);
    void sendSize();
    void onTyped(TerminalDataEvent* event);
    void sendTyped();
    void type(std::string_view data);
    void send(unsigned command, nv::message message);
    void close();
    void onDestroyed(IEvent*);

    const TerminalType kind;
    string address, user;
    const Reference<MDIPane> frame;
    const Reference<TerminalView> view = createTerminalView();
    Reference<IHandler> handler; // null until the session starts
    unsigned session = noID;
    bool answered = false;     // the router has answered the login
    string typed;              // before that answer: the session gets it when it opens
    bool closed = false;       // the frame is gone
    int columns = 0, rows = 0; // as the router knows them; 0 before the login
    unsigned received = 0;     // bytes, since the session began
    unsigned acknowledgement = noTimer;
};

TerminalType readType(unsigned number) {
    return TerminalType(number <= unsigned(TerminalType::instance) ? number : 0);
}

const char* nameOf(TerminalType type) {
    static constexpr const char* names[] = {"Terminal", "Telnet", "SSH", "MAC Telnet", "Nestivo"};
    return type == TerminalType::instance && runsOnX86() ? "KVM" : names[unsigned(type)];
}

TerminalWindow::TerminalWindow(const nv::message& parameters)
    : kind(readType(parameters.getU32(terminal::type))), address(findAddress(kind, parameters)),
      user(kind == TerminalType::ssh ? parameters.getString(terminal::user) : string()),
      frame(createMDIPane(nameOf(kind), nullptr, 0, 0)) {
    registerPersistent(frame, this);
    view->setOutputListener(bindMember(this, &TerminalWindow::onTyped));
    view->setSizeListener(bindMember(this, &TerminalWindow::onLaidOut));
    frame->setCenter(view);
    frame->addDestroyListener(bindMember(this, &TerminalWindow::onDestroyed));
    addReference(); // until the frame is destroyed
    if (kind == TerminalType::console || !address.empty()) startSession();
}

// Opening and closing

string TerminalWindow::getTitle() const {
    const string title = nameOf(kind);
    switch (kind) {
    case TerminalType::console:
        return title;
    case TerminalType::ssh:
        return title + " " + user + "@" + address;
    case TerminalType::instance:
        return title + " " + findInstanceName(address);
    default:
        return title + " " + address;
    }
}

// The router hears the true size at the login: a shell that is just starting may miss a change.
void TerminalWindow::startSession() {
    handler = createHandler(this);
    frame->setText(getTitle());
    if (frame->isShown()) logIn();
}

void TerminalWindow::logIn() {
    columns = view->getColumns();
    rows = view->getRows();
    nv::message login;
    login.setString(loginNameField, getLogin()->getUser());
    login.setString(terminalTypeField, "vt102");
    login.setU32(columnsField, columns);
    login.setU32(rowsField, rows);
    login.setU32(sessionTypeField, unsigned(kind));
    if (!address.empty()) login.setString(addressField, withLinkAsZone(address));
    if (!user.empty()) login.setString(userField, user);
    cout << "sending login msg" << endl;
    const auto answer = [kept = Reference(this)](const nv::message& reply) { kept->onLogin(reply); };
    handler->request(TERM_LOGIN, terminalPath, login, bindReply(answer), 0);
}

void TerminalWindow::onLogin(const nv::message& reply) {
    unsigned error = ERROR_OK;
    if (isError(reply, &error)) {
        cout << "ERROR: could not login (" << error << ")" << endl;
        logMessage(reply);
        frame->destroy();
        return;
    }
    cout << "login reply" << endl;
    session = reply.getU32(STD_ID, noID);
    if (closed) return close();
    answered = true;
    sendSize();
    if (kind == TerminalType::console) view->feed("\n\n");
    sendTyped();
}

void TerminalWindow::close() {
    if (session != noID) send(TERM_CLOSE, {});
}

void TerminalWindow::onDestroyed(IEvent*) {
    closed = true;
    close();
    removeTimerByID(acknowledgement);
    view->setOutputListener(nullptr);
    view->setSizeListener(nullptr);
    release();
}

// What the router says

void TerminalWindow::onMessage(const nv::message& message) {
    if (closed) return;
    const Reference<TerminalWindow> kept = this;
    switch (message.getU32(SYS_CMD)) {
    case TERM_CLOSE:
        session = noID;
        frame->setText(frame->getText() + " (Disconnected)");
        break;
    case TERM_DATA:
        if (message.hasField(nv::makeTag(dataField, nv::rawType))) show(*message.findRaw(dataField));
        break;
    default:
        cout << "WARNING: Terminal unknown cmd recvd" << endl;
    }
}

void TerminalWindow::show(const nv::bytes& data) {
    view->feed({reinterpret_cast<const char*>(data.begin()), data.size()});
    received += data.size();
    if (acknowledgement == noTimer)
        acknowledgement =
            addTimer(acknowledgementDelay, bindMember(this, &TerminalWindow::acknowledge), nullptr, false);
}

// What the router is told

void TerminalWindow::send(unsigned command, nv::message message) {
    message.setU32(STD_ID, session);
    handler->send(command, terminalPath, message);
}

void TerminalWindow::acknowledge(IEvent*) {
    acknowledgement = noTimer;
    if (session != noID) type({});
}

// A window that opens is laid out several times before it is shown.
void TerminalWindow::onLaidOut(IEvent*) {
    if (handler && !columns && frame->isShown()) return logIn();
    sendSize();
}

void TerminalWindow::sendSize() {
    if (session == noID || (view->getColumns() == columns && view->getRows() == rows)) return;
    columns = view->getColumns();
    rows = view->getRows();
    cout << "sending winch " << columns << "x" << rows << endl;
    nv::message message;
    message.setU32(columnsField, columns);
    message.setU32(rowsField, rows);
    send(TERM_WINCH, message);
}

void TerminalWindow::onTyped(TerminalDataEvent* event) {
    const string data = event->getData();
    if (data.size() == 1 && data[0] == endOfInput) {
        const Reference<TerminalWindow> kept = this;
        close();
        frame->destroy();
        keyboardGoesByItself(); // the user has left a shell, and types on for the one around it
        return;
    }
    // A far machine may ask without end, and the link would break if its buffer were full of answers.
    if (event->isReport() && (data.size() > largestPiece || getConnection()->getRoom() < roomForOthers))
        return;
    typed += data;
    if (answered) sendTyped();
}

void TerminalWindow::sendTyped() {
    const string data = std::exchange(typed, {});
    if (data.empty() || session == noID) return;
    // A long paste is refused unless it leaves a quarter of the link's free send buffer for other messages.
    if (data.size() > largestPiece && data.size() > getConnection()->getRoom() / 4 * 3)
        return showError("Kestrune Gradek Error", "Couldn't paste - the text is too long");
    removeTimerByID(std::exchange(acknowledgement, noTimer));
    for (std::string_view rest = data; !rest.empty();
         rest.remove_prefix(std::min<size_t>(rest.size(), largestPiece)))
        type(rest.substr(0, largestPiece));
}

// Sends typed data. Each such message also acknowledges the bytes received so far; with empty `data` it is
// only an acknowledgement.
void TerminalWindow::type(std::string_view data) {
    nv::message message;
    const auto* bytes = reinterpret_cast<const unsigned char*>(data.data());
    if (!data.empty()) message.setRaw(dataField, {bytes, bytes + data.size()});
    message.setU32(receivedField, received);
    send(TERM_DATA, message);
}

// A terminal that is restored at the next start connects to the address that it had.

void TerminalWindow::save(IMessage* record, unsigned) {
    record->set("addr", packData(address));
    record->set("user", packData(user));
}

void TerminalWindow::load(IMessage* record) {
    if (handler) return;
    unpackData(record->get("addr"), address);
    unpackData(record->get("user"), user);
    address.find('%') == string::npos ? startSession() : awaitZone(nullptr);
}

// After the login the client doesn't know the interfaces yet.
void TerminalWindow::awaitZone(IEvent*) {
    if (!closed) lookUpInterface(readNumber(address.substr(address.find('%') + 1)), this);
}

void TerminalWindow::consume(IWindowProducer*) {
    if (!closed) startSession();
}

void TerminalWindow::lookupFailed() {
    addTimer(pauseAfterFailure, bindCounted(this, &TerminalWindow::awaitZone), nullptr, false);
}

class TerminalProducer : public IWindowProducer {
public:
    explicit TerminalProducer(const nv::message& parameters) : parameters(parameters) {}

    IBase* createWindow() override { return new TerminalWindow(parameters); }
    IBase* createWindow(void*) override { return createWindow(); }
    string getType() override { return "terminal"; }
    string getSubtype() override { return packData(parameters.getU32(terminal::type)); }
    unsigned getID() override { return noID; }

private:
    const nv::message parameters;
};

class TerminalProvider : public IObjectProvider {
public:
    void provide(const string& subtype, unsigned, IObjectConsumer* consumer) override {
        nv::message parameters;
        parameters.setU32(terminal::type, unsigned(readType(unpackNumber(subtype))));
        const Reference<IWindowProducer> producer = new TerminalProducer(parameters);
        consumer->consume(producer);
    }
};

} // namespace

void openTerminal(const nv::message& parameters) {
    const Reference<IWindowProducer> producer = new TerminalProducer(parameters);
    openWindow(producer, nullptr);
}

void registerTerminalProvider() {
    static const Reference<IObjectProvider> provider = new TerminalProvider;
    registerProvider("terminal", provider);
}
