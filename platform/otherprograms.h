#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/types.h"

// The other programs on a display, as far as data is exchanged with them. The clipboard and the drags
// (exchange/) are built on these interfaces; a display without other programs keeps the default answers given
// here.

// Text is Windows-1252 with CR LF between lines; `missingLetter` (codepage.h) stands for each character that
// the code page lacks. Files are full paths, each followed by a NUL.
enum class Content { text, files };

// What other programs ask of us and tell us. The calls come during Display::dispatch, or while the display
// waits for another program's data: answer at once and start nothing.
class ExchangeListener {
public:
    enum Place { clipboard, drag };
    virtual std::vector<Content> offered(Place place) = 0;
    virtual std::optional<std::string> read(Place place, Content content) = 0;
    virtual void clipboardTaken() = 0; // another program took the clipboard: our data is needed no longer

    // Our drag
    virtual void dragAnswered() = 0; // the window under the mouse changed its answer to the drag

    // Another program's drag. dragMoved must soon be answered with answerDrag, and dragDropped with
    // finishDrop.
    virtual void dragMoved(POINT screen, DWORD allowed) = 0; // the first call begins the drag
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
    virtual DWORD getTime() { return 0; } // on the desktop's clock
    // We offer data that was copied at that time, and own the clipboard until clipboardTaken. False: another
    // program has copied something since.
    virtual bool takeClipboard(DWORD /* copiedAt */) { return true; }
    virtual std::vector<Content> clipboard() { return {}; }
    virtual std::optional<std::string> readClipboard(Content) { return {}; }

    // Our drag. dragTo returns the effect that the other program at this point answers, or nothing when no
    // other program's window takes drops there.
    virtual std::optional<DWORD> dragTo(POINT, DWORD /* allowed */) { return {}; }
    virtual void leaveDrag() {}
    virtual void drop() {} // the other program may read the data for some time yet

    // Another program's drag
    virtual std::vector<Content> dragged() { return {}; }
    virtual std::optional<std::string> readDragged(Content) { return {}; }
    virtual void answerDrag(DWORD /* effect */) {}
    virtual void finishDrop(DWORD /* effect: 0 when nothing was taken */) {}
};
