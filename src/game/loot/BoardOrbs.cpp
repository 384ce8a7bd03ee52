#include "loot/BoardOrbs.h"

#include <algorithm>

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "loot/WindLoot.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

namespace {
Ptr<MatchObjectDefinition> FirstKind(const LootBundle& loot) {
    if (loot.HasInstanceLoot()) return MatchObjectDefinition::Find(loot.InstanceLoot.First().m_prefabName);
    return loot.HasPrefabLoot() ? MatchObjectDefinition::Find(loot.PrefabLoot.First()) : nullptr;
}
template <class T>
int Compare(const T& a, const T& b) {
    return a < b ? -1 : b < a;
}
int CompareGuids(const DrawnObject& a, const DrawnObject& b) {
    return Compare(uint32_t(a.m_guid), uint32_t(b.m_guid));
}
}  // namespace

// ---- Which ----

bool BoardOrbs::IsOrb(Ref<DrawnObject> object) {
    return object->HasCustomLoot() && !object->RequiresCellPlacement();
}

List<Ref<DrawnObject>> BoardOrbs::GetAllOrbs() {
    List<Ref<DrawnObject>> orbs;
    for (const Ref<DrawnObject>& object : DrawnObject::GetSaveList())
        if (IsOrb(object) && !object->Dead() && !object->Definition->KeepAtBirthPoint) orbs.Add(object);
    return orbs;
}

int BoardOrbs::DrawnObjectLootSort(const DrawnObject& a, const DrawnObject& b) {
    if (int order = Compare(b.m_customLootBundle->Count(), a.m_customLootBundle->Count())) return order;
    Ptr<MatchObjectDefinition> first = FirstKind(*a.m_customLootBundle),
                               second = FirstKind(*b.m_customLootBundle);
    if (first == second) return CompareGuids(a, b);
    if (!first || !second) return first ? -1 : 1;
    bool isSameGroup =
        first->Categories.IsEmpty() == second->Categories.IsEmpty() &&
        (first->Categories.IsEmpty() || first->Categories.First() == second->Categories.First());
    if (!isSameGroup || !first->HasChain || !second->HasChain)
        return MatchObjectDefinition::Sort(*first, *second);
    // Chains mix: all their first things, then all their second ones.
    int order = Compare(first->ChainPosition, second->ChainPosition);
    return order ? order : CompareGuids(a, b);
}

// ---- In rows ----

void BoardOrbs::ListLootOrb() {
    constexpr int k_row = -1;              // along the board's front edge
    constexpr float k_lowerInView = 0.3f;  // at most so much of the view's height below its middle
    int width = Board::Instance()->Width(), length = std::min({GetAllOrbs().Count(), k_rowLength, width});
    if (length == 0) return;
    // Below what the player looks at, which stays in sight.
    Ref<CameraManager> camera = CameraManager::Instance();
    Vector2 view = camera ? camera->Position2D() : Vector2();
    float middle = (view.x - Board::MapGridToWorld(0, k_row).x) / Board::MapGridToWorld(1, 0).x;
    int x = std::clamp(RoundToInt(middle) - length / 2, 0, width - length);
    ListLootOrbPosition(x, k_row, length);
    if (!camera) return;
    float row = Board::MapGridToWorld(float(x) + float(length) / 2, k_row).y;
    camera->SwoopTo(view.x,
                    std::clamp(view.y, row, row + k_lowerInView * camera->ScreenSizeInWorldCoords().y));
}
void BoardOrbs::ListLootOrbPosition(int startX, int startY, int rowLength) {
    List<Ref<DrawnObject>> orbs = GetAllOrbs();
    std::ranges::stable_sort(orbs.Items(), [](const Ref<DrawnObject>& a, const Ref<DrawnObject>& b) {
        return DrawnObjectLootSort(*a, *b) < 0;
    });
    std::vector<Vector3> places = Board::GetPositionLine(startX, startY, rowLength, orbs.Count());
    for (int i = 0; i < orbs.Count(); ++i) {
        Destroy(Ref<Component>(orbs[i]->GetComponent<Component_WindCarried>()));  // it would leave the row
        Globals::MoveDropToTargetPosition(orbs[i], places[size_t(i)]);
    }
}

void BoardOrbs::AskToListLootOrb() {
    if (GetAllOrbs().IsEmpty()) return ToastMgr::Toast(Localization::Get("Misc/Bubbles_None"));
    auto question =
        ModalGeneric2ButtonDefinition::CreatePlain(Localization::Get("Script/BubbleFinishingConfirm"));
    question->ConfirmCallback = [] {
        ListLootOrb();
        ToastMgr::Toast(Localization::Get("Script/BubbleSortingTips"));
    };
    PopupManager::Show(question);
}

// ---- Opened ----

void BoardOrbs::DropAllOrbs(const std::string& body) {
    auto question = ModalGeneric2ButtonDefinition::CreatePlain(body);
    question->ConfirmCallback = [] {
        TapAllLootOrb().Forget();
        PopupManager::RemoveFromQueue("BubbleDisplay");
    };
    PopupManager::Show(question);
}

Task<> BoardOrbs::TapAllLootOrb() {
    constexpr int k_freeCellsNeeded = 2;
    if (Board::Instance()->BoardTooFullForCount(k_freeCellsNeeded)) {
        FloatingText::Create(Localization::Get("Script/Info_NotEnoughSpace"), TextTypeID::Text,
                             "FloatingTextPro_InfoNormal_Red",
                             Vector2(CameraManager::Instance()->GetNode()->Position()), {.rise = 0.2f});
        co_return;
    }
    CancelToken levelEnd = Game::S().CurrentLevel->GetLevelEndCancellationTokenSource();
    for (const Ref<DrawnObject>& orb : GetAllOrbs()) {
        if (levelEnd.IsCancelled()) co_return;
        if (!orb) continue;
        orb->TriggerTapBehavior(TapBehaviorInput::Default);
        co_await NextFrame(levelEnd);
    }
}

void BoardOrbs::MergeAllOrb() {
    Map<std::string, Ref<DrawnObject>> firsts;
    for (const Ref<DrawnObject>& orb : GetAllOrbs()) {
        if (orb->m_customLootBundle->Count() != 1) continue;
        Ref<DrawnObject>& first = firsts.GetOrAdd(orb->m_customLootBundle->GetPrefabNameAtIndex(0));
        if (!first) {
            first = orb;
            continue;
        }
        first->m_customLootBundle->Merge(*orb->m_customLootBundle);
        first->m_customLootBundle->TriggerChanged();
        orb->DestroyDrawnObject(DeathReasonID::Debug);
    }
    Log(LogLevel::Info, "bubbles of " + std::to_string(firsts.Count()) + " kinds were merged");
}
