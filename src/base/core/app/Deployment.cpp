#include "core/app/Deployment.h"

#include "engine/core/Static.h"
#include "engine/files/Resources.h"

namespace {
struct Loaded {
    Deployment value = Resources::LoadSettings<Deployment>("Deployment").value_or(Deployment());
};
}  // namespace

const Deployment& Deployment::Get() {
    return Static<Loaded>().value;
}
