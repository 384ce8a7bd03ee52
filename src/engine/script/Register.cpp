#include "engine/script/Register.h"

#include "engine/core/Errors.h"
#include "engine/files/Places.h"
#include "engine/script/Console.h"
#include "engine/templates/SceneLoader.h"

void RegisterScript() {
    Console::AddValue("scene", [] { return Scenes::Active(); });
    Console::AddCommand("scene", [](const std::vector<std::string>& words) {
        if (words.size() != 1 || !Scenes::Load(words[0])) throw RangeError("there is no such scene");
    });
    Console::AddCommand("overlay", [](const std::vector<std::string>& words) {
        if (words.size() != 1) throw RangeError("expected a folder");
        Places::AddOverlay(words[0]);
    });
}
