#include "values/graphmodels.h"

#include "values/numbers.h"
#include "values/rates.h"
#include "values/wrappers.h"

IWritableGraphModel* createSlidingGraphModel(unsigned curves, const string& unit) {
    return createSlidingGraphModel(curves, postfixConvertor(bigNumberConvertor(), unit));
}

IWritableGraphModel* createDataRateGraphModel(unsigned curves) {
    return createSlidingGraphModel(curves, bigBitrateConvertor());
}
