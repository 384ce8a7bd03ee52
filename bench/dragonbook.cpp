// How long the dragon book takes to open, with many breeds and dragons, and to turn to another page.
#include <benchmark/benchmark.h>

#include "core/game/Game.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/ZoSaveLoad.h"
#include "ui/popups/PopupManager.h"
#include "worldmap/book/DragonBookController.h"
#include "worldmap/book/DragonBookPip.h"
#include "worldmap/book/DragonBookView.h"

namespace {
bool OpenCamp(int breeds, int dragons) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    const std::string folder = "/tmp/hallowfen-bench-dragonbook";
    Files::Delete(folder);
    Places::SetData(folder);
    Places::SetPackage("build/package");
    if (!Screen::Open(1280, 720, true)) return false;
    Scenes::Load("Scene__GameLoader");
    auto runUntil = [](GameStateID wanted) {
        for (int frame = 0; frame < 5000 && Game::S().GameState != wanted; ++frame) RunFrame();
    };
    runUntil(GameStateID::WorldMap);
    Game::LoadLevel("Level_Home");
    runUntil(GameStateID::InLevel);

    DragonBreedLoader::Statics& loaded = DragonBreedLoader::S();
    SaveData_DragonBook record;
    while (loaded.breeds.Count() < breeds) {
        DragonBreed breed = loaded.breeds[loaded.breeds.Count() % 8];
        DragonHead head = loaded.HeadMap.Get(breed.id);
        breed.id += std::to_string(loaded.breeds.Count());
        loaded.breeds.Add(breed);
        loaded.HeadMap.Set(breed.id, head);
        record.discoveredBreeds.push_back(breed.id);
    }
    ZoSaveLoad::Save(record, ZoSaveLoad::DRAGON_BOOK);
    for (int i = 0; i < dragons; ++i)
        DrawnObject::CreateAtPointAndSwoopToFreeCell("Dragon_Crimson_1_Root", {}, CreateReason::Default);
    for (int i = 0; i < 300; ++i) RunFrame();
    PopupManager::HideCurrent();
    for (int i = 0; i < 60; ++i) RunFrame();
    return true;
}

void OpeningOfTheDragonBook(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        if (!OpenCamp(50, int(state.range(0)))) return state.SkipWithError("there is no way to draw");
        DragonBookPip::ShowDragonBook();
        state.ResumeTiming();
        for (int i = 0; i < 3; ++i) RunFrame();
    }
}
BENCHMARK(OpeningOfTheDragonBook)->Arg(0)->Arg(200)->Iterations(1)->Unit(benchmark::kMillisecond);

void TurningOfAPage(benchmark::State& state) {
    if (!OpenCamp(50, int(state.range(0)))) return state.SkipWithError("there is no way to draw");
    DragonBookPip::ShowDragonBook();
    for (int i = 0; i < 60; ++i) RunFrame();
    Ref<DragonBookView> view = FindComponent<DragonBookView>();
    if (!view) return state.SkipWithError("the book is closed");
    int page = 0;
    for (auto _ : state) {
        view->Controller().OnSwitchTab(DragonBreedLoader::S().breeds[++page % 2].id);
        RunFrame();
    }
}
BENCHMARK(TurningOfAPage)->Arg(0)->Arg(200)->Unit(benchmark::kMillisecond);
}  // namespace
