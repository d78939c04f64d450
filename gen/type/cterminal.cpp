#include "gen/type/cterminal.h"

#include "api/owners/isingleowner.h"
#include "gen/type/genericpacker.h"

namespace {

class CTerminal : public CDoit {
public:
    void realize() override {
        packer = new GenericPacker; // CType makes none without a path, but the arguments must be packed
        CDoit::realize();
    }
    void init() override {}
    void start() override { owner = createTerminalOwner(create(), openTerminal); }
};

} // namespace

CDoit& cterminal(const char* name) { return declareType<CTerminal>(name); }
