#pragma once

#include "tests/menus/menutest.h"

// For the tools that run on the router: one that answers every poll alike.
class ToolTest : public MenuTest {
protected:
    static inline const Path pingPath{22}, torchPath{45, 5};
    enum : unsigned { startTorch = 1, stopTorch };

    void serve(const Path& path, const sample::Fields& answer, unsigned start = CMD_START,
               unsigned poll = CMD_GETALL, unsigned cancel = CMD_CANCEL) {
        const auto report = [answer](const nv::message&, unsigned, nv::message& reply) { reply = answer; };
        router.tools = {{path, start, poll, cancel, report}};
    }
    static nv::message rows(const vector<sample::Fields>& all) { return sample::NestedList{STD_OBJS}(all); }
};
