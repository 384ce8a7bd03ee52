#pragma once
#include "core/services/AbstractService.h"

/// Whether the backend of timed offers can be reached. Always true, as its answers are now packaged.
struct IGameBackendService {
    virtual ~IGameBackendService() = default;
    virtual bool IsAuthenticated() const = 0;
    virtual bool IsAvailable() const = 0;
};

class GameBackendService : public AbstractService, public IGameBackendService {
public:
    bool IsAuthenticated() const override { return true; }
    bool IsAvailable() const override { return true; }
};
