#pragma once
#include "account/IUserService.h"
#include "core/services/AbstractService.h"

class UserService : public AbstractService, public IUserService {
public:
    void Start() override;
    const std::string& GetUserID() override;
    bool IsFirstInstall() const override { return m_isFirstInstall; }
    std::string GetIDFA() const override { return {}; }
    std::string GetDeviceID() const override { return "device id 001"; }

private:
    std::string m_userId;
    bool m_isFirstInstall = false;
};
