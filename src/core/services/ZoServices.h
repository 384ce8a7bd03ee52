#pragma once

struct IPersistencyService;
struct ITimerService;

/// The services that the whole game uses. Each throws `ZoException` until its service has booted.
struct ZoServices {
    static IPersistencyService& GetDB();
    static ITimerService& GetTimerService();
};
