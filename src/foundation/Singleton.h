#pragma once
#include "engine/core/Scene.h"
#include "engine/core/Static.h"

void ReportMissingManager(const char* typeName);

/// The base of managers that exist once in a scene: `class Board : public Singleton<Board>`. Found at the
/// first use in each scene, and none once it is destroyed.
template <class T>
class Singleton : public Component {
public:
    static Ref<T> Instance() {
        if (!Exists()) ReportMissingManager(typeid(T).name());
        return Cached();
    }
    static bool Exists() {
        if (!Cached()) Cached() = FindComponent<T>();
        return bool(Cached());
    }

private:
    struct Cache {
        Ref<T> instance;
    };
    static Ref<T>& Cached() { return Static<Cache>().instance; }
};
