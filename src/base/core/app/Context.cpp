#include "core/app/Context.h"

#include "engine/core/Static.h"
#include "foundation/KeyValueContainer.h"

namespace {
struct Contexts {
    Map<std::string, KeyValueContainer<std::string, Json>> all;
};
}  // namespace

void Context::CreateContext(const std::string& context, bool replace) {
    if (context.empty()) return;
    if (replace) Static<Contexts>().all.Remove(context);
    Static<Contexts>().all.GetOrAdd(context);
}

void Context::PutData(const std::string& context, const std::string& key, Json value, bool update) {
    if (context.empty() || key.empty()) return;
    Static<Contexts>().all.GetOrAdd(context).Put(key, std::move(value), update);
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
