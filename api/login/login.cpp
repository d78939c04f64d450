#include "api/login/login.h"

#include "api/login/boards.h"
#include "api/login/md5.h"
#include "api/routing/handler.h"
#include "api/routing/looper.h"
#include "base/client.h"
#include "base/listeners.h"
#include "base/log.h"
#include "wtk/persist/settings.h"

string boardArch, boardName, daughter, boardFamily;
unsigned qsCaps;

static constexpr unsigned loginPath[] = {13, 4, noID}, quickSetPath[] = {120, noID},
                          preferencesPath[] = {13, 6, noID};
enum : unsigned { loginCommand = 1, challengeCommand = 4, capsCommand = 5 };

// The fields of the login's request and of its reply
static constexpr unsigned userField = 1, passwordField = 3, challengeField = 9, responseField = 10;
static constexpr unsigned policyField = 0xb, architectureField = 0x11, boardField = 0x12,
                          defaultConfigurationField = 0x13, daughterField = 0x14, boardNameField = 0x15;
// The field of the reply to capsCommand
static constexpr unsigned capsField = 1;
// The fields of the preferences. A text and an array may have the same number.
static constexpr unsigned ownerField = 1, blobsField = 1, manualAddressField = 2;

static constexpr unsigned farewellTime = 5000; // milliseconds that the closing client waits for the router

Login* getLogin() {
    static auto& login = *new Reference<Login>(new Login);
    return login;
}

string Login::getBoardArch() { return boardArch; }

void Login::login(const string& newUser, const string& newPassword, EventListener* listener) {
    resultListener = listener;
    user = newUser;
    password = newPassword;
    nv::message request;
    getGlobalHandler()->request(challengeCommand, loginPath, request, bindMember(this, &Login::onChallenge),
                                0);
}

// The response to a challenge, which proves that the user knows the password: a zero byte, then the MD5
// digest of a zero byte, the password and the challenge.
static nv::bytes respond(const string& password, const nv::bytes& challenge) {
    nv::bytes secret{0};
    const auto* characters = reinterpret_cast<const unsigned char*>(password.begin());
    secret.insert(secret.end(), characters, characters + password.size());
    secret.insert(secret.end(), challenge.begin(), challenge.end());
    nv::bytes response = md5(secret);
    response.insert(response.begin(), 1, 0);
    return response;
}

void Login::onChallenge(IMessageEvent* event) {
    const nv::message reply = event->getMessage();
    nv::message request;
    request.setString(userField, user);
    if (!isError(reply) && reply.hasField(nv::rawType | challengeField)) {
        cout << "got challenge" << endl;
        const nv::bytes challenge = reply.getRaw(challengeField);
        request.setRaw(challengeField, challenge);
        request.setRaw(responseField, respond(password, challenge));
    } else {
        cout << "ERROR: could not get challenge (using regular login)" << endl;
        request.setString(passwordField, password);
    }
    getGlobalHandler()->request(loginCommand, loginPath, request, bindMember(this, &Login::onLoginReply), 0);
}

void Login::onLoginReply(IMessageEvent* event) {
    const nv::message reply = event->getMessage();
    if (isError(reply)) {
        logMessage(reply);
        cout << "ERROR: while logging in" << endl;
        return tell(std::exchange(resultListener, nullptr), new LoginEvent(false));
    }
    policy = reply.getU32(policyField);
    defaultConfiguration = reply.getBool(defaultConfigurationField);
    boardArch = reply.getString(architectureField);
    boardName = reply.getString(boardNameField);
    daughter = nameOfDaughter(reply.getString(daughterField));
    const string board = reply.getString(boardField);
    boardFamily = familyOfBoard(board, boardName);
    cout << "boardArch=<" << boardArch << ">" << endl;
    cout << "board=" << board << endl;
    cout << "boardname=" << boardName << endl;

    nv::message request;
    getGlobalHandler()->request(capsCommand, quickSetPath, request, bindMember(this, &Login::onCapsReply), 0);
    loggedIn = true;
    cout << "logged in!!!" << endl;
}

void Login::onCapsReply(IMessageEvent* event) {
    qsCaps = event->getMessage().getU32(capsField);
    cout << "got qs caps=" << qsCaps << endl;
    tell(std::exchange(resultListener, nullptr), new LoginEvent(true));
}

// Preferences

// A host can keep its layout elsewhere: then the router's copy is neither used nor touched.
static bool keepsLayoutOnRouter() { return getRunOption("persist") != "0"; }

void Login::requestPreferences(void (Login::*reply)(IMessageEvent*), unsigned timeout) {
    nv::message request;
    request.setString(ownerField, user);
    getGlobalHandler()->request(CMD_GET, preferencesPath, request, bindMember(this, reply), timeout);
}

void Login::loadPreferences(EventListener* listener) {
    preferencesListener = listener;
    requestPreferences(&Login::onPreferences, 0);
}

void Login::onPreferences(IMessageEvent* event) {
    const nv::message reply = event->getMessage();
    cout << "got prefs" << endl;
    preferencesKnown = !isError(reply);
    if (preferencesKnown) {
        manualAddress = reply.getString(manualAddressField);
        const vector<nv::bytes> blobs = reply.getRawArray(blobsField);
        cout << "loading settings cfg.size=" << blobs.size() << endl;
        if (keepsLayoutOnRouter()) {
            loadSettings(blobs);
            cout << "settings loaded" << endl;
        }
    }
    tell(preferencesListener, new LoginEvent(preferencesKnown));
}

void Login::savePreferences(EventListener* listener) {
    savedListener = listener;
    const bool saves = loggedIn && keepsLayoutOnRouter();
    if (saves && !preferencesKnown) {
        preferencesListener = nullptr; // a late reply to loadPreferences must not reach it now
        return requestPreferences(&Login::onLastPreferences, farewellTime);
    }
    if (saves) sendPreferences();
    tell(savedListener, new LoginEvent(saves));
}

void Login::onLastPreferences(IMessageEvent* event) {
    unsigned error;
    const bool refused = isError(event->getMessage(), &error) && error != ERROR_TIMEOUT;
    if (refused) sendPreferences();
    tell(savedListener, new LoginEvent(refused));
}

void Login::sendPreferences() {
    nv::message request;
    request.setString(ownerField, user);
    cout << "saving settings" << endl;
    saveSettings(*request.rawArrayRef(blobsField));
    getGlobalHandler()->send(CMD_SET, preferencesPath, request);
}
