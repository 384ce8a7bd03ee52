#include "loot/BoardOrbs.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TextMesh.h"
#include "engine/picking/Collider.h"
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
    return Compare(uint32_t(a.Guid()), uint32_t(b.Guid()));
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
    // Chains are mixed: first all their first things, then all their second ones.
    int order = Compare(first->ChainPosition, second->ChainPosition);
    return order ? order : CompareGuids(a, b);
}

// ---- In rows ----

namespace {
constexpr float k_column = Board::MapGridToWorld(1, 0).x, k_rowHeight = Board::MapGridToWorld(0, 1).y;

Bounds Flat(Bounds box) {
    box.min.z = box.max.z = 0;
    return box;
}
Bounds Moved(const Bounds& box, Vector3 way) {
    return {box.min + way, box.max + way};
}
/// Around a bubble and its name, relative to its place.
Bounds BoxOf(const DrawnObject& orb) {
    auto body = orb.GetComponent<Collider>();
    Bounds box = Flat(body ? body->WorldBounds() : orb.DrawnBounds());
    for (const Ref<TextMesh>& text : orb.m_root->GetComponentsInChildren<TextMesh>())
        if (!text->Text().empty()) box.Include(Flat(text->WorldBounds()));
    return Moved(box, -orb.Position2D());
}
float ColumnsOf(const Bounds& box) {
    constexpr float k_gap = 0.1f;
    return std::max((box.Size().x + k_gap) / k_column, 1.0f);
}
/// The places of boats. Absent boats have left a buoy.
std::vector<Bounds> Moorings() {
    std::vector<Bounds> places;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects()) {
        bool stays = !object->RequiresCellPlacement() && !object->Definition->Draggable && !object->AsBeing();
        auto isSeen = [](const Ref<Renderer>& part) { return part->IsEnabled(); };
        if (stays && std::ranges::any_of(object->GetComponentsInChildren<Renderer>().Items(), isSeen))
            places.push_back(Flat(object->DrawnBounds()));
    }
    return places;
}
/// Places next to each other, row below row, avoiding boats.
class Rows {
public:
    Rows(int startX, int startY, int length, float pitch)
        : m_start(float(startX)),
          m_end(m_start + float(length)),
          m_pitch(pitch),
          m_x(m_start),
          m_y(float(startY)) {}

    /// None if there is no more room around the board.
    std::optional<Vector2> Next(const Bounds& box) {
        constexpr float k_step = 0.25f;
        constexpr Vector2 k_besideCorner{0.15f, 0};
        float columns = ColumnsOf(box);
        for (;; m_x += k_step) {
            if (m_x > m_start && m_x + columns > m_end) {
                m_x = m_start;
                m_y -= m_pitch;
            }
            if (!IsInReach(Board::MapGridToWorld(m_end, m_y))) return {};
            Vector2 place = Board::MapGridToWorld(m_x + (columns - 1) / 2, m_y) + k_besideCorner;
            if (!IsInReach(place) || MeetsBoat(Moved(box, place))) continue;
            m_x += columns;
            return place;
        }
    }

private:
    static bool IsInReach(Vector2 place) { return Board::Instance()->InWideBounds_WorldSpace(place); }
    bool MeetsBoat(const Bounds& box) const {
        return std::ranges::any_of(m_moorings, [&](const Bounds& boat) { return box.Intersects(boat); });
    }

    const std::vector<Bounds> m_moorings = Moorings();
    const float m_start, m_end, m_pitch;
    float m_x, m_y;  // on the board's grid
};
}  // namespace

void BoardOrbs::ListLootOrb() {
    constexpr int k_row = -1;  // along the board's front edge
    constexpr float k_widthInView = 0.75f, k_lowerInView = 0.4f, k_mostRows = 3;
    float columns = 0;
    for (const Ref<DrawnObject>& orb : GetAllOrbs()) columns += ColumnsOf(BoxOf(*orb));
    if (columns == 0) return;
    // Below what the player is looking at, which stays visible.
    Ref<CameraManager> camera = CameraManager::Instance();
    Vector2 view = camera ? camera->Position2D() : Vector2(),
            size = camera ? camera->ScreenSizeInWorldCoords() : Vector2();
    float inView = std::max(size.x * k_widthInView / k_column, columns / k_mostRows);
    int width = Board::Instance()->Width(),
        length = std::min({int(std::ceil(std::min(columns, inView))), k_rowLength, width});
    float middle = (view.x - Board::MapGridToWorld(0, k_row).x) / k_column;
    int x = std::clamp(RoundToInt(middle) - length / 2, 0, width - length);
    std::optional<Bounds> rows = ListLootOrbPosition(x, k_row, length);
    if (!camera || !rows) return;
    camera->SwoopTo(std::clamp(view.x, rows->min.x, rows->max.x),
                    std::min(std::max(view.y, rows->Center().y), rows->min.y + k_lowerInView * size.y));
}

std::optional<Bounds> BoardOrbs::ListLootOrbPosition(int startX, int startY, int rowLength) {
    List<Ref<DrawnObject>> orbs = GetAllOrbs();
    std::ranges::stable_sort(orbs.Items(), [](const Ref<DrawnObject>& a, const Ref<DrawnObject>& b) {
        return DrawnObjectLootSort(*a, *b) < 0;
    });
    constexpr float k_staggered = 0.06f;  // rows may be that much closer
    float tallest = 0;
    for (const Ref<DrawnObject>& orb : orbs) tallest = std::max(tallest, BoxOf(*orb).Size().y);
    Rows rows(startX, startY, rowLength, std::max((tallest - k_staggered) / k_rowHeight, 1.0f));
    std::optional<Bounds> all;
    for (const Ref<DrawnObject>& orb : orbs) {
        const Bounds box = BoxOf(*orb);
        std::optional<Vector2> place = rows.Next(box);
        if (!place) break;  // the others stay where they are
        Destroy(Ref<Component>(orb->GetComponent<Component_WindCarried>()));  // the wind would carry it away
        Globals::MoveDropToTargetPosition(orb, *place);
        const Bounds there = Moved(box, *place);
        all ? all->Include(there) : void(all = there);
    }
    return all;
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
