#include "engine/Register.h"

#include "engine/templates/SceneLoader.h"

void RegisterEngine() {
    RegisterTemplates();
}
