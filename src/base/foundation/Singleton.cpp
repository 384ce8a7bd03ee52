#include "foundation/Singleton.h"

#include "engine/core/Log.h"

void ReportMissingManager(const char* typeName) {
    LogRepeatedError("An instance of " + Demangled(typeName) + " is needed in the scene, but there is none.");
}
