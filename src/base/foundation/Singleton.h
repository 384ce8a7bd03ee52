#pragma once
#include <algorithm>
#include <vector>

#include "engine/core/Scene.h"
#include "engine/core/Static.h"

void ReportMissingManager(const char* typeName);

/// The base of managers that exist once per scene: `class Board : public Singleton<Board>`. Looked up on
/// first use in each scene, and none once it is destroyed.
template <class T>
class Singleton : public Component {
public:
    static Ref<T> Instance() {
        if (!Exists()) ReportMissingManager(typeid(T).name());
        return Cached();
    }
    static bool Exists() {
        if (!Cached() && IsAnyActive()) Cached() = FindComponent<T>();
        return bool(Cached());
    }

protected:
    Singleton() {
        std::vector<Ref<Component>>& made = Static<Cache>().made;
        std::erase_if(made, [](const Ref<Component>& old) { return !old; });
        made.push_back(this);
    }

private:
    struct Cache {
        Ref<T> instance;
        std::vector<Ref<Component>> made;  // there are few: if none is active, the scene needn't be searched
    };
    static Ref<T>& Cached() { return Static<Cache>().instance; }
    static bool IsAnyActive() {
        return std::ranges::any_of(Static<Cache>().made, [](const Ref<Component>& each) {
            return each && each->GetNode() && each->GetNode()->IsActiveInTree();
        });
    }
};
