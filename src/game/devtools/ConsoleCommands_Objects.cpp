// Commands for things on the board.
#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Text.h"
#include "engine/files/Resources.h"
#include "engine/text/Numbers.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MergeCelebration.h"
#include "popups/GuiManager.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"

namespace {
void Spawn(const std::string& name, int count, Vector2 point, CreateReason reason) {
    for (int i = 0; i < count; ++i) {
        Ref<DrawnObject> object = DrawnObject::CreateAtPointAndSwoopToFreeCell(name, point, reason);
        if (object && reason == CreateReason::DebugTools) CelebrateMerge(object, false);
    }
}
/// All wanted kinds that can be created like this.
template <class F>
void SpawnKinds(int count, F isWanted) {
    if (!Game::InLevelOrHome()) return;
    for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions)
        if (kind->CanSpawnDirectly && isWanted(kind))
            Spawn(name, count, Board::Instance()->Center(), CreateReason::Default);
}
}  // namespace

void ConsoleCommands::SpawnObjectType(const std::string& name, std::optional<int> count) {
    if (!Game::InLevelOrHome()) return;
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
    if (!kind) return SpawnMass(name, count);
    if (kind->CanSpawnDirectly)
        Spawn(name, count.value_or(1), GuiManager::GetScreenCenterInWorldSpace(), CreateReason::DebugTools);
}
void ConsoleCommands::SpawnMass(const std::string& text, std::optional<int> count) {
    SpawnKinds(count.value_or(1), [&](Ptr<MatchObjectDefinition> kind) {
        return kind->PrefabName.find(text) != std::string::npos;
    });
}

void ConsoleCommands::SpawnFromList(const std::string& ids, const std::string& counts) {
    std::vector<std::string> names;
    for (std::string_view name : Split(ids, ',')) names.emplace_back(name);
    std::vector<int> numbers;
    for (std::string_view number : Split(counts, ',')) numbers.push_back(Parse<int>(number));
    SpawnFromList_Ex(names, numbers);
}
void ConsoleCommands::SpawnFromList_Ex(const std::optional<std::vector<std::string>>& ids,
                                       const std::optional<std::vector<int>>& counts) {
    if (!ids || !counts) return ReportFault("Either the IDs string array or Counts int array were null.");
    if (ids->size() != counts->size())
        return ReportFault(
            "Expected 2 arrays: string array of IDs, and int array of counts. They need to match in length. "
            "Lengths were not matching.");
    for (size_t i = 0; i < ids->size(); ++i) Spawn((*ids)[i], (*counts)[i], {}, CreateReason::Default);
}

void ConsoleCommands::SpawnFlowers() {
    for (const char* name :
         {"Flower_5", "Tree_7", "Tree_5", "Tree_6", "Bush_5", "Mushroom_6", "Bush_3", "Bush_4"})
        SpawnObjectType(name, 3);
}

void ConsoleCommands::SpawnAllObjects() {
    if (!Game::InLevelOrHome()) return;
    auto question = ModalGeneric2ButtonDefinition::Create(
        "Spawn All?", "Do you really want to spawn ALL OBJECTS?", "Do it!");
    question->ConfirmCallback = {this,
                                 [] { SpawnKinds(1, [](Ptr<MatchObjectDefinition>) { return true; }); }};
    PopupManager::Show(question);
}
void ConsoleCommands::SpawnAllEggs() {
    SpawnKinds(1, [](Ptr<MatchObjectDefinition> kind) {
        bool isEgg =
            kind->HasCategory(CategoryID::Eggs) && Resources::Exists(kind->PrefabName, Resources::k_template);
        if (isEgg) kind->m_discoveryState = DiscoveryItemStateID::Discovered;
        return isEgg;
    });
}

void ConsoleCommands::DestroyAllObjects() {
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object && !object->IsIcon) object->TrySetToSetToDying(DeathReasonID::CheatUsed);
}

void ConsoleCommands::DiscoverAll() {
    for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions)
        kind->m_discoveryState = DiscoveryItemStateID::Discovered;
}

void ConsoleCommands::RemoveMatchObjectData(const std::string& name) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
    if (!kind) return;
    if (!dataCache.Contains(name)) dataCache.Add(name, kind);
    MatchObjectDefinition::S().Definitions.Remove(name);
}
void ConsoleCommands::ReAddMatchObjectData(const std::string& name) {
    if (dataCache.Contains(name) && !MatchObjectDefinition::Find(name))
        MatchObjectDefinition::S().Definitions.Add(name, dataCache.At(name));
}
