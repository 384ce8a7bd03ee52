#include "board/fog/Component_FogArea.h"

#include "board/camera/CameraManager.h"
#include "board/fog/CloudDungeon.h"
#include "board/fog/FogAreaController.h"
#include "board/fog/HomeMapUnlock.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/LiveCalls.h"
#include "core/objects/Globals.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/TextMesh.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiProgressBar.h"
#include "fx/motion/IdleAnimTween.h"
#include "level/GameActionHandler.h"
#include "level/Goal.h"
#include "level/GoalManager.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/PopupManager.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"
#include "ui/BouncingArrow.h"
#include "ui/Component_StaysInView.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/notices/Announcements.h"
#include "worldmap/tips/TomeTip.h"

namespace {
/// The place that a cloud covers.
IntCoordinate2D PlaceOf(const Ref<DrawnObject>& cloud) {
    Vector2 grid = Board::MapWorldToGrid(cloud->Position2D());
    return {ToInt(grid.x), ToInt(grid.y)};
}

/// Left, right, below, above.
constexpr IntCoordinate2D k_sides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};

/// Calls `isWanted` for each place on the board next to a cloud, until it returns true.
template <class F>
bool AnyPlaceBeside(const Board& board, const List<Ref<DrawnObject>>& clouds, const char* where, F isWanted) {
    for (const Ref<DrawnObject>& cloud : clouds) {
        IntCoordinate2D place = PlaceOf(cloud);
        if (!board.InBounds(place.X, place.Y)) {
            ReportFault(where + std::to_string(place.X) + "," + std::to_string(place.Y) +
                        " guid: " + std::to_string(cloud->Guid()));
            continue;
        }
        for (IntCoordinate2D side : k_sides) {
            int x = place.X + side.X, y = place.Y + side.Y;
            if (board.InBounds(x, y) && isWanted(x, y)) return true;
        }
    }
    return false;
}
}  // namespace

void Component_FogArea::Describe(Fields<Component_FogArea>& fields) {
    using A = Component_FogArea;
    fields.Add<&A::InfoIcon>()
        .Add<&A::ExclamationIcon>()
        .Add<&A::TextObjectToggler>()
        .Add<&A::TapToUnlockToggler>()
        .Add<&A::TweenPulser>();
}

// ---- While the board loads ----

void Component_FogArea::Init(Ref<Board> board, FogGroupID group, Shared<Goal> goal) {
    m_board = board;
    m_fogGroup = group;
    m_fogGoal = goal;
    m_drawnObject = GetComponent<DrawnObject>();
    UpdateCountText();
    UpdateIconAndTextColor();
}

void Component_FogArea::LockInFinalPosition() {
    if (Fog.IsEmpty()) return;
    Vector2 middle;
    for (const Ref<DrawnObject>& cloud : Fog) middle = middle + cloud->Position2D();
    middle = middle * (1 / float(Fog.Count()));
    Ref<DrawnObject> nearest;
    float shortest = 0;
    for (const Ref<DrawnObject>& cloud : Fog) {
        float way = (Vector2(cloud->DrawnCenter()) - middle).Length();
        if (nearest && way >= shortest) continue;
        nearest = cloud;
        shortest = way;
    }
    m_drawnObject->SetRootPosition(nearest->Position2D() + Vector2(0, k_fogVerticalNudge));
}

void Component_FogArea::FindNeighborFogAreas() {
    AnyPlaceBeside(*m_board, Fog, "云块超出了地图边界 FindNeighbors(): ", [this](int x, int y) {
        FogGroupID group = m_board->m_fogMap.GetFogGroupId(x, y);
        if (group != FogGroupID::NONE && group != m_fogGroup && !m_fogAreaNeighbors.ContainsKey(group))
            if (auto area = m_board->m_fogMap.FogAreas[group]) m_fogAreaNeighbors.Set(group, area);
        return false;
    });
}

void Component_FogArea::Start() {
    SetEnabled(m_inCompletionPhase);
    HideIfPlayerWants();
}
void Component_FogArea::OnDestroy() {
    FogAreaController::GetInstance().RemoveFogArea(this);
}

// ---- The marker ----

int Component_FogArea::PremiumID() const {
    return m_fogGoal ? PremiumLandID(m_fogGoal->GoalType()) : 0;
}

void Component_FogArea::SetVisibilityBasedOnNeighbors() {
    static const FogGroupID alwaysShown = ParseEnum<FogGroupID>("A999").value(),
                            neverShown = ParseEnum<FogGroupID>("A298").value();
    if (!m_drawnObject || !m_drawnObject->m_root) return;
    // An area only clears while its marker is active.
    if (m_inCompletionPhase || PremiumID() > 0 || m_fogGroup == alwaysShown) return Show(true);
    if (m_fogGroup == neverShown || CloudDungeon::IsWorkFogID(m_fogGroup)) return Show(false);
    const List<IntCoordinate2D>* places = m_board->m_mapData.PlacesOfFog(m_fogGroup);
    bool isWhole = !places || places->Count() == Fog.Count();
    Show(!isWhole || IsNextToLand());
}

