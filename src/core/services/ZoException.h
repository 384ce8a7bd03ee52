#pragma once
#include "engine/core/Errors.h"

/// The numbered errors of the service framework.
class ZoException : public Error {
public:
    ZoException(int code, std::string_view argument);
    int Code() const { return m_code; }

    static constexpr int k_notInitialized = 10001, k_noSuchService = 10002, k_noDependency = 10003,
                         k_badParameter = 10004, k_badConfiguration = 10005;

private:
    int m_code;
};
