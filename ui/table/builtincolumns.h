#pragma once

class IColumn;
class RowSources;

// The columns that every table has. They ask the primary source about a row, and must not be used after the
// sources or the flag that they are given have gone.
IColumn* createRowNumberColumn(const RowSources& sources); // the place in an ordered list
IColumn* createFlagsColumn(const RowSources& sources);
IColumn* createCommentColumn(const RowSources& sources, const bool& inlineComments);
