// Logging in, and what the router keeps for each user.
#include <cstdio>
#include <random>

#include "api/login/md5.h"
#include "demo/data/office.h"
#include "platform/system.h"

namespace {

enum : unsigned { loginCommand = 1, challengeCommand = 4, capabilitiesCommand = 5 };
enum : unsigned { keepConfiguration = 11, removeConfiguration = 12 };

// Groups are read here by the numbers that demo/data/users.cpp gives them: groupPolicy is the
// field `allowed` of a group.
const Path userPath{13, 1}, groupPath{13, 2}, loginPath{13, 4};
constexpr sample::Text userName{1};
constexpr sample::Number userGroup{2}, userKind{18}, groupPolicy{2};

// Lets a session in and answers a few requests that belong to a logged-in user. A client may first
// ask for a challenge, which is kept in the session, and then logs in; `login` fills in the
// session's user, id and policy, and an empty user name means that nobody is logged in.
// Preferences are read from their file at the first request for them, and the whole file is
// written again at each change.
class LoginService : public Service {
public:
    explicit LoginService(DemoRouter& router) : router(router) {}
    bool answer(const Request& request, Answer& answer) override;
    void sessionClosed(Session& session) override;

private:
    void challenge(const Request& request, Answer& answer);
    void login(const Request& request, Answer& answer);
    bool isRightPassword(const Request& request, const string& password) const;
    void listAsActive(Session& session, const nv::message& user);
    bool answerPreferences(const Request& request, Answer& answer);
    bool answerDefaultConfiguration(const Request& request, Answer& answer);

    void loadPreferences();
    void savePreferences() const;

    DemoRouter& router;
    map<string, vector<nv::bytes>> preferences; // by user
    bool isLoaded = false;
    map<Session*, unsigned> activeUsers; // each session's row in the list of active users, until it closes
};

} // namespace

Service* createLoginService(DemoRouter& router) { return new LoginService(router); }

bool LoginService::answer(const Request& request, Answer& answer) {
    // Challenge and login come before the test of the session's user, because at that point there
    // is none yet.
    if (request.path == loginPath && request.command == challengeCommand) {
        challenge(request, answer);
        return true;
    }
    if (request.path == loginPath && request.command == loginCommand) {
        login(request, answer);
        return true;
    }
    // Answering true here ends the request with a refusal, whichever path it has. Other services
    // are covered by this only if they are asked after this one.
    if (request.session.user.empty()) {
        answer.error = ERROR_NOTALLOWED;
        return true;
    }
    if (request.path == Path{120} && request.command == capabilitiesCommand) {
        answer.fields.setU32(1, 3); // the radio can be a station and an access point
        return true;
    }
    if (request.path == Path{1} && request.command == CMD_NOOP) return true;
    if (request.path == Path{13, 6}) return answerPreferences(request, answer);
    if (request.path == Path{24, 8}) return answerDefaultConfiguration(request, answer);
    return false;
}

void LoginService::challenge(const Request& request, Answer& answer) {
    // A router without challenges has the password itself in field 3 of the login, as
    // isRightPassword expects.
    if (!router.knowsChallenges) {
        answer.error = ERROR_NOTIMP;
        return;
    }
    std::random_device random;
    // A new challenge replaces the session's earlier one, so a login must answer the latest. The
    // cast keeps the low 8 bits of each random number.
    request.session.challenge.resize(16);
    for (unsigned char& byte : request.session.challenge) byte = static_cast<unsigned char>(random());
    answer.fields.setRaw(9, request.session.challenge);
}

bool LoginService::isRightPassword(const Request& request, const string& password) const {
    if (!router.knowsChallenges) return request.fields.getString(3) == password;
    const nv::bytes& challenge = request.session.challenge;
    // The digest is taken over a zero byte, the password and the challenge: for a password of 5
    // characters, 1 + 5 + 16 = 22 bytes. The response has a zero byte in front too, so it is 17
    // bytes long.
    nv::bytes secret{0};
    secret.insert(secret.end(), reinterpret_cast<const unsigned char*>(password.begin()),
                  reinterpret_cast<const unsigned char*>(password.end()));
    secret.insert(secret.end(), challenge.begin(), challenge.end());
    nv::bytes response = md5(secret);
    response.insert(response.begin(), 1, 0);
    // Without a challenge from this session there is nothing to compare with, so an empty one is
    // refused outright.
    return !challenge.empty() && request.fields.getRaw(9) == challenge &&
           request.fields.getRaw(10) == response;
}

void LoginService::login(const Request& request, Answer& answer) {
    using namespace sample;
    Session& session = request.session;
    Section& users = *router.objects.find(userPath, false);
    const string name = userName.of(request.fields);
    const unsigned userID = users.find(userName(name));
    const nv::message user = users.get(userID).fields;
    // The test for noID comes first, so passwordOf is not asked about an unknown user. An unknown
    // name, a disabled user and a wrong password all get the same error.
    if (userID == noID || disabled.of(user) || !isRightPassword(request, router.passwordOf(userID))) {
        router.log("login failure for user " + name + " via gradek", {topic::system, topic::error});
        answer.error = ERROR_FAILED;
        return;
    }
    session.user = name;
    session.userID = userID;
    // The bits come from the group's row as it is at login, and are kept in the session.
    session.policy = groupPolicy.of(router.objects.find(groupPath, false)->get(userGroup.of(user)).fields);
    // The session's user must be set by now, since the row takes its name from there.
    listAsActive(session, user);
    router.log("user " + name + " logged in via gradek");
    // The client learns the policies that both the router and the group allow. If the router
    // allows 0x7ffe, a user of the read group gets 0x1e4e.
    answer.fields.setU32(0xb, router.policy & session.policy);
    answer.fields.setString(0x11, router.board.architecture);
    answer.fields.setString(0x12, router.board.model);
    answer.fields.setString(0x14, "none");
    answer.fields.setString(0x15, router.board.name);
    answer.fields.setBool(0x13, router.hasDefaultConfiguration);
}

