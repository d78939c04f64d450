/*
 * Edits the router's services and checks what becomes of their certificate. The constructor serves
 * one service without the field, one whose certificate is listed and one whose certificate is not,
 * and each test opens another of them and reads the save.
 */
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;

const Path servicesPath{68, 1};
constexpr sample::Text name{1};
constexpr Number servicePort{2}, certificate{5};
constexpr NestedList availableFrom{6};

class ServicesMenu : public IpTest {
protected:
    ServicesMenu() {
        serveList({19, 1}, {{id(3), listedName("office")}});
        serveList(servicesPath, {{name("telnet"), servicePort(23)},
                                 {name("www-ssl"), servicePort(443), certificate(3)},
                                 {name("api-ssl"), servicePort(8729), certificate(77)}});
    }
};

TEST_F(ServicesMenu, OneWithoutACertificateNeitherShowsNorSendsAny) {
    open("IP", "Services");
    // A service without the field has an empty cell; "none" is kept for one that could have a
    // certificate.
    EXPECT_EQ(cell("telnet", "Certificate"), "");
    openRow("telnet");
    EXPECT_FALSE(hasField("Certificate"));
    // Ports from 1 on are accepted, up to the 65535 entered next.
    enter("Port", "0");
    expectRefused("Port");
    enter("Port", "65535");
    enter("Available From", "192.0.2.0/24");
    enter("Available From", "2001:db8::/32", 1);
    press("OK");
    const nv::message saved = lastAsked(servicesPath, CMD_SETOBJ);
    EXPECT_EQ(certificate.of(saved), 0u);
    // An IPv4 network is sent as address and mask, an IPv6 network as address and prefix length,
    // each in fields of its own.
    expectElements(availableFrom.of(saved), {{Address{1}("192.0.2.0"), Address{2}("255.255.255.0")},
                                             {Address6{3}("2001:db8::"), Number{4}(32)}});
    EXPECT_EQ(cell("telnet", "Certificate"), "");
}

TEST_F(ServicesMenu, TakingTheCertificateAwayReachesTheRouter) {
    open("IP", "Services");
    openRow("www-ssl");
    EXPECT_EQ(choices("Certificate"), "none, office");
    unset("Certificate");
    press("OK");
    // Taking away is sent as 0, and the field remains, so the service still shows "none" and can
    // be given a certificate again.
    EXPECT_TRUE(lastAsked(servicesPath, CMD_SETOBJ).includes(certificate(0)));
    EXPECT_EQ(cell("www-ssl", "Certificate"), "none");
    openRow("www-ssl");
    EXPECT_TRUE(hasField("Certificate"));
}

TEST_F(ServicesMenu, ASaveKeepsACertificateThatIsNotListed) {
    open("IP", "Services");
    openRow("api-ssl");
    enter("Port", "8730");
    press("OK");
    // Only the port was touched, so the id 77 has to come back though no name belongs to it.
    EXPECT_EQ(certificate.of(lastAsked(servicesPath, CMD_SETOBJ)), 77u);
}

} // namespace
