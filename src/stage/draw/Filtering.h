#pragma once
#include "stage/display/Look.h"

namespace stage {

// How many pixels filters draw beyond what they are put on.
double reachOf(const Filters& filters);
// The same filters for a picture drawn larger or smaller.
Filters scaled(Filters filters, double x, double y);

}  // namespace stage
