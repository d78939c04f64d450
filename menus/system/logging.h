#pragma once

class IEnum;

// The names that the Log window needs. Each is fetched once somebody listens to it, and is null until the
// Logging menu has been prepared.

IEnum* logViewMap();   // the topics of the log's entries
IEnum* logFilterMap(); // what the window can be narrowed to
