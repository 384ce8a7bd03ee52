// How long the dragon book takes to open, with many breeds and dragons, and to turn a page.
#include <benchmark/benchmark.h>

#include "bench/main/Camp.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "worldmap/book/DragonBookController.h"
#include "worldmap/book/DragonBookPip.h"
#include "worldmap/book/DragonBookView.h"

namespace {
bool OpenCampWith(int breeds, int dragons) {
    if (!OpenCamp()) return false;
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
        if (!OpenCampWith(50, int(state.range(0)))) return state.SkipWithError("nothing can be drawn here");
        DragonBookPip::ShowDragonBook();
        state.ResumeTiming();
        for (int i = 0; i < 3; ++i) RunFrame();
    }
}
BENCHMARK(OpeningOfTheDragonBook)->Arg(0)->Arg(200)->Iterations(1)->Unit(benchmark::kMillisecond);

void TurningOfAPage(benchmark::State& state) {
    if (!OpenCampWith(50, int(state.range(0)))) return state.SkipWithError("nothing can be drawn here");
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
