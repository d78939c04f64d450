/*
 * Takes a list of files to or from the router, driven by replies rather than by a thread. goOn()
 * picks the next file and sends a request; onReply() hands the answer to the subclass, which asks
 * for another piece or finishes the file, and that leads back to goOn(). `next` already points
 * past the current file while it is being transferred. Errors pass through giveUp(), which cleans
 * up before it reports, and both the normal and the interrupted course finish in end().
 */
#include "menus/files/transfer.h"

#include "api/routing/showerror.h"
#include "base/log.h"
#include "platform/desktop.h"
#include "values/convertors/rates.h"
#include "values/kit/writer.h"

static constexpr unsigned patience = 300, ratePeriod = 500; // milliseconds
static constexpr unsigned longestShownName = 16, longestFailedName = 80;

string shortName(const string& name, unsigned longest) {
    return name.size() <= longest ? name : name.substr(0, longest) + "...";
}

// A unit is used only from two of it upwards, so 1536 stays "1536 b". The value is rounded to
// hundredths in whole numbers: 3584 gives (358400 + 512) / 1024 = 350, shown as "3.50 kb".
string sizeText(const string& prefix, FileTransfer::Size bytes) {
    constexpr FileTransfer::Size kilobyte = 1 << 10, megabyte = 1 << 20;
    if (bytes == 0) return {};
    ShortText text;
    if (bytes < 2 * kilobyte) return prefix + (text << bytes << " b").view();
    const auto unit = bytes < 2 * megabyte ? kilobyte : megabyte;
    const auto hundredths = (bytes * 100 + unit / 2) / unit;
    (text << hundredths / 100 << '.').padded(hundredths % 100, 2) << (unit == kilobyte ? " kb" : " Mb");
    return prefix + text.view();
}

void FileTransfer::add(const File& file) {
    files.push_back(file);
    total += file.size;
}

// If the size shrinks, the unsigned difference wraps around, but adding it to `total` wraps back,
// so the sum is right.
void FileTransfer::resizeCurrent(Size size) { total += size - std::exchange(files[next - 1].size, size); }

// From file to file

void FileTransfer::start() {
    // If no file gets as far as a request, nothing else here need hold the transfer until this
    // method returns.
    const Reference<FileTransfer> kept = this;
    if (files.empty() || next > 0) return;
    running = true;
    lastTick = GetTickCount();
    progressTimer = addTimer(patience, bindMember(this, &FileTransfer::showProgress), nullptr, false);
    getConnection()->addStatusListener(linkListener);
    goOn();
}

// Runs on without waiting past folders that have contents and files that fail at once. It returns
// as soon as a request is on its way whose reply will call it again, so there must be no second
// call before that reply.
void FileTransfer::goOn() {
    while (running && next < files.size()) {
        const File& file = files[next++];
        if (file.isEmpty) return sendMakeFolder();
        if (file.isFolder)
            sendMakeFolder();
        else if (!file.problem.empty())
            report(ERROR_FAILED, file.problem);
        else if ((localFile = openLocalFile()) == INVALID_HANDLE_VALUE)
            report(ERROR_FAILED, lastLocalError());
        else
            return open();
    }
    if (running) end(); // any send above may have broken the link and so ended the transfer
}

void FileTransfer::finishFile() {
    closeLocalFile();
    transferID = noID;
    goOn();
}

// True also if no file was open. The handle is taken out first, so a second call can't close it
// twice.
bool FileTransfer::closeLocalFile() {
    const HANDLE file = std::exchange(localFile, INVALID_HANDLE_VALUE);
    return file == INVALID_HANDLE_VALUE || CloseHandle(file);
}

// `running` is cleared first, so that an interrupt() arriving during the steps below returns at
// once.
void FileTransfer::end() {
    running = false;
    removeTimerByID(std::exchange(progressTimer, noTimer));
    getConnection()->removeStatusListener(linkListener);
    if (const Reference<IMessageBox> box = std::exchange(progressBox, nullptr)) box->close();
    failures.showCount(direction.failure, "files");
}

// Requests

void FileTransfer::open() {
    offset = 0;
    isOpening = true;
    nv::message fields;
    fields.setString(nameField, current().remoteName);
    getGlobalHandler()->request(direction.open, servicePath, fields,
                                bindCounted(this, &FileTransfer::onReply), 0);
}

// The file travels a second time, so its size counts twice: with 10 kb it adds 20 kb to `total`,
// and `done` doesn't run past it.
void FileTransfer::openAgain() {
    total += current().size;
    open();
}

