// IP > Services: the ways in which the router can be managed, and from where.
#include "menus/menus.h"
#include "menus/shared/addresses.h"
#include "menus/shared/certificates.h"
#include "menus/shared/icons.h"

// The router leaves the field out for a service that can't use a certificate. A service that can use a
// certificate but has none shows "none".
static constexpr unsigned takesNoCertificate = noID, noCertificate = 0;

// clang-format off
static CMap& services() {
    return cmap("Services").path(68, 1) | noAdd | refetchEach | icon(serviceIcon) | with({
        sstring("Name").id(1_string)            | readOnly | width(80),
        snumber("Port").id(2_u32)               | range(1, 65535) | width(60),
        smulti("Available From").id(6_messages) | of(eitherNetwork(snetwork().id(1_be32, 2_be32), snetwork6().id(3_addr6, 4_u32))) | width(160),
        senum("Certificate").id(5_u32)          | values(defenum(certPath(), noCertificate, "none")) | when("cert") | width(100)
                                                | optional | def(takesNoCertificate) | unsetValue(noCertificate),
        senable(), sinvalid(),

        scond("cert").on("Certificate", createNotEqualPredicate(takesNoCertificate)) | omitUnless,
    }) | named("IP Service", "Name");
}
// clang-format on

IService* ipServicesService() {
    return CService("IP", "Services", "IP Service List", 500).add(services()).service();
}
