#pragma once

#include "demo/objects.h"

// The demo router's files. Their list is a section like any other; this service keeps their contents in
// memory, carries them to and from clients, moves and removes them, and makes backups. A file's name has its
// folders in front, joined with "/". An upload becomes a file with its last piece, and not before.
class FileStore : public Service {
public:
    explicit FileStore(DemoRouter& router) : router(router) {}

    // These three make any missing folders, and answer the id of the file or folder. `put` replaces a file of
    // the same name.
    unsigned put(const string& name, nv::bytes contents, const nv::message& moreFields = {});
    unsigned put(const string& name, std::string_view text, const nv::message& moreFields = {});
    unsigned makeFolder(const string& name);

    bool canPut(const string& name) { return canTake(name) && !isFolder(find(name)); }
    unsigned find(const string& name);         // noID for none
    const nv::bytes* read(const string& name); // null for none
    unsigned countUploads() const;             // begun, and neither finished nor cancelled

    void forget() { contents.clear(); } // call when the list of files is discarded

    unsigned long long capacity = 256 << 20; // bytes

    bool answer(const Request& request, Answer& answer) override;
    void sessionClosed(Session& session) override;

private:
    struct Transfer {
        Session* session; // a session's transfers are erased when it closes
        string name;
        bool isUpload;
        nv::bytes received = {};
        unsigned sent = 0;
    };

    Section& list();
    vector<unsigned> childrenOf(unsigned folder);
    unsigned folderFor(const string& name);
    bool isFolder(unsigned id);
    bool canTake(const string& name);
    unsigned long long used() const;
    void showDisk();

    Answer transfer(const Request& request);
    Answer open(const Request& request, bool isUpload);
    Answer writePiece(unsigned id, const nv::message& fields);
    Answer readPiece(unsigned id, const nv::message& fields);

    Answer move(unsigned id, unsigned folder);
    void rename(unsigned id, const string& name, unsigned folder);
    void remove(unsigned id);
    Answer backUp();
    Answer restore(const string& name);

    DemoRouter& router;
    map<unsigned, nv::bytes> contents; // by the ids of the files
    map<unsigned, Transfer> transfers;
    unsigned lastTransfer = 0;
};
