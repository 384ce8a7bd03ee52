#include "engine/Register.h"

#include "engine/drawing/Register.h"
#include "engine/templates/SceneLoader.h"

void RegisterEngine() {
    RegisterTemplates();
    RegisterDrawing();
}