bool Component_FogArea::IsNextToLand() const {
    return AnyPlaceBeside(*m_board, Fog, "Fog is out of bounds in SetVisibilityBasedOnNeighbors: ",
                          [this](int x, int y) { return !m_board->OverNullCell(x, y); });
}

void Component_FogArea::Show(bool isShown) {
    m_drawnObject->m_root->SetActive(isShown);
    if (!m_fogGoal) return;
    if (!isShown || m_inCompletionPhase || m_fogGoal->Complete()) return KillProgressMeter();
    if (!m_progressMeter) {
        m_progressMeter = AddComponent<Component_ProgressMeter>();
        m_progressMeter->Init(GetNode(), "NGUI_InWorld_ProgressMeter_Fog", -0.01f, false);
    }
    UpdateCountText();
}

/// Only markers that would be visible are remembered, to come back when the player shows them again.
void Component_FogArea::HideIfPlayerWants() {
    if (!m_drawnObject || !m_drawnObject->m_root->IsActiveSelf()) return;
    FogAreaController::GetInstance().AddFogArea(this);
    if (Game::InAHomeArea() && GameSettings::S().LevelUIDisabled & 1 && !m_inCompletionPhase)
        SetFogVisible(false);
}

void Component_FogArea::SetFogVisible(bool isVisible) {
    if (m_drawnObject && m_drawnObject->m_root) m_drawnObject->m_root->SetActive(isVisible);
    if (m_progressMeter) ::Show(m_progressMeter->ProgressBar, isVisible);
}

void Component_FogArea::KillProgressMeter() {
    if (m_progressMeter) m_progressMeter->DetachProgressBar();
    m_progressMeter = nullptr;
}

void Component_FogArea::UpdateCountText() {
    if (!m_fogGoal) return;
    if (TextObjectToggler) TextObjectToggler->SetText(m_fogGoal->CountLabelText());
    if (m_progressMeter && m_progressMeter->ProgressBarSlider)
        m_progressMeter->ProgressBarSlider->SetValue(float(m_fogGoal->TimesDoneSoFar) /
                                                     float(m_fogGoal->TimesToComplete));
}

void Component_FogArea::UpdateIconAndTextColor() {
    if (!m_fogGoal) return;
    bool isComplete = m_fogGoal->Complete();
    ::Show(InfoIcon, !isComplete);
    ::Show(TextObjectToggler, !isComplete);
    ::Show(ExclamationIcon, isComplete);
    ::Show(TapToUnlockToggler, isComplete);
    if (TweenPulser) TweenPulser->SetEnabled(isComplete);
    if (auto sign = GetComponent<Component_KeepsOffFrame>())
        sign->SetAsksForTap(isComplete && PremiumID() == 0 && !HasPrice());
    if (!isComplete) return;
    if (TapToUnlockToggler)
        TapToUnlockToggler->SetText(Localization::Get(PremiumID() > 0 ? "Script/PremiumFog_UnlockNow"
                                                      : HasPrice()    ? "Misc/Fog_SeePrice"
                                                                      : "Script/Fog_TapToClear"));
    KillProgressMeter();
}

void Component_FogArea::ShowLanguage() {
    if (m_inCompletionPhase) return;  // the sign is gone
    UpdateCountText();
    UpdateIconAndTextColor();
}

void Component_FogArea::GoalComplete() {
    if (PremiumID() > 0) LiveCalls::Get().ReportLandGoal(PremiumID());
    UpdateIconAndTextColor();
    AudioManager::Play("SFX_FogAreaCompleted");
    ShowTip().Forget();
    FogAreaController::GetInstance().SetFogAreaVisible(true);
}

/// The tip is about the sign, so it waits until the player sees that and nothing else is going on.
/// It never moves the view.
Task<> Component_FogArea::ShowTip() {
    co_await Delay(1, GetDestroyToken());  // first let the gain in power be celebrated
    co_await Until({this, [this] { return m_inCompletionPhase || IsSignLookedAt(); }});
    if (!m_inCompletionPhase) TomeTip::ShowGameTip(GameTipTypeID::Tip_EvilFog);
}

bool Component_FogArea::IsSignLookedAt() const {
    Ref<Camera> camera = Camera::Main();
    if (!camera || !camera->View().Contains(GetNode()->Position()) || Announcements::IsSomethingShown())
        return false;
    for (const auto& [group, area] : m_board->m_fogMap.FogAreas)
        if (area && area->m_inCompletionPhase) return false;  // the player is watching what appears there
    return true;
}

/// Whether there is a price besides its goal.
bool Component_FogArea::HasPrice() const {
    return m_fogGoal->GoalType() == GameActionTypeID::DragonPowerPlus && !m_fogGoal->PlusCompleted;
}

void Component_FogArea::Tapped() {
    if (!m_fogGoal || m_inCompletionPhase) return;
    bool isComplete = m_fogGoal->Complete();
    int land = PremiumID();
    if (land > 0 && !(isComplete && ShopSaveManager::DidPurchasePremiumLand(land)))
        return LiveCalls::Get().OfferLand(land, isComplete);
    if (!isComplete) return InLevel_UIEventHandler::TryShowFogGoalInfoPanel(this);
    if (HasPrice()) return PopupManager::Show(Make<HomeMapUnlock>(this));
    Unfog();
    // The sign may have been far from what now appears.
    Vector2 place = m_drawnObject->Position2D();
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SwoopTo(place.x, place.y);
}

