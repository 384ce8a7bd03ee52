#pragma once
#include "core/services/AbstractService.h"
#include "engine/core/Callback.h"
#include "engine/core/Task.h"

/// The player's say in what is kept of them.
struct IGDPRClientService {
    virtual ~IGDPRClientService() = default;
    /// Deletes what this device keeps of the player.
    virtual Task<> DeletePersonalData() = 0;
};

/// Announces "gdpr-boot-complete" once the player has been asked; on this platform nothing needs consent.
class GDPRClientService : public AbstractService, public IGDPRClientService {
public:
    explicit GDPRClientService(Task<> (*deleteDataFromDevice)()) : m_delete(deleteDataFromDevice) {}
    void Start() override;
    Task<> DeletePersonalData() override { return m_delete(); }

private:
    Task<> (*m_delete)();
};
