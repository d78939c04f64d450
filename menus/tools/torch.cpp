// Torch: the traffic that passes an interface just now, flow by flow.
#include "menus/menus.h"
#include "menus/shared/addresses.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/portnames.h"
#include "menus/tools/torchfocus.h"

// Describes the Torch window as one query: a form of arguments, a table of flows and a status bar
// with totals. A box under "Collect" feeds a condition of the form, and the filter that names this
// condition in when() depends on it. A double click in the table leads to torchfocus.cpp, which
// looks up boxes, filters and flow values by their slot names. Those names must therefore stay
// equal in both files, down to the blank at the end.
enum : unsigned { startTorch = 1, stopTorch };
// The last two lie outside what a user can type as a number: protocols end at 255 and VLAN ids at
// 4095. So "any" can't be mistaken for a real value.
static constexpr unsigned allFrames = 3, anyProtocol = 256, anyVlan = 0xFFFF;

// clang-format off
static constexpr MapEntry ipProtocols[] = {
    {anyProtocol, "any"}, {1, "icmp"}, {6, "tcp"}, {17, "udp"}, {4, "ip-encap"}, {50, "ipsec"},
    {2, "igmp"}, {12, "pup"}, {3, "ggp"}, {8, "egp"}, {89, "ospf"}, {}};

// The keys are decimal, though the form and the table show other numbers in hexadecimal: 2048 is
// 0x800 and 34525 is 0x86DD.
static constexpr MapEntry ethernetProtocols[] = {
    {allFrames, "all"}, {4, "802.2"}, {96, "loop"}, {2048, "ip"}, {2054, "arp"}, {32821, "rarp"}, {33024, "vlan"},
    {33079, "ipx"}, {34525, "ipv6"}, {34915, "pppoe discovery"}, {34916, "pppoe"}, {}};

// Each check box under "Collect" enables the filter of the same name. A blank at the end of the box's name
// keeps the two slots apart.
static SlotList& arguments() {
    // A further filter needs three parts that agree: a box, a when() on the filter and an scond
    // that joins the two. The timeout is kept in thousandths of a second, so 3000 stands for 3 s
    // and the range runs from 1 s to an hour. torchForm() must stay in the list, because the
    // double click reads and reloads the editors that it notes.
    return slotList() | with({
        sgridCell("Basic"),
        senum("Interface").id(1_u32)                | values(ifacePath()),
        sinterval("Entry Timeout").id(0xfe0011_u32) | scale(1000) | range(1000, 3600000) | def(3000) | unit("s"),
        sslotGrid("Collect") | with({
            sbool("Src. Address ").id(100_bool)  | def(true),
            sbool("Dst. Address ").id(101_bool)  | def(true),
            sbool("Src. Address6 ").id(105_bool) | def(true),
            sbool("Dst. Address6 ").id(106_bool) | def(true),
            sbool("MAC Protocol ").id(107_bool),
            sbool("Protocol ").id(102_bool),
            sbool("Port ").id(103_bool),
            sbool("VLAN Id ").id(104_bool),
        }),

        sgridCell("Filters"),
        snetwork("Src. Address").id(2_be32, 3_be32)     | when("src"),
        snetwork("Dst. Address").id(5_be32, 6_be32)     | when("dst"),
        snetwork6("Src. Address6").id(18_addr6, 19_u32) | when("src6"),
        snetwork6("Dst. Address6").id(20_addr6, 21_u32) | when("dst6"),
        senum("MAC Protocol").id(8_u32)                 | when("macproto") | def(allFrames) | values(ethernetProtocols) | otherwise(snumber() | hexadecimal),
        senum("Protocol").id(9_u32)                     | when("proto") | def(anyProtocol) | values(ipProtocols) | otherwise(snumber() | range(1, 255)),
        senum("Port").id(10_u32)                        | when("port") | def(anyPort) | values(joinEnums(portNameTable(), {{anyPort, "any"}})) | otherwise(snumber() | range(1, 65535)),
        senum("VLAN Id").id(12_u32)                     | when("vid") | def(anyVlan) | values({{anyVlan, "any"}}) | otherwise(snumber() | range(0, 4095)),
        torchForm(),

        scond("src").on("Src. Address ", createTruePredicate()),
        scond("dst").on("Dst. Address ", createTruePredicate()),
        scond("src6").on("Src. Address6 ", createTruePredicate()),
        scond("dst6").on("Dst. Address6 ", createTruePredicate()),
        scond("macproto").on("MAC Protocol ", createTruePredicate()),
        scond("proto").on("Protocol ", createTruePredicate()),
        scond("port").on("Port ", createTruePredicate()),
        scond("vid").on("VLAN Id ", createTruePredicate()),
    });
}

// torchfocus.cpp refers to columns by their index, so the first five columns must keep their order.
static SlotList& flow() {
    // Each stuple counts as one column, so the source is column 2, the destination 3 and the VLAN
    // id 4. Add new columns behind these. The address slots must stay unions with IPv4 as their
    // first alternative, since findIP4Address casts them without a check.
    return slotList() | with({
        snumber("Eth. Protocol").id(8_u32)   | optional | hexadecimal | values(ethernetProtocols) | width(40),
        snumber("Protocol").id(9_u32)        | optional | values(ipProtocols) | width(35),
        stuple("Src.")                       | separator(":") | width(140) | with({
            eitherAddress("Src. Address", 2_be32, 18_addr6) | optional,
            snumber("Src. Port").id(10_u32)                 | optional | values(portNameTable()),
        }),
        stuple("Dst.")                       | separator(":") | width(140) | with({
            eitherAddress("Dst. Address", 5_be32, 20_addr6),
            snumber("Dst. Port").id(11_u32)                 | optional | values(portNameTable()),
        }),
        snumber("VLAN Id").id(12_u32)        | optional | width(45),
        sbitrate("Tx Rate").id(14_u32)       | width(55),
        sbitrate("Rx Rate").id(15_u32)       | width(55),
        snumber("Tx Packet Rate").id(16_u32) | width(55),
        snumber("Rx Packet Rate").id(17_u32) | width(55),
        scustom(narrowTorchOnDoubleClick),
    });
}

// Ids 14 to 17 occur twice: in a flow they are the rates of that flow, in the status bar the
// totals.
static CQuery& torch() {
    return cquery("Torch").path(45, 5) | startCommand(startTorch) | cancelCommand(stopTorch)
            | with({arguments()}) | withReply({flow()}) | withStatus({
        sstatusBar() | with({
            sbitrate("Total Tx").id(14_u32),
            sbitrate("Total Rx").id(15_u32),
            sdecimal("Total Tx Packet").id(16_u32),
            sdecimal("Total Rx Packet").id(17_u32),
        }),
    });
}
// clang-format on

IService* torchService() { return CService("Tools", "Torch", "Torch", 500).add(torch()).service(); }
