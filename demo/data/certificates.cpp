// Certificates. Only their descriptions exist: there are no real keys.
#include <string>

#include "demo/data/office.h"

namespace sample {
namespace {

constexpr Flag isAuthority{12}, hasKey{17}, isDecrypted{18}, rsa{19}, dsa{21};

// The result has no key and is no authority; the callers add hasKey, the kind of key or
// isAuthority after it. The dates count from the moment of the call, so a sample has been valid
// for 30 days and stays so for 700.
Fields certificate(const string& name, const string& holder, const char* serial) {
    constexpr Texts subject{29}, issuer{28}, email{4};
    constexpr Text serialNumber{3}, alias{5};
    constexpr Number validFrom{6}, validUntil{7};
    return {listedName(name),
            subject({"CN=" + holder, "O=Demo Office"}),
            issuer({"CN=Office Authority", "O=Demo Office"}),
            email({"admin@office.example"}),
            serialNumber(serial),
            alias(holder),
            validFrom(now() - 30 * day),
            validUntil(now() + 700 * day),
            isAuthority(false)};
}

Answer importFile(DemoRouter& router, Section& certificates, const Request& request) {
    constexpr Text onlyFile{10};
    const string file = onlyFile.of(request.fields).empty() ? "office.crt" : onlyFile.of(request.fields);
    // Only the file's existence counts; its contents aren't used.
    if (!router.files->read(file)) return {ERROR_FAILED, "no such file"};
    const unsigned id = certificates.newID();
    const string name = ("cert" + std::to_string(id)).c_str();
    // change is called directly, because store would refuse a new object in this section, which
    // isn't addable. The name takes the new id, such as cert5. isDecrypted is left out, until the
    // command decrypt sets it.
    router.change(certificates, id, {true, Fields{certificate(name, file, "7F"), hasKey, rsa}});
    router.log("certificate " + name + " imported by " + request.session.user);
    return {};
}

// A command that marks all keys as decrypted, or as encrypted again. Any passphrase will do.
Section::Command turningKeys(unsigned number, bool decrypted) {
    const auto turn = [=](DemoRouter& router, Section& certificates, const Request&) {
        // The ids are collected first and the objects changed afterwards, so that the list isn't
        // changed while it is being visited.
        vector<unsigned> withKeys;
        certificates.visit(noID, 0, [&](unsigned id, const nv::message& fields) {
            if (hasKey.of(fields)) withKeys.push_back(id);
            return true;
        });
        for (unsigned id : withKeys) router.set(certificates, id, isDecrypted(decrypted));
        return Answer{};
    };
    return {number, turn, DemoRouter::writePolicy};
}

} // namespace

// clang-format off
void addCertificates(DemoRouter& router) {
    // decrypt counts on to 2, while resetKeys is set to 4, so a name put between them would get 3.
    enum : unsigned { importCommand = 1, decrypt, resetKeys = 4 };
    router.add({.path = {19, 1}, .name = "certificate", .access = Section::editable | Section::removable,
                .commands = {{importCommand, importFile, DemoRouter::writePolicy}, turningKeys(decrypt, true), turningKeys(resetKeys, false)}}, {
        {id(webCertificate), certificate("web", "router.office.example", "1A2B"), hasKey, isDecrypted, rsa},
        {certificate("authority", "Office Authority", "01"), isAuthority},
        {certificate("tunnel", "tunnel.office.example", "1A2C"), hasKey, dsa},
    });
}
// clang-format on

} // namespace sample
