// What live objects use of the toolkit, without a desktop.
#include "wtk/drawingobjects.h"
#include "wtk/events.h"
#include "wtk/iflag.h"

IEvent* createEvent() { return new IEvent; }

IIcon::~IIcon() = default;

namespace {
class Flag : public IFlag {
public:
    Flag(char letter, const string& text) : letter(letter), text(text) {}
    int draw(IDC*, const Rect&) override { return 0; }
    string getText() override { return text; }
    Color getColor() override { return {}; }
    string getTooltipText() override { return letter ? string(1, letter) : string(); }
    int getNumber() override { return 0; }

private:
    char letter;
    string text;
};
} // namespace

IFlag* createFlag(char letter, const string& text, const Color&, int) { return new Flag(letter, text); }
