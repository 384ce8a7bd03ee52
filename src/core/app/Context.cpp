#include "core/app/Context.h"

#include "engine/core/Map.h"
#include "engine/core/Static.h"

namespace {
struct Contexts {
    Map<std::string, Map<std::string, Json>> all;
};
}  // namespace

void Context::PutData(const std::string& context, const std::string& key, Json value, bool update) {
    if (context.empty() || key.empty()) return;
    auto& data = Static<Contexts>().all.GetOrAdd(context);
    if (update || !data.Contains(key)) data.Set(key, std::move(value));
}

Json Context::GetData(std::string_view context, std::string_view key) {
    const auto* data = Static<Contexts>().all.Find(context);
    return data ? data->Get(key) : Json();
}

bool Context::HasContext(std::string_view context) {
    return Static<Contexts>().all.Contains(context);
}

void Context::RemoveData(std::string_view context, std::string_view key) {
    if (auto* data = Static<Contexts>().all.Find(context)) data->Remove(key);
}
