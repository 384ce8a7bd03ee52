#include "engine/platform/Register.h"

#include "engine/platform/App.h"
#include "engine/script/Console.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Numbers.h"

void RegisterPlatform() {
    Console::AddCommand("quit", [](const std::vector<std::string>& words) {
        App::Quit(words.empty() ? 0 : Parse<int>(words[0]));
    });
    Console::AddValue("scene", [] { return Scenes::Active(); });
}
