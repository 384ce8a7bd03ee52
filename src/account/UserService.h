#pragma once
#include "account/IUserService.h"
#include "core/services/AbstractService.h"

class UserService : public AbstractService, public IUserService {
public:
    void Start() override;
    const std::string& GetUserID() override;
    bool IsFirstInstall() const override { return m_isFirstInstall; }

private:
    std::string m_userId;
    bool m_isFirstInstall = false;
};
