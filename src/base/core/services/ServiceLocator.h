#pragma once
#include <typeindex>
#include <vector>

#include "core/services/AbstractService.h"
#include "engine/core/Event.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

/// All services, each registered under the interface by which others find it.
class ServiceLocator {
public:
    /// One service of a batch. `Of<IFoo>(service)` names the interface.
    struct Entry {
        std::type_index key;
        Shared<AbstractService> service;
        void* part;  // the service as its interface
    };
    template <class Interface, class Service>
    static Entry Of(Shared<Service> service) {
        return {typeid(Interface), service, static_cast<Interface*>(service.Get())};
    }

    static ServiceLocator& Instance() { return Static<ServiceLocator>(); }

    /// Boots a batch, one service per frame, and shows the progress as "3/14". A failing service ends it.
    static Task<> LoadServicesCoroutine(std::vector<Entry> services);
    /// The same, all at once. False if one of them was refused.
    bool LoadServices(const std::vector<Entry>& services);
    /// Wakes and starts a service. Logs and returns false if it is none or its interface is taken.
    bool BootService(const Entry& entry);
    /// Ends the current service for that interface, and boots the new one in its place.
    void ReplaceService(const Entry& entry);

    /// Throws `ZoException` for an interface that no service has registered.
    template <class Interface>
    Interface& GetService() {
        return *static_cast<Interface*>(Find(typeid(Interface)));
    }
    template <class Interface>
    bool HasService() const {
        return Position(typeid(Interface)) >= 0;
    }
    /// Null for an interface that no service has registered.
    template <class Interface>
    Interface* TryGetService() {
        return HasService<Interface>() ? &GetService<Interface>() : nullptr;
    }
    /// A service that another one needs to wake up. Throws a numbered `ZoException` if it isn't there.
    template <class Interface>
    Interface& GetDependency() {
        if (!HasService<Interface>()) ThrowNoDependency(typeid(Interface));
        return GetService<Interface>();
    }
    template <class Interface>
    EnumServiceStatus GetServiceStatus() const {
        int position = Position(typeid(Interface));
        return position < 0 ? EnumServiceStatus::NOT_STARTED : m_services[size_t(position)].service->Status();
    }
    bool IsBooted() const { return m_isBooted; }
    /// Ends all services.
    void Destroy();

    Event<std::string> LoadProgress;

private:
    void* Find(std::type_index key);
    [[noreturn]] static void ThrowNoDependency(std::type_index key);
    static void End(AbstractService& service);
    int Position(std::type_index key) const;
    static void Boot(const Entry& entry);

    std::vector<Entry> m_services;
    int m_inited = 1;  // the number to show in the next progress text
    bool m_isBooted = false;
};
