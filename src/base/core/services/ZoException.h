#pragma once
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Map.h"
#include "engine/text/Format.h"

/// The numbered errors of the service framework: "[10002] what went wrong [source:ServiceLocator]".
class ZoException : public Error {
public:
    /// The argument fills the placeholder in the number's message; the source is the class that throws.
    ZoException(int code, std::string_view argument, const std::type_info* source = nullptr);
    /// With its own text, whose placeholders the arguments fill.
    ZoException(int code, std::string_view message, const std::vector<FormatValue>& arguments);
    int Code() const { return m_code; }

    static constexpr int k_generic = 10000, k_contextNotSet = 10001, k_noService = 10002,
                         k_noDependency = 10003, k_notConfigured = 10004, k_badConfiguration = 10005,
                         k_badParameters = 10006, k_adapterNotReady = 10007, k_badRegistration = 99999;

    /// Registers a number's message. Throws for a number below 1 or already taken, and for an empty message.
    static void RegisterError(int code, const std::string& message);
    /// Registers them in order, up to the first that is refused. Throws for an empty map.
    static void RegisterError(const Map<int, std::string>& messages);
    /// The message with its placeholder; empty for an unknown number.
    static std::string GetErrorMessage(int code);

private:
    int m_code;
};
