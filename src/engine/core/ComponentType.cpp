#include "engine/core/ComponentType.h"

#include <algorithm>

namespace {
std::vector<ComponentType*>& Registered() {
    static auto* types = new std::vector<ComponentType*>;
    return *types;
}
}  // namespace

void RegisterComponentType(ComponentType* type) {
    if (!ComponentType::Find(type->name)) Registered().push_back(type);
}

const ComponentType* ComponentType::Find(std::string_view name) {
    auto& types = Registered();
    auto found = std::find_if(types.begin(), types.end(), [&](auto* type) { return type->name == name; });
    return found == types.end() ? nullptr : *found;
}

std::vector<const ComponentType*> ComponentType::All() {
    return {Registered().begin(), Registered().end()};
}

int ComponentType::NewQuery() {
    static int last = 0;
    return last++;
}

ptrdiff_t ComponentType::Remember(int query, ptrdiff_t offset) const {
    if (m_offsets.size() <= size_t(query)) m_offsets.resize(query + 1, k_unknown);
    return m_offsets[query] = offset;
}
