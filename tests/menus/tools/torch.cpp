/*
 * Runs Torch against a router that answers each poll with the same two flows and a row of totals.
 * The tests start runs, double-click on cells and read back which filters the window shows and
 * which it sends with the next start. Because the answers never change, whatever differs between
 * two steps comes from the window. A double click ends the run, so a further one needs a new start
 * before it.
 */
#include "demo/data/office.h"
#include "tests/menus/tools/tooltest.h"

namespace {

using namespace sample;

// The 10 occurs twice: in a row of the answer it is the source port, in the start request the port
// to filter by.
constexpr Number watched{1}, protocol{9}, srcPort{10}, portFilter{10}, dstPort{11}, vlan{12}, txRate{14};
constexpr Address src{2}, srcMask{3}, dst{5};
constexpr Address6 src6{18}, dst6{20};

class TorchMenu : public ToolTest {
protected:
    // The positions of the two flows in the table, in the order of the rows served below.
    enum { web, overIP6 };

    TorchMenu() {
        serve(torchPath,
              rows({{id(1), protocol(6), src("192.0.2.20"), srcPort(50000), dst("203.0.113.9"), dstPort(80),
                     vlan(10)},
                    {id(2), protocol(17), src6("2001:db8::1"), dst6("2001:db8::2")},
                    {txRate(2000)}}),
              startTorch, CMD_GETALL, stopTorch);
    }

    void start() {
        press("Start");
        wait(1000);
    }
    // The filters that are switched on.
    Text filters() {
        Texts inUse;
        for (const char* name : {"Src. Address", "Dst. Address", "Protocol", "Port", "VLAN Id"})
            if (isEditable(name)) inUse.push_back(textOf(name));
        return join(inUse);
    }
};

TEST_F(TorchMenu, RunsFromAnInterface) {
    open("Interfaces");
    chooseFromRowMenu("ether2", "Torch");
    wait(1000);
    EXPECT_EQ(title(), "Torch (Running)");
    EXPECT_EQ(watched.of(lastAsked(torchPath, startTorch)), ether2);
    EXPECT_EQ(column("Src."), "192.0.2.20:50000, 2001:db8::1");
    EXPECT_EQ(column("Dst."), "203.0.113.9:80 (http), 2001:db8::2");
    EXPECT_EQ(status(), "2 items|Total Tx: 2.0 kbps|Total Rx: 0 bps|Total Tx Packet: 0|Total Rx Packet: 0");
    close();
    EXPECT_EQ(asked(torchPath, stopTorch).size(), 1u);
}

TEST_F(TorchMenu, SendsWhatItShows) {
    open("Tools", "Torch");
    EXPECT_EQ(textOf("Interface"), "ether1");
    // With the blank at its end this is the button that switches the filter on; without it, "Port"
    // is the field.
    press("Port ");
    enter("Port", "8291");
    enter("Entry Timeout", "1.5");
    start();
    const nv::message started = lastAsked(torchPath, startTorch);
    EXPECT_EQ(watched.of(started), ether1);
    EXPECT_EQ(portFilter.of(started), 8291u);
    // The timeout is typed in seconds and sent in milliseconds.
    EXPECT_EQ(started.getU32(0xfe0011), 1500u);

    press("Stop");
    press("Start"); // now the port is shown by a name that others have too
    EXPECT_EQ(portFilter.of(lastAsked(torchPath, startTorch)), 8291u);
}

TEST_F(TorchMenu, ADoubleClickNarrowsItStepByStep) {
    open("Tools", "Torch");
    press("Dst. Address ");
    press("Protocol ");
    start();
    EXPECT_EQ(filters(), "0.0.0.0/0, any");

    const struct {
        int row;
        const char *column, *filters;
    } steps[] = {
        {overIP6, "VLAN Id", "0.0.0.0/0, any"},
        {web, "Tx Rate", "0.0.0.0/0, any"},
        {overIP6, "Src.", "0.0.0.0/0, 0.0.0.0/0, any"},
        {web, "Src.", "192.0.2.20, 0.0.0.0/0, any, any"},
        {web, "Dst.", "192.0.2.20, 203.0.113.9, any, any"},
        {web, "Protocol", "192.0.2.20, 203.0.113.9, tcp, any"},
        {web, "VLAN Id", "192.0.2.20, 203.0.113.9, tcp, any, 10"},
    };
    for (const auto& step : steps) {
        openRow(step.row, step.column);
        // The title has lost its "(Running)", so even a click that narrows nothing ends the run.
        // No further window opens either.
        EXPECT_EQ(windows(), "Torch") << step.column;
        EXPECT_EQ(filters(), step.filters) << step.column;
        start();
    }
    // A single address is sent with the mask that covers just itself.
    EXPECT_EQ(srcMask.of(lastAsked(torchPath, startTorch)), Ip("255.255.255.255"));

    openRow(web); // in front of the columns
    EXPECT_EQ(filters(), "0.0.0.0/0, 0.0.0.0/0, tcp, any, 10");
}

TEST_F(TorchMenu, AFlowWithoutAProtocolNarrowsNothingByIt) {
    serve(torchPath, rows({{id(1), Number{8}(2054), txRate(500)}}), startTorch, CMD_GETALL, stopTorch);
    open("Tools", "Torch");
    press("Protocol ");
    start();
    openRow(0, "Protocol");
    EXPECT_EQ(textOf("Protocol"), "any");
}

TEST_F(TorchMenu, ADoubleClickReplacesOnlyTheTypedFiltersThatItSets) {
    open("Tools", "Torch");
    start();
    press("Port ");
    enter("Src. Address", "192.0.2.99");
    enter("Dst. Address", "198.51.100.9");
    enter("Port", "8291");
    openRow(web, "Src.");
    // Only the source comes from the row. The typed destination stays, and so does port 8291,
    // which a click on this cell does not set back to "any".
    EXPECT_EQ(filters(), "192.0.2.20, 198.51.100.9, 8291");
    press("Start");
    const nv::message started = lastAsked(torchPath, startTorch);
    EXPECT_EQ(src.of(started), Ip("192.0.2.20"));
    EXPECT_EQ(dst.of(started), Ip("198.51.100.9"));
    EXPECT_EQ(portFilter.of(started), 8291u);

    // Text that is no address must not keep a double click from putting a proper one in its place.
    enter("Dst. Address", "nonsense");
    openRow(web, "Dst.");
    EXPECT_EQ(textOf("Dst. Address"), "203.0.113.9");
}

TEST_F(TorchMenu, EachWindowNarrowsItsOwnRun) {
    open("Tools", "Torch");
    start();
    press("New Window");
    start();
    openRow(web, "Dst.");
    // The narrowed window has stopped, while the first one runs on with its filter untouched.
    EXPECT_EQ(windows(), "Torch, Torch (Running)");
    EXPECT_EQ(textOf("Dst. Address"), "203.0.113.9");
    close();
    EXPECT_EQ(textOf("Dst. Address"), "0.0.0.0/0");
}

} // namespace
