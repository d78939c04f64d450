// Certificates: the router's certificates and their keys, which are imported from its files.
#include "menus/shared/certificates.h"

#include "gen/menu.h"
#include "menus/files/files.h"
#include "menus/menus.h"

// Numbers of the commands that the buttons at the end of certificates() send.
static constexpr unsigned importFiles = 1, decrypt = 2, resetKeys = 4;

// clang-format off
static CType& certificates() {
    // Rows can be removed but not added by hand, since certificates arrive through "Import". Only
    // "Name" and "CA" can be edited; the other columns are readOnly. "Import" and "Decrypt" both
    // send the passphrase in field 16, and resetOnOpen keeps one that was typed earlier from
    // turning up when the dialog is opened again. "Reset Keys" is marked noObject because it isn't
    // aimed at a selected certificate, unlike "Decrypt".
    return cmap("Certificates").path(certPath()) | noAdd | removable | with({
        sstring("Name").id(0xfe0010_string)                | width(80),
        sstringArray("Subject").id(29_strings).view(20, 4) | readOnly | width(120),
        sstringArray("Issuer").id(28_strings).view(20, 4)  | readOnly | width(120),
        sstring("Serial Number").id(3_string)              | readOnly,
        sstringArray("Email").id(4_strings)                | readOnly,
        sstring("Alias").id(5_string)                      | readOnly,
        sdate("Invalid Before").id(6_u32)                  | readOnly,
        sdate("Invalid After").id(7_u32)                   | readOnly,
        sbool("CA").id(12_bool)                            | width(60),
        sflag("decrypted private key", 'K').id(18_bool)    | flagGroup(1),
        sflag("private key", 'Q').id(17_bool)              | flagGroup(1),
        sflag("rsa", 'R').id(19_bool)                      | flagGroup(2),
        sflag("dsa", 'D').id(21_bool)                      | flagGroup(2),
        sdoit("Import")     | command(importFiles) | resetOnOpen | with({
            sstring("Only File").id(10_string) | values(filePath()),
            ssecret("Passphrase").id(16_string),
        }),
        sdoit("Decrypt")    | command(decrypt) | resetOnOpen | with({
            ssecret("Passphrase").id(16_string),
        }),
        sdoit("Reset Keys") | command(resetKeys) | noObject,
    }) | named("Certificate", "Name");
}
// clang-format on

IService* certificatesService() {
    return CService("System", "Certificates", "Certificate List", 500).add(certificates()).service();
}
