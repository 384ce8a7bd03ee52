#include "core/services/ZoException.h"

#include "engine/core/Static.h"

namespace {
struct Messages {
    Map<int, std::string> byCode{
        {ZoException::k_generic, "An exception occured! Details: {0}"},
        {ZoException::k_contextNotSet, "Context parameters are not configured properly for service \"{0}\"."},
        {ZoException::k_noService,
         "Somebody is trying to access \"{0}\" but service key not found or service is not ready yet."},
        {ZoException::k_noDependency,
         "Service has dependency to \"{0}\" but cannot dependent service is null or not initialized."},
        {ZoException::k_notConfigured,
         "Service SDK \"{0}\" is not properly configured. Breaking the service initialization."},
        {ZoException::k_badConfiguration, "Service SDK sub context cannot be validated. Details: {0}"},
        {ZoException::k_badParameters, "Cannot validate parameters passed. Details: {0}"},
        {ZoException::k_adapterNotReady,
         "Service communication adapter is not ready yet for service \"{0}\""},
        {ZoException::k_badRegistration, "Cannot register error to repository. Reason: {0}"}};
};

std::string MessageOf(int code, std::string_view argument, const std::type_info* source) {
    std::string text = "[" + std::to_string(code) + "] ";
    const std::string* message = Static<Messages>().byCode.Find(code);
    if (!message) return text + "[message_not_defined]";
    std::string type = source ? Demangled(source->name()) : "undefined_source";
    return text + Format(*message, argument) + " [source:" + type + "]";
}

std::string OwnMessage(int code, std::string_view message, const std::vector<FormatValue>& arguments) {
    std::string text = "[" + std::to_string(code) + "] ";
    if (!message.empty()) return text + FormatValues(message, arguments.data(), int(arguments.size()));
    std::string list;
    for (const FormatValue& argument : arguments) list += (list.empty() ? "" : ", ") + argument.Text("");
    return text + " [message_not_defined] " + (list.empty() ? "" : "[args:" + list + "]");
}
}  // namespace

ZoException::ZoException(int code, std::string_view argument, const std::type_info* source)
    : Error(MessageOf(code, argument, source)), m_code(code) {}
ZoException::ZoException(int code, std::string_view message, const std::vector<FormatValue>& arguments)
    : Error(OwnMessage(code, message, arguments)), m_code(code) {}

void ZoException::RegisterError(int code, const std::string& message) {
    if (code < 1 || message.empty())
        throw ZoException(k_badRegistration, "Invalid parameters...", &typeid(ZoException));
    if (Static<Messages>().byCode.Contains(code))
        throw ZoException(k_badRegistration, "Error code already registered...", &typeid(ZoException));
    Static<Messages>().byCode.Add(code, message);
}

void ZoException::RegisterError(const Map<int, std::string>& messages) {
    if (messages.Count() == 0) RegisterError(0, "");
    for (const auto& each : messages) RegisterError(each.key, each.value);
}
std::string ZoException::GetErrorMessage(int code) {
    return Static<Messages>().byCode.Get(code);
}
