#include "objects/behaviours/CustomCalls.h"

#include "engine/core/Map.h"
#include "objects/merge/DrawnObject.h"

namespace {
Map<std::string, CustomCalls::Call>& Calls() {
    static auto* calls = new Map<std::string, CustomCalls::Call>;
    return *calls;
}
}  // namespace

void CustomCalls::Register(std::string_view name, Call call) {
    if (Has(name)) throw InvalidOperation("the behaviour " + std::string(name) + " is registered twice");
    Calls().Add(std::string(name), call);
}
bool CustomCalls::Has(std::string_view name) {
    return Calls().Contains(name);
}
std::vector<std::string> CustomCalls::All() {
    std::vector<std::string> names;
    for (const auto& call : Calls()) names.push_back(call.key);
    return names;
}
bool CustomCalls::Run(std::string_view name, Ref<DrawnObject> object, CallDetails details) {
    Call call = Calls().Get(name);
    return call && call(object, details);
}
