#pragma once
#include <typeindex>
#include <vector>

#include "core/services/AbstractService.h"
#include "engine/core/Event.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

/// All services, each under the interface by which others ask for it.
class ServiceLocator {
public:
    /// One of a batch. `Of<IFoo>(service)` names the interface.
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

    /// Boots a batch, one service a frame, and tells the progress as "3/14". A failing service ends the
    /// batch.
    static Task<> LoadServicesCoroutine(std::vector<Entry> services);
    /// The same at once. False when one of them was refused.
    bool LoadServices(const std::vector<Entry>& services);
    /// Wakes and starts a service. False, logged, when it is none or its interface is taken.
    bool BootService(const Entry& entry);
    /// Ends the service that has the interface now, and boots the new one in its place.
    void ReplaceService(const Entry& entry);

    /// Throws `ZoException` for an interface that nobody serves yet.
    template <class Interface>
    Interface& GetService() {
        return *static_cast<Interface*>(Find(typeid(Interface)));
    }
    template <class Interface>
    bool HasService() const {
        return Position(typeid(Interface)) >= 0;
    }
    /// Null for an interface that nobody serves yet.
    template <class Interface>
    Interface* TryGetService() {
        return HasService<Interface>() ? &GetService<Interface>() : nullptr;
    }
    /// What a service needs to wake up. Throws `ZoException` with a number of its own when it isn't there.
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
    int m_inited = 1;  // the number that the next progress text shows
    bool m_isBooted = false;
};
