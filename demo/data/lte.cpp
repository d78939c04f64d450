// The modem: its interface, the cells that it sees, and what it says of itself.
#include <algorithm>

#include "demo/data/interfaces.h"

namespace sample {
namespace {

constexpr Text signal{10}, technology{16};

// clang-format off
// The scan finds one more cell each second.
void scan(const nv::message&, unsigned seconds, nv::message& reply) {
    constexpr Text cellOperator{11};
    constexpr Number code{12};
    constexpr Flag current{13}, available{14}, forbidden{15};
    vector<Fields> cells{
        {id(1), cellOperator("Example Mobile"), code(99901), technology("LTE"), signal("-71"), current},
        {id(2), cellOperator("Example Mobile"), code(99901), technology("3G"),  signal("-83"), available},
        {id(3), cellOperator("Sample Telecom"), code(99902), technology("LTE"), signal("-95"), available},
        {id(4), cellOperator("Test Network"),   code(99999), technology("GSM"),                forbidden},
    };
    cells.resize(std::min<unsigned>(cells.size(), seconds + 1));
    NestedList{STD_OBJS}.set(reply, cells);
}

void tellOfModem(const nv::message&, unsigned seconds, nv::message& reply) {
    constexpr Text pinStatus{1}, manufacturer{2}, model{3}, revision{4}, serialNumber{5}, status{7}, functionality{8},
                   cellOperator{9}, userCommand{17}, frameErrors{18};
    reply.merge(Fields{status("call in progress"), pinStatus("not required"), functionality("full"),
                       manufacturer("Example Modems"), model("EM-4"), revision("1.07"), serialNumber("000000000012345"),
                       cellOperator("Example Mobile"), technology("LTE"), signal(seconds % 3 ? "-71 dBm" : "-73 dBm"),
                       frameErrors("0.1%"), userCommand("OK")});
}

} // namespace

void addLte(DemoRouter& router) {
    constexpr Text pin{1006}, modemInit{1007}, accessPoint{1008}, user{1010}, password{1011};
    constexpr Number networkMode{1009};
    iface::add(router, {{iface::create(lte1, "lte1", iface::lte), user("office"), password("example"), networkMode(3), pin("0000"),
                         accessPoint("internet"), modemInit("ATZ"), comment("second provider")}});
    router.tools.push_back({{20, 61}, CMD_START, CMD_GETALL, CMD_CANCEL, scan});
    router.tools.push_back({{20, 61}, 2, 1, 3, tellOfModem});
}

} // namespace sample
