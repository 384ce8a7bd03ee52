#include "foundation/logging/PlatformNativeLogger.h"

#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/platform/Device.h"

void PlatformNativeLogger::Write(const ZoLogger::Line& line) {
    using enum ZoLogger::Level;
    bool isFault = line.level == Critical || line.level == Fatal;
    Log(isFault                 ? LogLevel::Error
        : line.level == Warning ? LogLevel::Warning
                                : LogLevel::Info,
        line.BuildMessage());
}

Shared<ZoLogger::Plugin> PlatformNativeLoggerFactory::Create() {
    if (Build::IsDevelopment() || GameDebugHelper::S().isDebugMode) return Make<PlatformNativeLogger>();
    return Make<PlatformNativeLoggerMock>();
}
