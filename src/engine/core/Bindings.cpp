#include "engine/core/Bindings.h"

#include "engine/core/World.h"

void Bindings::Add(Ref<Component> target, std::string_view handler, std::optional<bool> constant) {
    const HandlerInfo* info = target->GetType().fields().FindHandler(handler);
    if (!info) throw RangeError(target->GetType().name + " has no handler " + std::string(handler));
    m_bindings.push_back({target, info, constant});
}

void Bindings::Invoke(bool on, Ref<Component> sender) const {
    std::vector<Binding> bindings = m_bindings;  // a handler may destroy the owner of these bindings
    for (const Binding& binding : bindings)
        if (Component* target = binding.target.Get())
            Guarded(*target, binding.handler->name.c_str(), [&] {
                binding.handler->call(*binding.handler, target, binding.constant.value_or(on), sender.Get());
            });
}
