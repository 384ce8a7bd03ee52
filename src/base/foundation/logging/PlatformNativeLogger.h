#pragma once
#include "foundation/logging/ZoLogger.h"

/// Puts the services' lines into the game's own log, as warnings and errors where they are that serious.
class PlatformNativeLogger : public ZoLogger::Plugin {
public:
    void Write(const ZoLogger::Line& line) override;
};
/// Its silent one.
class PlatformNativeLoggerMock : public ZoLogger::Plugin {
public:
    void Write(const ZoLogger::Line&) override {}
};

struct PlatformNativeLoggerFactory {
    /// Only developers' games write: the lines tell more than a player's log should hold.
    static Shared<ZoLogger::Plugin> Create();
};

/// What `ZoLogger` hands its lines to.
class PlatformNativeLoggerPlugin : public ZoLogger::Plugin {
public:
    void Write(const ZoLogger::Line& line) override { platformBackend->Write(line); }

private:
    Shared<ZoLogger::Plugin> platformBackend = PlatformNativeLoggerFactory::Create();
};
