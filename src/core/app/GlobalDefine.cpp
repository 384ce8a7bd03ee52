#include "core/app/GlobalDefine.h"

#include "engine/core/Errors.h"
#include "engine/core/Static.h"
#include "engine/files/Resources.h"

namespace {
struct Loaded {
    Loaded() {
        auto found = Resources::LoadSettings<GlobalDefine>("GlobalDefine");
        if (!found) throw InvalidOperation("the build's GlobalDefine is missing");
        value = *found;
    }
    GlobalDefine value;
};
}  // namespace

const GlobalDefine& GlobalDefine::Get() {
    return Static<Loaded>().value;
}