void LoginService::listAsActive(Session& session, const nv::message& user) {
    using namespace sample;
    constexpr Text name{2};
    constexpr Number since{1}, via{4}, kind{6}, group{8};
    constexpr Address from{3};
    constexpr unsigned gradek = 1;
    Section& active = *router.objects.find(loginPath, false);
    // A session that logs in again keeps its row: insertUnique then answers the entry that is
    // there, and the new id goes unused. The row is simply written again for the new user.
    const unsigned row = activeUsers.insertUnique(&session, active.newID()).first->value;
    router.change(active, row,
                  {true, Fields{name(session.user), since(router.getTime()), from("127.0.0.1"), via(gradek),
                                kind(userKind.of(user)), group(userGroup.of(user))}});
}

void LoginService::sessionClosed(Session& session) {
    const auto found = activeUsers.find(&session);
    // A session that did not get as far as logging in has no row, and leaves no line in the log.
    if (found == activeUsers.end()) return;
    const unsigned row = found->value;
    activeUsers.erase(found);
    router.change(*router.objects.find(loginPath, false), row, {});
    router.log("user " + session.user + " logged out");
}

// Preferences. The file holds, for each user, the length of a message (4 bytes) and the message.

bool LoginService::answerPreferences(const Request& request, Answer& answer) {
    if (!isLoaded) loadPreferences();
    if (request.command == CMD_GET) {
        answer.fields.setString(2, router.manualAddress);
        // A user without preferences gets an empty entry here, and so an empty array.
        answer.fields.setRawArray(1, preferences[request.session.user]);
    } else if (request.command == CMD_SET) {
        // The new array takes the place of the user's whole old one; nothing is merged.
        preferences[request.session.user] = request.fields.getRawArray(1);
        savePreferences();
    } else {
        return false;
    }
    return true;
}

void LoginService::loadPreferences() {
    // Set before the file is opened, so that a missing file isn't tried again at each request.
    isLoaded = true;
    FILE* file = router.preferencesFile.empty() ? nullptr : std::fopen(router.preferencesFile.c_str(), "rb");
    if (!file) return;
    // The end of the file, a length above 0xFFFF or a message cut short ends the reading, and the
    // entries read up to then are kept.
    for (unsigned length; std::fread(&length, sizeof length, 1, file) == 1 && length <= 0xFFFF;) {
        nv::bytes flat(length);
        if (std::fread(flat.begin(), 1, length, file) != length) break;
        const nv::message entry(flat);
        // Number 1 is used twice, for the user's name and for the array. They don't collide,
        // because a field's type is part of its key.
        preferences[entry.getString(1)] = entry.getRawArray(1);
    }
    std::fclose(file);
}

void LoginService::savePreferences() const {
    if (router.preferencesFile.empty()) return;
    // Everything goes into a second file, which replaces the real one only when it is complete. If
    // writing fails, the old preferences stay as they were.
    const string fresh = router.preferencesFile + ".new";
    FILE* file = std::fopen(fresh.c_str(), "wb");
    if (!file) return;
    bool good = true;
    for (const auto& [user, blobs] : preferences) {
        nv::message entry;
        entry.setString(1, user);
        entry.setRawArray(1, blobs);
        nv::bytes flat;
        // An entry that can't be flattened is left out, and the other users are still saved.
        if (!entry.flatten(flat)) continue;
        const unsigned length = flat.size();
        // After the first failure `good` stays false, and nothing more is written.
        good = good && std::fwrite(&length, sizeof length, 1, file) == 1 &&
               std::fwrite(flat.begin(), 1, length, file) == length;
    }
    // Buffered bytes may reach the disk only on closing, so the result of fclose counts too. It
    // stands on the left of && so that the file is closed even after a failure.
    good = std::fclose(file) == 0 && good;
    if (good) MoveFileExA(fresh.c_str(), router.preferencesFile.c_str(), MOVEFILE_REPLACE_EXISTING);
}

bool LoginService::answerDefaultConfiguration(const Request& request, Answer& answer) {
    // While the flag is false, each request on this path fails, CMD_GET too. Keeping and removing
    // both just clear the flag, and `login` then reports false in field 0x13.
    if (!router.hasDefaultConfiguration) {
        answer.error = ERROR_FAILED;
    } else if (request.command == CMD_GET) {
        answer.fields.setString(
            2, "ether1 is the way to the provider.\r\nether2 and ether3 share 192.0.2.1/24.");
        answer.fields.setString(3, "add address 192.0.2.1/24 to bridge1");
    } else if (request.command == keepConfiguration || request.command == removeConfiguration) {
        router.hasDefaultConfiguration = false;
    } else {
        return false;
    }
    return true;
}
