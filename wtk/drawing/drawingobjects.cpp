#include "wtk/drawing/drawingobjects.h"

#include "base/log.h"
#include "base/map.h"
#include "base/reference.h"
#include "base/textattrs.h"
#include "platform/desktop.h"
#include "platform/drawing.h"

IIcon::~IIcon() {
    if (handle) DestroyIcon(handle);
}

ICursor::~ICursor() {
    if (handle) DestroyCursor(handle);
    handle = 0;
}

IBitmap::~IBitmap() {
    if (handle) DeleteObject(handle);
}

IBrush::~IBrush() {
    if (handle) DeleteObject(handle);
}

IPen::~IPen() {
    if (handle) DeleteObject(handle);
}

IFont::~IFont() {
    cout << "WARNING: deleting font h=" << reinterpret_cast<void*>(std::uintptr_t(handle)) << endl;
    if (handle) DeleteObject(handle);
}

static HMODULE ownModule = nullptr;

HMODULE getModule() { return ownModule; }

void setModule(HMODULE module) { ownModule = module; }

// Wraps a new handle in an object. For a handle of 0, logs the complaint and returns null.
template<class Object> static Object* wrap(HANDLE handle, const char* complaint) {
    if (handle) return new Object(handle);
    cout << complaint << GetLastError() << endl;
    return nullptr;
}

template<class Picture>
static Picture* load(HMODULE module, int id, UINT kind, int size, UINT flags, const char* name) {
    if (HANDLE handle = LoadImageA(module, WORD(id), kind, size, size, flags)) return new Picture(handle);
    cout << name << " not found instance=" << const_cast<void*>(module) << ", id=" << hex << id << dec
         << endl;
    return nullptr;
}

static HBITMAP loadBitmapHandle(HMODULE module, int id) {
    const HBITMAP bitmap = LoadBitmapA(module, WORD(id));
    if (!bitmap) cout << "Bitmap not found id=" << id << endl;
    return bitmap;
}

IIcon* loadIcon(HMODULE module, int id) {
    return load<IIcon>(module, id, IMAGE_ICON, 16, LR_CREATEDIBSECTION, "Icon");
}

ICursor* loadCursor(HMODULE module, int id) {
    return load<ICursor>(module, id, IMAGE_CURSOR, 32, LR_VGACOLOR, "Cursor");
}

ICursor* loadCursor(int systemCursor) {
    const HCURSOR cursor = LoadCursorA(nullptr, systemCursor);
    return cursor ? new ICursor(cursor) : nullptr;
}

IBitmap* createBitmap(HBITMAP bitmap) { return new IBitmap(bitmap); }

IBitmap* loadBitmap(HMODULE module, int id) {
    const HBITMAP bitmap = loadBitmapHandle(module, id);
    return bitmap ? createBitmap(bitmap) : nullptr;
}

IBrush* createSolidBrush(const Color& color) {
    return wrap<IBrush>(CreateSolidBrush(color.value), "CreateSolidBrush failed error=");
}

IBrush* createHatchBrush(int style, const Color& color) {
    return wrap<IBrush>(CreateHatchBrush(style, color.value), "CreateHatchBrush failed error=");
}

IBrush* createPatternBrush(HMODULE module, int bitmapId) {
    const Reference<IBitmap> bitmap = loadBitmap(module, bitmapId); // the brush keeps a copy
    return bitmap ? wrap<IBrush>(CreatePatternBrush(bitmap->getHandle()), "CreatePatternBrush failed error=")
                  : nullptr;
}

IBrush* createStockBrush(int stockObject) {
    return wrap<IBrush>(GetStockObject(stockObject), "GetStockObject failed error=");
}

IPen* createPen(const Color& color) { return createPen(PS_SOLID, 1, color); }

IPen* createPen(int style, int width, const Color& color) {
    return wrap<IPen>(CreatePen(style, width, color.value), "CreatePen failed error=");
}

IPen* createStockPen(int stockObject) { return new IPen(GetStockObject(stockObject)); }

IFont* createFont(int height, bool bold, bool italic, bool fixedPitch, int characterSet) {
    const HFONT font = CreateFontA(-height, 0, 0, 0, bold ? 700 : 400, italic, 0, 0, characterSet,
                                   OUT_DEFAULT_PRECIS, CLIP_DEFAULT_PRECIS, DRAFT_QUALITY,
                                   fixedPitch ? FIXED_PITCH | FF_MODERN : VARIABLE_PITCH, nullptr);
    return wrap<IFont>(font, "CreateFont failed error=");
}

IFont* createFont(HFONT font) { return new IFont(font); }

IFont* createStockFont(int stockObject) {
    return wrap<IFont>(GetStockObject(stockObject), "GetStockObject for Font error=");
}

// Shared objects are made by the first call that succeeds and live to the end of the process.
template<class Object> static Object* share(Object* object) {
    if (object) object->addReference();
    return object;
}

ICursor* getSystemCursor(int systemCursor) {
    static auto& cursors = *new map<int, ICursor*>;
    ICursor*& cursor = cursors[systemCursor];
    return cursor ? cursor : cursor = share(loadCursor(systemCursor));
}

static IFont* createDefaultVariant(int weight, bool italic) {
    LOGFONTA description{};
    GetObjectA(GetStockObject(DEFAULT_GUI_FONT), sizeof description, &description);
    if (weight) description.lfWeight = weight;
    if (italic) description.lfItalic = 1;
    return createFont(CreateFontIndirectA(&description));
}

IFont* getDefaultGUIFont() {
    static IFont* font = nullptr;
    return font ? font : font = share(createStockFont(DEFAULT_GUI_FONT));
}

IFont* getDefaultBoldFont() {
    static IFont* const font = share(createDefaultVariant(700, false));
    return font;
}

IFont* getDefaultItalicFont() {
    static IFont* const font = share(createDefaultVariant(0, true));
    return font;
}

IFont* getAnsiFixedFont() {
    static IFont* font = nullptr;
    return font ? font : font = share(createStockFont(ANSI_FIXED_FONT));
}

IFont* getFontWith(unsigned attrs) {
    if (attrs == boldAttrs) return getDefaultBoldFont();
    return attrs == italicAttrs ? getDefaultItalicFont() : getDefaultGUIFont();
}
