#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Shared.h"

ENUM(EnumServiceStatus, NOT_STARTED, AWAKING, AWAKE, STARTING, STARTED, DESTROYING, DESTROYED)

/// A long-lived part of the game that others find by its interface. It wakes and starts as it is
/// registered, before the next one.
class AbstractService : public Object {
public:
    virtual void Awake() {}
    virtual void Start() {}
    virtual void Destroy() {}

    EnumServiceStatus Status() const { return m_status; }
    /// What is wrong with the service's settings, if anything. A service with a fault never wakes.
    virtual std::string FindFault() { return {}; }

private:
    friend class ServiceLocator;
    EnumServiceStatus m_status = EnumServiceStatus::NOT_STARTED;
};
