#include "values/convertors/graphmodels.h"

#include "values/convertors/numbers.h"
#include "values/convertors/rates.h"
#include "values/convertors/wrappers.h"

IWritableGraphModel* createSlidingGraphModel(unsigned curves, const string& unit) {
    return createSlidingGraphModel(curves, postfixConvertor(bigNumberConvertor(), unit));
}

IWritableGraphModel* createDataRateGraphModel(unsigned curves) {
    return createSlidingGraphModel(curves, bigBitrateConvertor());
}
