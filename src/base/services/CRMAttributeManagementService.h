#pragma once
#include <string>

#include "core/services/AbstractService.h"
#include "engine/core/Component.h"
#include "engine/core/Map.h"

/// What offers may know about the player, by name. Kept on the device.
struct ICRMAttributeManagementService {
    virtual ~ICRMAttributeManagementService() = default;
    virtual void SetAttribute(const std::string& key, const std::string& value) = 0;
};

class CRMAttributeManagementService : public AbstractService, public ICRMAttributeManagementService {
public:
    void Awake() override;
    void SetAttribute(const std::string& key, const std::string& value) override;

private:
    Map<std::string, std::string> m_attributes;
};

/// A placeholder for a screen that would show them.
class CRMAttributeHelper : public Component {};
