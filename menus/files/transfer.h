#pragma once

#include "api/connection/connection.h"
#include "api/owners/runs.h"
#include "api/routing/handler.h"
#include "api/routing/refusals.h"
#include "platform/system.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/messagebox.h"

// What uploads and downloads share. The files of a list travel one after the other, in pieces, with one
// request on its way at any time. A file that fails is reported to the user and leaves nothing behind, and
// the next file follows; Cancel, a broken link and the client's end stop the whole list. After 300 ms a box
// shows the progress.
//
// The request that is on its way holds a reference to the transfer, so the caller need not keep one.
class FileTransfer : public IBase {
public:
    static constexpr unsigned pieceSize = 32168;
    using Size = unsigned long long;

    void start(); // call it only once
    bool isRunning() const { return running; }
    bool wasInterrupted() const { return interrupted; }

protected:
    struct File {
        string remoteName; // with its folders
        string localPath;
        Size size = 0;         // when the list was made, or as far as is known since its turn came
        string problem = {};   // why the file can't be transferred; empty if it can
        bool isFolder = false; // the router is told to make it when its turn comes
        // An empty folder. The reply to making it is awaited, since no failing file inside would reveal a
        // refusal.
        bool isEmpty = false;
        unsigned id = noID; // of a file on the router
    };
    enum Command : unsigned {
        openForWriting = 1,
        writePiece,
        openForReading,
        readPiece,
        cancelUpload,
        makeFolder
    };
    enum Field : unsigned { nameField = 1, largestField, pieceField, lastField };
    static constexpr unsigned servicePath[] = {2, 2, noID};

    struct Direction {
        Command open;
        const char *doing, *failure; // "Uploading", "Could not upload file"
    };

    explicit FileTransfer(const Direction& direction) : direction(direction) {}
    static string lastLocalError() { return describeError(GetLastError()).c_str(); }

    void add(const File& file);
    const vector<File>& getFiles() const { return files; }
    const File& current() const { return files[next - 1]; }
    void resizeCurrent(Size size);

    // The steps of the current file. `onOpened` and `onPiece` must carry the transfer on, by calling
    // `requestPiece`, `finishFile` or `failFile`.
    virtual HANDLE openLocalFile() = 0;
    virtual void onOpened() = 0;
    virtual void onPiece(const nv::message& reply) = 0;
    virtual void discard() = 0; // throws away the part of the current file that has been transferred

    void openAgain(); // the current file on the router, from its beginning
    void requestPiece(Command command, nv::message& fields);
    void advance(unsigned bytes);
    void finishFile();
    void failFile(const string& reason);
    bool closeLocalFile();

    HANDLE localFile = INVALID_HANDLE_VALUE;
    unsigned transferID = noID; // the router's id for the current file, while that file is open
    Size offset = 0;            // in the current file

private:
    void goOn();
    void open();
    void sendMakeFolder();
    void onFolderReply(IMessageEvent* event);
    void onReply(IMessageEvent* event);
    void report(unsigned error, const string& reason);
    void giveUp(unsigned error, const string& reason);
    void interrupt(const string& reason);
    void end();

    string getProgressText();
    void showProgress(IEvent*);
    void onCancel(IEvent*) { interrupt("cancelled"); }
    void onLinkStatus(ILinkStatusEvent* event);

    const Direction direction;
    vector<File> files;
    unsigned next = 0; // the index of the file after the current one
    Refusals failures;
    bool running = false, interrupted = false;
    bool isOpening = false; // whether the request on its way opens a file, or is for a piece
    const Reference<EventListener> linkListener = bindMember(this, &FileTransfer::onLinkStatus);
    const Runs untilTheClientEnds{[this] { interrupt("the client is closing"); }};

    Size total = 0, done = 0;
    Size rate = 0, doneAtLastTick = 0; // `rate` is in bytes a second
    DWORD lastTick = 0;
    unsigned progressTimer = noTimer;
    Reference<IMessageBox> progressBox;
    string progressText;
};

string sizeText(const string& prefix, FileTransfer::Size bytes); // " at 3.50 kb"; empty for 0
string shortName(const string& name, unsigned longest);          // cut after `longest` characters, with "..."
