#pragma once

class IColumn;
class RowSources;

// The columns that every table has. They ask the primary source about a row. They keep references to
// `sources` and `inlineComments`, and must not be used after either has gone.
IColumn* createRowNumberColumn(const RowSources& sources); // the row's position in an ordered list
IColumn* createFlagsColumn(const RowSources& sources);
IColumn* createCommentColumn(const RowSources& sources, const bool& inlineComments);
