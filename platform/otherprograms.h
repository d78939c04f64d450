#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/types.h"

// The other programs on a display, as far as data is exchanged with them. The clipboard and the drags
// (exchange/) are written over this; a display that shows us to nobody keeps the answers given here.

// Text is Windows-1252 with CR LF between lines, and with `missingLetter` (codepage.h) for what that lacks.
// Files are full paths, each followed by a NUL.
enum class Content { text, files };

// What others ask of us and do to us. The calls come while the display is dispatched, or while it waits for
// another program's data: answer at once and start nothing.
class ExchangeListener {
public:
    enum Place { clipboard, drag };
    virtual std::vector<Content> offered(Place place) = 0;
    virtual std::optional<std::string> read(Place place, Content content) = 0;
    virtual void clipboardTaken() = 0; // by another program: our data on it is needed no longer

    // Our drag
    virtual void dragAnswered() = 0; // the window below may take it now, or no longer

    // A drag of another program: each of these is answered, soon, by answerDrag or finishDrop.
    virtual void dragMoved(POINT screen, DWORD allowed) = 0; // the first one begins it
    virtual void dragDropped() = 0;
    virtual void dragLeft() = 0; // needs no answer

protected:
    ~ExchangeListener() = default;
};

class OtherPrograms {
public:
    virtual ~OtherPrograms() = default;
    virtual void setListener(ExchangeListener*) {}

    // The clipboard. Reading waits for at most a second.
    virtual void takeClipboard() {} // what we offer has changed; it is ours until clipboardTaken
    virtual std::vector<Content> clipboard() { return {}; }
    virtual std::optional<std::string> readClipboard(Content) { return {}; }

    // Our drag: the effect that the program at this point answers, or none where nobody else's window lies.
    virtual std::optional<DWORD> dragTo(POINT, DWORD /* allowed */) { return {}; }
    virtual void leaveDrag() {}
    virtual void drop() {} // the other program may read the data for some time yet

    // Another program's drag
    virtual std::vector<Content> dragged() { return {}; }
    virtual std::optional<std::string> readDragged(Content) { return {}; }
    virtual void answerDrag(DWORD /* effect */) {}
    virtual void finishDrop(DWORD /* effect: 0 when nothing was taken */) {}
};
