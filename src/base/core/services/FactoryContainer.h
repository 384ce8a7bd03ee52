#pragma once
#include <string>

#include "engine/core/Map.h"
#include "engine/core/Shared.h"
#include "engine/core/Static.h"

class IFactory : public Object {
public:
    virtual void Destroy() {}
};

/// All factories by name.
/// Given; nothing in the game uses it.
struct FactoryContainer {
    /// False for an empty name, no factory, or a name that is taken, unless overriding.
    static bool Register(const std::string& key, Shared<IFactory> factory, bool isOverriding = true) {
        if (key.empty() || !factory || (!isOverriding && All().Contains(key))) return false;
        All().Set(key, std::move(factory));
        return true;
    }
    static Shared<IFactory> Get(const std::string& key) { return All().Get(key); }
    static void Remove(const std::string& key, bool isDestroying) {
        if (Shared<IFactory> factory = All().Get(key); factory && isDestroying) factory->Destroy();
        All().Remove(key);
    }
    static void Clear() { All().Clear(); }
    static int Size() { return All().Count(); }

private:
    struct Factories {
        Map<std::string, Shared<IFactory>> all;
    };
    static Map<std::string, Shared<IFactory>>& All() { return Static<Factories>().all; }
};
