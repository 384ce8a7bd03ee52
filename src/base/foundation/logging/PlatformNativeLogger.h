#pragma once
#include "foundation/logging/ZoLogger.h"

/// Writes the services' lines to the game's own log, as warnings and errors if they are.
class PlatformNativeLogger : public ZoLogger::Plugin {
public:
    void Write(const ZoLogger::Line& line) override;
};
/// The silent version.
class PlatformNativeLoggerMock : public ZoLogger::Plugin {
public:
    void Write(const ZoLogger::Line&) override {}
};

struct PlatformNativeLoggerFactory {
    /// Only developers' games write: the lines contain more than belongs in a player's log.
    static Shared<ZoLogger::Plugin> Create();
};

/// The receiver of `ZoLogger`'s lines.
class PlatformNativeLoggerPlugin : public ZoLogger::Plugin {
public:
    void Write(const ZoLogger::Line& line) override { platformBackend->Write(line); }

private:
    Shared<ZoLogger::Plugin> platformBackend = PlatformNativeLoggerFactory::Create();
};
