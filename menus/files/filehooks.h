#pragma once

class ITablePane;

// How files travel between the router and the desktop: rows that are dragged out or copied are downloaded,
// files that are dropped or pasted are uploaded, and rows that are dropped on their own table move into
// another folder.

void installFileHooks(ITablePane* pane);
void acceptFilesOnMainWindow(); // files dropped there go to the router's top folder
