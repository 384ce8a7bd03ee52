// The cost of 150 dragons that are all harvesting, among 3,000 swaying objects on the largest
// board, without drawing.
#include <benchmark/benchmark.h>

#include "bench/main/LargestBoard.h"
#include "core/game/TableValues.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/OwnedMonsterManager.h"
#include "creatures/Shouts.h"
#include "engine/core/Time.h"
#include "save/records/OwnedMonstersRecord.h"
#include "ui/GUI_InWorld.h"

namespace {
void Frame(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    MapData map = LargestMap();
    Places::SetPackage("build/package");
    TableValues::Load();
    Shouts::LoadShouts();
    OwnedMonsterManager::Init({});
    const_cast<TableValues&>(TableValues::Get()).MaxConcurrentHarvesters = int(state.range(0));
    Ref<Board> board = OpenLargest(map);
    Ref<Node> signs = Node::Create("Signs", board->GetNode());
    auto interface = signs->AddComponent<GUI_InWorld>();  // for the progress bars of working dragons
    interface->OverWorldUI = interface->FlyingShadowUI = signs;
    Game::S().CurrentLevel->m_state = LevelStateID::Playing;
    Fill(board, 10, [](MatchObjectDefinition& bush) {
        bush.HarvestLootName = "Thing0";
        bush.HarvestSeconds = 1e6f;  // never finishes, or the board would fill up
    });
    auto breed = std::make_unique<MonsterDefinition>();
    breed->PrefabName = "Dragon_Crimson_3_Root";
    breed->RequiresCellPlacement = false;
    breed->Harvests = true;
    breed->VisibleLevel = 1;
    breed->WalkSpeed = breed->CarrySpeed = 1;
    breed->FastSpeed = 2;
    MatchObjectDefinition* kind = breed.get();
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(breed));
    for (int i = 0; i < state.range(0); ++i) {
        Ref<DrawnObject> dragon = DrawnObject::Create(kind->PrefabName, CreateReason::Default);
        dragon->SetRootPosition(board->LivingCells[i * 37 % board->LivingCells.Count()]->Center());
    }
    for (int i = 0; i < 600; ++i) RunFrame(false);
    state.counters["at work"] = Monster::CountNumInState(MonsterStateID::Harvest);
    for (auto _ : state) RunFrame(false);
    Game::S().IsChangingScenes = true;  // they are destroyed with their board
}
BENCHMARK(Frame)->Arg(0)->Arg(150)->Unit(benchmark::kMicrosecond);
}  // namespace
