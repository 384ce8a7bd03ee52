#include "devtools/RandomDEBUG.h"

#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "engine/core/Log.h"
#include "engine/core/MathTypes.h"
#include "engine/platform/Device.h"
#include "engine/text/Format.h"
#include "foundation/GlobalHelpers.h"

float RandomDEBUG(float min, float max, int, int originalMax) {
    if (Build::IsDevelopment() && DEBUG::S().PrintDebugLogMessages)
        LogInfo(Format("Random between: ({0},{1}). Range = {2}", min, max, max - min));
    float number = GlobalHelpers::Random(min, max);
    if (ToInt(number) > originalMax) ReportFault("Big error in Random. Result is greater than max bound.");
    return number;
}
