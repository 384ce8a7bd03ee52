#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Shared.h"

ENUM(EnumServiceStatus, NOT_STARTED, AWAKING, AWAKE, STARTING, STARTED, DESTROYING, DESTROYED)

/// A long-lived part of the game that others ask for by its interface. Woken and started when it is
/// registered, before the next one is touched.
class AbstractService : public Object {
public:
    virtual void Awake() {}
    virtual void Start() {}
    virtual void Destroy() {}

    EnumServiceStatus Status() const { return m_status; }
    /// What is wrong with the service's settings; asked before it wakes, and no service with a fault does.
    virtual std::string FindFault() { return {}; }

private:
    friend class ServiceLocator;
    EnumServiceStatus m_status = EnumServiceStatus::NOT_STARTED;
};
