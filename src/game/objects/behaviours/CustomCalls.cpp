#include "objects/behaviours/CustomCalls.h"

#include "engine/core/Map.h"
#include "objects/merge/DrawnObject.h"

namespace {
struct Entry {
    CustomCalls::Call call = nullptr;
    CustomCalls::Objection objection = nullptr;
};
Map<std::string, Entry>& Calls() {
    static auto* calls = new Map<std::string, Entry>;
    return *calls;
}
}  // namespace

void CustomCalls::Register(std::string_view name, Call call, Objection objection) {
    if (Has(name)) throw InvalidOperation("the behaviour " + std::string(name) + " is registered twice");
    Calls().Add(std::string(name), {call, objection});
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
    Call call = Calls().Get(name).call;
    return call && call(object, details);
}
const char* CustomCalls::ObjectionTo(std::string_view name, const Ref<DrawnObject>& object) {
    Objection objection = Calls().Get(name).objection;
    return objection ? objection(object) : nullptr;
}
