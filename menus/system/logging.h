#pragma once

class IEnum;

// The lists of names that the Log window needs. A list is fetched once somebody listens to it. Both functions
// return null until the Logging menu has been prepared.

IEnum* logViewMap();   // the topics of the log's entries
IEnum* logFilterMap(); // the logs that the window can be narrowed to
