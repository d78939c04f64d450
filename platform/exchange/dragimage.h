#pragma once

#include <memory>

#include "platform/com.h"

// The picture of dragged data, which follows the mouse over our windows and those of other programs. The
// source hands the picture to the helper of CLSID_DragDropHelper before the drag, and the drag alone moves
// it: targets need no helper, and get none.
class DragImage {
public:
    explicit DragImage(const SHDRAGIMAGE& description); // takes ownership of the bitmap
    ~DragImage();
    DragImage(const DragImage&) = delete;
    DragImage& operator=(const DragImage&) = delete;

    void showAt(POINT mouse);

private:
    const HBITMAP bitmap;
    POINT grip; // where the mouse is, from the picture's corner
    HWND window = 0;
};

IUnknown* createDragImageHelper();
// Null when the helper got no image for this data.
std::unique_ptr<DragImage> takeDragImage(IDataObject* data);
