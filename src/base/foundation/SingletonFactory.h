#pragma once
#include <string>
#include <vector>

#include "engine/core/Shared.h"
#include "foundation/AbstractFactory.h"

/// Something that exists once, found by its key.
struct ISingletonInstance : Object {
    virtual std::string GetSingletonKey() const = 0;
};
/// Creates a factory's initial contents.
struct IFactoryInitalizer : Object {
    virtual std::vector<Shared<ISingletonInstance>> GetAllData() = 0;
};

/// Given; nothing in the game uses it.
class SingletonFactory : public AbstractFactory<std::string, Shared<ISingletonInstance>> {
public:
    explicit SingletonFactory(Shared<IFactoryInitalizer> initializer)
        : m_initializer(std::move(initializer)) {}

    bool Init(bool storeAsSingleton) override {
        if (!AbstractFactory::Init(storeAsSingleton)) return false;
        for (const Shared<ISingletonInstance>& instance : m_initializer->GetAllData())
            Add(instance->GetSingletonKey(), instance);
        return true;
    }

private:
    Shared<IFactoryInitalizer> m_initializer;
};
