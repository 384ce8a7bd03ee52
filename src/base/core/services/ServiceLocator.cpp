#include "core/services/ServiceLocator.h"

#include "core/services/ZoException.h"
#include "engine/core/Waits.h"
#include "foundation/logging/LoggerManager.h"
#include "foundation/logging/ZoLogger.h"

namespace {
constexpr int k_maxServices = 14;  // shown in every progress text
LogWriter Logger() {
    return ZoLogger::GetLogWriter("ServiceLocator");
}
}  // namespace

int ServiceLocator::Position(std::type_index key) const {
    for (size_t i = 0; i < m_services.size(); ++i)
        if (m_services[i].key == key) return int(i);
    return -1;
}

void* ServiceLocator::Find(std::type_index key) {
    int position = Position(key);
    if (position >= 0) return m_services[size_t(position)].part;
    ZoException error(ZoException::k_noService, Demangled(key.name()), &typeid(ServiceLocator));
    Logger().Critical(error.what());
    throw error;
}

void ServiceLocator::Boot(const Entry& entry) {
    AbstractService& service = *entry.service;
    service.m_status = EnumServiceStatus::AWAKING;
    if (std::string fault = service.FindFault(); !fault.empty())
        throw ZoException(ZoException::k_badConfiguration, fault, &typeid(service));
    service.Awake();
    service.m_status = EnumServiceStatus::AWAKE;
    Logger().Info("Service \"" + Demangled(entry.key.name()) + "\" is awake!");
    service.m_status = EnumServiceStatus::STARTING;
    service.Start();
    service.m_status = EnumServiceStatus::STARTED;
    Logger().Info("Service \"" + Demangled(entry.key.name()) + "\" is started!");
}

bool ServiceLocator::BootService(const Entry& entry) {
    std::string key = Demangled(entry.key.name());
    if (!entry.service) {
        Logger().Log(
            LogWriter::Level::Custom,
            "Service object is null with service key \"" + key + "\". Skipping in this load operation.",
            "#ff0000");
        return false;
    }
    if (Position(entry.key) >= 0) {
        Logger().Log(
            LogWriter::Level::Custom,
            "Service already loaded with service key \"" + key + "\". Skipping in this load operation.",
            "#ff0000");
        return false;
    }
    Boot(entry);
    m_services.push_back(entry);
    return true;
}

void ServiceLocator::ThrowNoDependency(std::type_index key) {
    throw ZoException(ZoException::k_noDependency, Demangled(key.name()), &typeid(ServiceLocator));
}

void ServiceLocator::End(AbstractService& service) {
    service.m_status = EnumServiceStatus::DESTROYING;
    service.Destroy();
    service.m_status = EnumServiceStatus::DESTROYED;
}

void ServiceLocator::Destroy() {
    for (const Entry& entry : std::exchange(m_services, {})) End(*entry.service);
    m_isBooted = false;
}

void ServiceLocator::ReplaceService(const Entry& entry) {
    if (int position = Position(entry.key); position >= 0) {
        Entry old = m_services[size_t(position)];
        m_services.erase(m_services.begin() + position);
        End(*old.service);
    }
    BootService(entry);
}

bool ServiceLocator::LoadServices(const std::vector<Entry>& services) {
    bool areAllBooted = true;
    for (const Entry& entry : services) areAllBooted = BootService(entry) && areAllBooted;
    m_isBooted = true;
    Logger().Info(std::string("Loading services ") + (areAllBooted ? "completed successfully!" : "failed!"));
    return areAllBooted;
}

Task<> ServiceLocator::LoadServicesCoroutine(std::vector<Entry> services) {
    for (const Entry& entry : services) {
        ServiceLocator& locator = Instance();
        locator.LoadProgress.CallEach("the progress of services", std::to_string(locator.m_inited++) + "/" +
                                                                      std::to_string(k_maxServices));
        co_await NextFrame();
        Instance().BootService(entry);
    }
    Instance().m_isBooted = true;
    AnalyticsUtils::Debug2ServerTimeStamp("Loading services completed successfully!");
}
