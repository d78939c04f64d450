#include "wtk/widget/iflag.h"

#include "base/reference.h"
#include "wtk/window/idc.h"

namespace {

class LetterFlag : public IFlag {
public:
    LetterFlag(char letter, const string& text, const Color& color, int number)
        : letter(letter), text(text), color(color), number(number) {}

    int draw(IDC* dc, const Rect& cell) override {
        const int width = letter ? dc->getCharWidth(letter) : 0;
        if (!width || width > cell.width()) return 0;
        dc->textOut(cell.corner(), {&letter, 1});
        return width;
    }

    string getText() override { return text; }
    Color getColor() override { return color; }
    string getTooltipText() override {
        if (!letter) return {};
        const string shown(1, letter);
        return text.empty() ? shown : shown + " - " + text;
    }
    int getNumber() override { return number; }

private:
    const char letter;
    const string text;
    const Color color;
    const int number;
};

class IconFlag : public IFlag {
public:
    IconFlag(IIcon* icon, unsigned width, const string& text) : icon(icon), width(width), text(text) {}

    int draw(IDC* dc, const Rect& cell) override {
        if (cell.width() < width) return 0;
        dc->drawIcon(cell.corner(), icon);
        return width;
    }

    string getText() override { return text; }
    Color getColor() override { return {}; }
    string getTooltipText() override { return text; }
    int getNumber() override { return 0; }

private:
    const Reference<IIcon> icon;
    const int width;
    const string text;
};

} // namespace

IFlag* createFlag(char letter, const string& text, const Color& color, int number) {
    return new LetterFlag(letter, text, color, number);
}

IFlag* createFlag(IIcon* icon, unsigned width, const string& text) { return new IconFlag(icon, width, text); }
