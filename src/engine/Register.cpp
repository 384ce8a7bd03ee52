#include "engine/Register.h"

#include "engine/input/Register.h"
#include "engine/templates/SceneLoader.h"

void RegisterEngine() {
    RegisterInput();
    RegisterTemplates();
}
