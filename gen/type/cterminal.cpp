#include "gen/type/cterminal.h"

#include "api/owners/isingleowner.h"
#include "gen/type/genericpacker.h"

namespace {

class CTerminal : public CDoit {
public:
    void realize() override {
        packer = new GenericPacker; // its arguments go into a message although it has no path
        CDoit::realize();
    }
    void init() override {}
    void start() override { owner = createTerminalOwner(create(), openTerminal); }
};

} // namespace

CDoit& cterminal(const char* name) { return declareType<CTerminal>(name); }
