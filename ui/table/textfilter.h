#pragma once

class IColumn;
class IFilter;

// Offers "contains" and "contains not" on the texts of a column's cells. Case counts.
IFilter* createTextFilter(IColumn* column);
