#pragma once
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/core/Errors.h"

/// The numbered errors of the service framework: "[10002] what went wrong [source:ServiceLocator]".
class ZoException : public Error {
public:
    /// The argument fills the placeholder of the number's message; the source is the class that throws.
    ZoException(int code, std::string_view argument, const std::type_info* source = nullptr);
    int Code() const { return m_code; }

    static constexpr int k_generic = 10000, k_contextNotSet = 10001, k_noService = 10002,
                         k_noDependency = 10003, k_notConfigured = 10004, k_badConfiguration = 10005,
                         k_badParameters = 10006, k_adapterNotReady = 10007, k_badRegistration = 99999;

    /// Gives a number a message. Throws for a number below 1, an empty message, and one that is taken.
    static void RegisterError(int code, const std::string& message);

private:
    int m_code;
};