// ---- Its end ----

void Component_FogArea::Unfog() {
    Announcements::SomethingIsNew();
    m_inCompletionPhase = true;
    m_healDelayTimer = Timer(k_fogHealDelay);
    AudioManager::Play("SFX_FogAreaCompleted");
    Show(true);
    SetEnabled(true);
    if (m_fogGoal) {
        ::Show(TextObjectToggler, false);
        ::Show(TapToUnlockToggler, false);
        ::Show(InfoIcon, false);
        ::Show(ExclamationIcon, false);
    }
    if (CloudDungeon::IsWorkFogID(m_fogGroup)) return;  // their sign is only shown now
    if (auto sign = GetComponent<SpriteRenderer>()) sign->SetEnabled(false);
}

void Component_FogArea::TryUnfog() {
    if (m_fogGoal && !m_fogGoal->Complete()) return;
    Unfog();
    while (!Fog.IsEmpty()) UnfogATile();
}

void Component_FogArea::Appear() {
    for (const Ref<DrawnObject>& cloud : Fog) {
        if (cloud->m_root->IsActiveSelf()) continue;
        cloud->m_root->SetActive(true);
        ObjectAnim::PlayNewObjectAppear(cloud);
    }
}

void Component_FogArea::Update() {
    if (!m_inCompletionPhase || !Game::InLevelOrHome() || Game::IsSimulationPaused()) return;
    m_healDelayTimer.Update(Time::Delta());
    if (!m_healDelayTimer.Done()) return;
    m_healDelayTimer = Timer(k_fogHealDelay);
    if (!Fog.IsEmpty()) UnfogATile();
    if (Fog.IsEmpty()) DestroyFogArea();
}

/// A larger thing under the fog appears with its first cell, so its other cells must exist by then, whichever
/// area's fog covers them.
void Component_FogArea::UnfogATile() {
    Ref<DrawnObject> cloud = Fog.First();
    Fog.RemoveAt(0);
    IntCoordinate2D place = PlaceOf(cloud);
    for (IntCoordinate2D other : m_board->Fog_PreLoadCellEntity_GetDependentCellCoords(place.X, place.Y)) {
        auto area = m_board->m_fogMap.GetFogAreaAt(other.X, other.Y);
        if (Ref<DrawnObject> covering = area ? area->TakeFogAt(other.X, other.Y) : nullptr)
            UnfogATile_ClearAt(covering, other.X, other.Y, false);
    }
    UnfogATile_ClearAt(cloud, place.X, place.Y, true);
}

Ref<DrawnObject> Component_FogArea::TakeFogAt(int x, int y) {
    int index = Fog.FindIndex([=](const Ref<DrawnObject>& cloud) {
        return PlaceOf(cloud) == IntCoordinate2D{x, y};
    });
    if (index < 0) return nullptr;
    Ref<DrawnObject> cloud = Fog[index];
    Fog.RemoveAt(index);
    return cloud;
}

void Component_FogArea::UnfogATile_ClearAt(Ref<DrawnObject> cloud, int x, int y, bool withSound) {
    m_board->LoadCellDuringGameplay_Unfogged(x, y);
    const char* particles = PremiumID() > 0 ? "ParticleRoot_PremiumFogCleared"
                            : m_fogGoal     ? "ParticleRoot_FogCleared"
                                            : "ParticleRoot_FogCleared_CloudDungeon";
    Globals::CreateFromPrefabAt(particles, cloud->DrawnObjectPosition());
    if (withSound) AudioManager::PlayAt("SFX_FogUnitCleared", cloud->GetNode());
    cloud->DestroyDrawnObject(DeathReasonID::PurposeFulfilled);
    m_board->m_fogMap.Set(x, y, FogGroupID::NONE);
}

void Component_FogArea::DestroyFogArea() {
    FogAreaController::GetInstance().RemoveFogArea(this);
    m_board->m_fogMap.FogAreas.Remove(m_fogGroup);
    for (const auto& [group, area] : m_fogAreaNeighbors) {
        if (!area) continue;
        area->SetVisibilityBasedOnNeighbors();
        area->HideIfPlayerWants();
    }
    m_drawnObject->DestroyDrawnObject(DeathReasonID::PurposeFulfilled);
    GoalManager::RefreshActiveGoals();
    if (!GameSettings::S().TutorialOn) return;
    Ptr<TomeTip> lockTip = TomeTip::Find(EnumText(GameTipTypeID::Tip_ScreenDragLock));
    if (lockTip && lockTip->EverViewed) {
        BouncingArrow::Disable(HelpArrowTypeID::ExitLevel);
        TomeTip::ShowGameTip(GameTipTypeID::Tip_FirstUnfog);
    } else {
        BouncingArrow::Enable(HelpArrowTypeID::ScrollLock);
    }
}
