/*
 * Implements memory blocks as entries in a handle table that owns them. Locking only looks up the
 * block's fixed address and keeps no count, so unlocking changes nothing and a block lives until
 * GlobalFree takes it out.
 */
#include <cstdlib>
#include <cstring>

#include "platform/exchange.h"
#include "platform/handles.h"
#include "platform/testing.h"

namespace {

struct Block {
    // calloc may return null for zero bytes, which GlobalAlloc would take for a lack of memory. So
    // an empty block gets one byte, while its size stays 0.
    explicit Block(std::size_t size) : size(size), bytes(std::calloc(size ? size : 1, 1)) {}
    ~Block() { std::free(bytes); }

    const std::size_t size;
    void* const bytes;
};

// Never destroyed: blocks are released from exit handlers too.
HandleTable<Block>& blocks() {
    static auto* table = new HandleTable<Block>;
    return *table;
}

} // namespace

HGLOBAL GlobalAlloc(UINT, std::size_t size) {
    if (testdesk::takeFailure("GlobalAlloc")) return 0;
    auto block = std::make_unique<Block>(size);
    if (block->bytes) return blocks().add(std::move(block));
    SetLastError(ERROR_NOT_ENOUGH_MEMORY);
    return 0;
}

void* GlobalLock(HGLOBAL handle) {
    Block* block = blocks().find(handle);
    return block ? block->bytes : nullptr;
}

BOOL GlobalUnlock(HGLOBAL handle) { return blocks().find(handle) != nullptr; }

std::size_t GlobalSize(HGLOBAL handle) {
    Block* block = blocks().find(handle);
    return block ? block->size : 0;
}

// A handle that isn't in the table comes back as it was, which tells the caller that nothing was
// freed.
HGLOBAL GlobalFree(HGLOBAL handle) { return blocks().take(handle) ? 0 : handle; }

// If pUnkForRelease is set, that object is responsible for the data, so the block itself is not
// freed here. The medium is cleared at the end, so releasing it again does nothing.
void ReleaseStgMedium(STGMEDIUM* medium) {
    if (medium->pUnkForRelease)
        medium->pUnkForRelease->Release();
    else if (medium->tymed == TYMED_HGLOBAL)
        GlobalFree(medium->hGlobal);
    else if ((medium->tymed == TYMED_ISTREAM || medium->tymed == TYMED_ISTORAGE) && medium->pstm)
        medium->pstm->Release();
    *medium = {};
}