void FileTransfer::sendMakeFolder() {
    nv::message fields;
    fields.setString(nameField, current().remoteName);
    if (!current().isEmpty) return getGlobalHandler()->send(makeFolder, servicePath, fields);
    getGlobalHandler()->request(makeFolder, servicePath, fields,
                                bindCounted(this, &FileTransfer::onFolderReply), 0);
}

void FileTransfer::onFolderReply(IMessageEvent* event) {
    if (!running) return;
    unsigned error;
    // A folder that exists already serves as well as a new one.
    if (string text; isError(event->getMessage(), &error, &text) && error != ERROR_EXISTS)
        report(error, getErrorDescription(error, text));
    goOn();
}

void FileTransfer::requestPiece(Command command, nv::message& fields) {
    fields.setU32(STD_ID, transferID);
    getGlobalHandler()->request(command, servicePath, fields, bindCounted(this, &FileTransfer::onReply), 0);
}

void FileTransfer::onReply(IMessageEvent* event) {
    const nv::message reply = event->getMessage();
    const bool wasOpening = std::exchange(isOpening, false);
    unsigned error;
    if (!running) { // interrupted meanwhile: if this reply opened a file on the router, give it up
        // Only an opening reply needs this. For a piece, interrupt() has already discarded the
        // file through giveUp().
        transferID = wasOpening && !isError(reply) ? reply.getU32(STD_ID, noID) : noID;
        if (transferID != noID) discard();
    } else if (string text; isError(reply, &error, &text)) {
        cout << (wasOpening ? "open error: " : "write error: ") << getErrorDescription(error, text) << endl;
        giveUp(error, getErrorDescription(error, text));
        goOn();
    } else if (wasOpening) {
        transferID = reply.getU32(STD_ID, noID);
        onOpened();
    } else {
        onPiece(reply);
    }
}

// Failures

void FileTransfer::report(unsigned error, const string& reason) {
    cout << direction.failure << " <" << current().remoteName << ">: " << reason << endl;
    // Every failure is logged, but the box is shown only if `failures` admits it.
    if (!failures.add()) return;
    nv::message failure;
    failure.setU32(SYS_STATUS, STATUS_ERROR);
    failure.setU32(SYS_ERRNO, error);
    failure.setString(SYS_ERRSTR, shortName(current().remoteName, longestFailedName) + ": " + reason);
    showError(direction.failure, failure);
}

// The order matters: a download's discard() deletes the local file, which Windows doesn't do while
// this handle is open, and `transferID` must still be valid during discard(). It doesn't go on to
// the next file; the caller decides that.
void FileTransfer::giveUp(unsigned error, const string& reason) {
    closeLocalFile();
    discard();
    transferID = noID;
    report(error, reason);
}

void FileTransfer::failFile(const string& reason) {
    giveUp(ERROR_FAILED, reason);
    goOn();
}

void FileTransfer::interrupt(const string& reason) {
    // giving up and ending may release the last other reference.
    const Reference<FileTransfer> kept = this;
    if (!running) return;
    interrupted = true;
    if (const Reference<IMessageBox> box = std::exchange(progressBox, nullptr)) box->close();
    giveUp(ERROR_FAILED, reason);
    end();
}

void FileTransfer::onLinkStatus(ILinkStatusEvent* event) {
    // Any state but connected stops the list, since a transfer isn't resumed.
    if (event->getState() != ILinkStatusEvent::connected) interrupt("the router has been disconnected");
}

// Progress

void FileTransfer::advance(unsigned bytes) {
    offset += bytes;
    done += bytes;
    if (!progressBox) return;
    if (const string text = getProgressText(); !(text == progressText))
        progressBox->setText(progressText = text);
}

string FileTransfer::getProgressText() {
    // More than 500 ms have passed here, so the division by tenths of a second is never by zero.
    // 61200 bytes in 612 ms give 612000 / 6 = 102000 bytes a second. Until the first measurement
    // the rate is 0 and sizeText() leaves it out.
    if (const DWORD now = GetTickCount(); now - lastTick > ratePeriod) {
        rate = (done - doneAtLastTick) * 10 / ((now - lastTick) / 100);
        doneAtLastTick = done;
        lastTick = now;
    }
    return direction.doing + (" " + shortName(current().remoteName, longestShownName)) + " (" +
           bigBytes2string(done) + " of " + bigBytes2string(total) + sizeText(" at ", rate) + ")";
}

void FileTransfer::showProgress(IEvent*) {
    // The timer has fired, so end() must not remove it by its old id.
    progressTimer = noTimer;
    progressText = getProgressText();
    progressBox = showProgressBox(string(direction.doing) + " Files", progressText,
                                  bindCounted(this, &FileTransfer::onCancel));
}
