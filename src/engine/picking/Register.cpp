#include "engine/picking/Register.h"

#include "engine/picking/Collider.h"

void RegisterPicking() {
    RegisterComponent<BoxCollider>();
    RegisterComponent<CircleCollider>();
}
