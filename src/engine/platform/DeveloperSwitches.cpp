#include "engine/platform/DeveloperSwitches.h"

#include <dlfcn.h>

#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"

namespace {
struct Switches {
    Map<std::string, bool> on;
};
}  // namespace

Task<> DeveloperSwitches::Load() {
    return NextFrame();
}
bool DeveloperSwitches::Get(std::string_view name) {
    return Static<Switches>().on.Get(name);
}
void DeveloperSwitches::Set(std::string_view name, bool on) {
    Static<Switches>().on.Set(std::string(name), on);
}
bool DeveloperSwitches::HasClass(const std::string& name) {
    return dlsym(RTLD_DEFAULT, name.c_str());
}
