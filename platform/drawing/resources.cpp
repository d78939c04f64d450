#include "platform/drawing/resources.h"

#include "platform/drawing.h"

// Handles of bitmap resources are their places in the list, above 0.
static const BitmapResource* findResource(HRSRC resource) {
    if (resource && resource <= bitmapResources.size()) return &bitmapResources[resource - 1];
    SetLastError(ERROR_INVALID_HANDLE);
    return nullptr;
}

HRSRC FindResourceA(HMODULE, UINT number, UINT kind) {
    for (std::size_t i = 0; i < bitmapResources.size(); ++i)
        if (kind == RT_BITMAP && bitmapResources[i].number == int(number)) return HRSRC(i + 1);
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
        SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
        return 0;
    }
    HDC context = CreateCompatibleDC(0);
    HBITMAP bitmap = CreateDIBitmap(context, &info->bmiHeader, CBM_INIT,
                                    info->bmiColors + info->bmiHeader.biClrUsed, info, DIB_RGB_COLORS);
    DeleteDC(context);
    return bitmap;
}
