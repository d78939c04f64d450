/*
 * Answers with one shared, plain OtherPrograms object that is never destroyed.
 */
#include "platform/display.h"

OtherPrograms& Display::otherPrograms() {
    static auto* nobody = new OtherPrograms;
    return *nobody;
}
