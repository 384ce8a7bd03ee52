#pragma once
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"

/// Keeps the one object of each call class: `ApiManager::GetApi<CLPlayerApi>()`.
struct ApiManager {
    template <class T>
    static T& GetApi() {
        LogInfo("GetApi:" + Demangled(typeid(T).name()));
        return Static<T>();
    }
};
