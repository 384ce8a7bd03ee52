#include "core/services/ServiceLocator.h"

#include "core/services/ZoException.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"

namespace {
constexpr int k_maxServices = 14;  // shown in every progress text

std::string_view TextOf(int code) {
    switch (code) {
        case ZoException::k_notInitialized: return "Not initialized yet";
        case ZoException::k_noSuchService: return "There is no service of this type";
        case ZoException::k_noDependency: return "A service that another depends on is missing";
        case ZoException::k_badParameter: return "A parameter is not valid";
        case ZoException::k_badConfiguration: return "A service's configuration is not valid";
        default: return "[message_not_defined]";
    }
}
}  // namespace

ZoException::ZoException(int code, std::string_view argument)
    : Error("[" + std::to_string(code) + "] " + std::string(TextOf(code)) + ": " + std::string(argument)),
      m_code(code) {}

int ServiceLocator::Position(std::type_index key) const {
    for (size_t i = 0; i < m_services.size(); ++i)
        if (m_services[i].key == key) return int(i);
    return -1;
}

void* ServiceLocator::Find(std::type_index key) {
    int position = Position(key);
    if (position >= 0) return m_services[size_t(position)].part;
    ZoException error(ZoException::k_noSuchService, Demangled(key.name()));
    LogRepeatedError(error.what());
    throw error;
}

void ServiceLocator::Boot(const Entry& entry) {
    AbstractService& service = *entry.service;
    service.m_status = EnumServiceStatus::AWAKING;
    if (std::string fault = service.FindFault(); !fault.empty())
        throw ZoException(ZoException::k_badConfiguration, fault);
    service.Awake();
    service.m_status = EnumServiceStatus::AWAKE;
    LogInfo("Service \"" + Demangled(entry.key.name()) + "\" is awake!");
    service.m_status = EnumServiceStatus::STARTING;
    service.Start();
    service.m_status = EnumServiceStatus::STARTED;
    LogInfo("Service \"" + Demangled(entry.key.name()) + "\" is started!");
}

bool ServiceLocator::BootService(const Entry& entry) {
    std::string key = Demangled(entry.key.name());
    if (!entry.service) {
        LogWarning("Service object is null with service key \"" + key +
                   "\". Skipping in this load operation.");
        return false;
    }
    if (Position(entry.key) >= 0) {
        LogWarning("Service already loaded with service key \"" + key +
                   "\". Skipping in this load operation.");
        return false;
    }
    Boot(entry);
    m_services.push_back(entry);
    return true;
}

void ServiceLocator::ReplaceService(const Entry& entry) {
    if (int position = Position(entry.key); position >= 0) {
        Entry old = m_services[size_t(position)];
        m_services.erase(m_services.begin() + position);
        old.service->m_status = EnumServiceStatus::DESTROYING;
        old.service->Destroy();
        old.service->m_status = EnumServiceStatus::DESTROYED;
    }
    BootService(entry);
}

Task<> ServiceLocator::LoadServices(std::vector<Entry> services) {
    for (const Entry& entry : services) {
        ServiceLocator& locator = Instance();
        locator.LoadProgress.CallEach("the progress of services", std::to_string(locator.m_inited++) + "/" +
                                                                      std::to_string(k_maxServices));
        co_await NextFrame();
        Instance().BootService(entry);
    }
    Instance().m_isBooted = true;
}
