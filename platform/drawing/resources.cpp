/*
 * Finds bitmap resources in a module's tables and turns them into bitmaps. A search yields a
 * handle into one list shared by all modules, and LockResource turns that handle back into the
 * resource's data. LoadBitmapA goes through the same steps and then builds a bitmap from the data.
 * The list only grows, so a handle stays valid once it is given out.
 */
#include "platform/drawing/resources.h"

#include <algorithm>
#include <vector>

#include "platform/drawing.h"

const ModuleResources& resourcesOf(HMODULE module) {
    return *static_cast<const ModuleResources*>(module ? module : thisModule);
}

// Every bitmap resource that FindResourceA has found, in any module. A resource's handle is its index + 1.
static std::vector<const BitmapResource*>& foundBitmaps() {
    static auto& found = *new std::vector<const BitmapResource*>;
    return found;
}

// Finding the same resource again gives the same handle. The first one gets 0 + 1 = 1, which keeps
// 0 free for failure.
static HRSRC handleOf(const BitmapResource* bitmap) {
    auto& found = foundBitmaps();
    const std::size_t place = std::ranges::find(found, bitmap) - found.begin();
    if (place == found.size()) found.push_back(bitmap);
    return HRSRC(place + 1);
}

static const BitmapResource* findResource(HRSRC resource) {
    if (resource && resource <= foundBitmaps().size()) return foundBitmaps()[resource - 1];
    SetLastError(ERROR_INVALID_HANDLE);
    return nullptr;
}

HRSRC FindResourceA(HMODULE module, UINT number, UINT kind) {
    for (const BitmapResource& bitmap : resourcesOf(module).bitmaps)
        if (kind == RT_BITMAP && bitmap.number == int(number)) return handleOf(&bitmap);
    SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
    return 0;
}

HGLOBAL_RESOURCE LoadResource(HMODULE, HRSRC resource) { return findResource(resource) ? resource : 0; }

const void* LockResource(HGLOBAL_RESOURCE resource) {
    const BitmapResource* found = findResource(resource);
    return found ? found->data : nullptr;
}

HBITMAP LoadBitmapA(HMODULE module, UINT number) {
    auto info = static_cast<const BITMAPINFO*>(LockResource(FindResourceA(module, number, RT_BITMAP)));
    if (!info) {
        // After a failed search LockResource was given 0 and set ERROR_INVALID_HANDLE, so the
        // search's own error is set again.
        SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
        return 0;
    }
    HDC context = CreateCompatibleDC(0);
    // The rows are expected right behind biClrUsed colours, so the header must hold the real
    // number of colours in the table.
    HBITMAP bitmap = CreateDIBitmap(context, &info->bmiHeader, CBM_INIT,
                                    info->bmiColors + info->bmiHeader.biClrUsed, info, DIB_RGB_COLORS);
    DeleteDC(context);
    return bitmap;
}
