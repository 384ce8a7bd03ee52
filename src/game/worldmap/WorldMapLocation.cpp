#include "worldmap/WorldMapLocation.h"

#include <algorithm>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/DeadLevel.h"
#include "core/app/Faults.h"
#include "core/app/GlobalDefine.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/templates/Template.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "fx/motion/GameObjectTouchScale.h"
#include "fx/motion/Tween.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "level/challenge/ChallengeLevelData.h"
#include "text/Localization_TextObjectToggler.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapManager.h"

void WorldMapLocation::Describe(Fields<WorldMapLocation>& fields) {
    using T = WorldMapLocation;
    fields.Add("m_levelID", &T::LevelId).Add("m_challengeLevelID", &T::LevelIdChallenge);
    fields.Add<&T::m_challengeIconLocator>().Add<&T::MainIcon>();
    fields.Add<&T::TextToggler_LevelName>();
    fields.Add<&T::TextToggler_InProgressIndicator>();
    fields.Add<&T::Sprite_NotComplete>().Add<&T::Sprite_Complete>().Add<&T::Sprite_NodeDecor>();
    fields.Add<&T::Locator_InProgressText>();
    fields.Handler<&T::OnClick>();
}

// ---- Its levels ----

bool WorldMapLocation::HasSoundLevels() {
    std::string problem;
    if (!HasRegularLevel())
        problem = HasChallengeLevel()
                      ? "There is a level marker that has no regular level ID set for it, but does have a "
                        "Challenge Level ID set. Currently, this is not supported. All challenges must have "
                        "a regular level ID set that they will turn into once the challenge is completed."
                      : "There is a level marker that has no level ID set on it. Currently, this is not "
                        "supported.";
    else if (!ConfigMgr::Instance()->HasLevelData(LevelId))
        problem = "Level Marker has invalid regular level ID: [" + LevelId + "]";
    if (!problem.empty()) {
        ReportFault(problem);
        Destroy(GetNode());
        return false;
    }
    if (HasChallengeLevel() && !ConfigMgr::Instance()->HasLevelData(LevelIdChallenge))
        ReportFault("Level Marker has invalid challenge level ID: " + LevelIdChallenge);
    return true;
}

void WorldMapLocation::Init() {
    if (!HasSoundLevels()) return;
    m_touchScaler = GetComponentInChildren<GameObjectTouchScale>();
    ToggleLockedState(!IsUnlocked());
    ShowInProgress();
    ShowName();
    SetupChallengeLevel();
    Show(GetNode(), ShouldBeVisible());
    if (const NecessaryLevelData* level = Regular(); level && IsUnlocked())
        LevelDataManager::SetHighestLevelId(level->LevelChainNumber);
}

bool WorldMapLocation::InitDynamic() {
    if (!HasSoundLevels()) return false;
    if (!m_touchScaler) m_touchScaler = GetComponentInChildren<GameObjectTouchScale>();
    ToggleLockedState(!IsUnlocked());
    ShowInProgress();
    ShowName();
    return SetupChallengeLevel();
}

// ---- What it shows ----

void WorldMapLocation::ToggleLockedState(bool isLocked) {
    Show(Sprite_NotComplete, isLocked);
    Show(Sprite_Complete, !isLocked);
}

void WorldMapLocation::ShowName() {
    const NecessaryLevelData* level = ActiveLevelData();
    if (!TextToggler_LevelName || !level) return;
    std::string number = std::to_string(level->LevelChainNumber);
    bool isNumbered = GlobalDefine::Get().AutoAddMapNumber && !level->IsSecret;
    TextToggler_LevelName->SetText_ByLocKey(level->M_LocKey_OnMap, isNumbered ? number + "." : "", {},
                                            number);
    Show(TextToggler_LevelName, !level->IsSecret);
}

std::string WorldMapLocation::GetLevelName() const {
    const NecessaryLevelData* level = ActiveLevelData();
    return level ? Localization_TextObjectToggler::GetText_ByLocKey(level->M_LocKey_OnMap, {}, {},
                                                                    std::to_string(level->LevelChainNumber))
                 : "";
}

void WorldMapLocation::ShowInProgress() {
    if (ActiveLevelID() == Globals::k_homeLevelID) return;
    bool isInProgress = Level::LevelSaveFileExists(ActiveLevelID());
    Ref<Localization_TextObjectToggler> label = TextToggler_InProgressIndicator;
    if (WorldMapManager::IsSecondVersion()) {
        HideInProgressText();
        if (!isInProgress || !Locator_InProgressText) return;
        Ref<Node> made = AddChild(Locator_InProgressText, FindTemplate("WorldMapText-InProgress"));
        label = made ? made->GetComponentInChildren<Localization_TextObjectToggler>(true) : nullptr;
    }
    if (!label) return;
    Show(label, isInProgress);
    if (isInProgress) label->SetText_ByLocKey("Script/Level_InProgressLabel");
}
void WorldMapLocation::HideInProgressText() {
    if (!WorldMapManager::IsSecondVersion()) return Show(TextToggler_InProgressIndicator, false);
    if (Locator_InProgressText)
        for (const Ref<Node>& label : Locator_InProgressText->Children()) Destroy(label);
}

// ---- The trophy of its challenge ----

bool WorldMapLocation::SetupChallengeLevel() {
    if (!HasActiveChallenge() || !Challenge() || !m_challengeIconLocator) {
        if (m_challengeButtonScale) {
            m_challengeButtonScale->SetEnabled(false);
            if (m_MainButtonScale) m_MainButtonScale->SetEnabled(true);
        }
        Show(MainIcon, true);
        Show(challengeIcon, false);
        return false;
    }
    static constexpr const char* k_trophies[] = {"ChallengeTrophy_0", "ChallengeTrophy_1",
                                                 "ChallengeTrophy_2", "ChallengeTrophy_Complete"};
    int won = Challenge()->Stats.m_timesWon;
    ChallengeSpriteIndex = won >= ChallengeLevelData::Stages() ? 3 : std::max(won, 0);
    if (!challengeIcon) {
        challengeIcon = AddChild(m_challengeIconLocator, FindTemplate(k_trophies[ChallengeSpriteIndex]));
        if (!challengeIcon) return false;
        challengeIconSpriteRenderer = challengeIcon->GetComponentInChildren<SpriteRenderer>(true);
    }
    challengeIcon->SetLocalPosition({});
    challengeIcon->SetLocalScale({1, 1, 1});
    Show(challengeIcon, !IsSecret());
    if (IsSecret()) return false;
    if (WorldMapManager::IsSecondVersion()) return true;
    Show(MainIcon, false);
    Ref<UiPressScale> press =
        m_challengeButtonScale ? m_challengeButtonScale : GetComponentInChildren<UiPressScale>();
    if (press) press->SetTarget(challengeIcon);
    if (m_challengeButtonScale) {
        m_challengeButtonScale->SetEnabled(true);
        if (m_MainButtonScale) m_MainButtonScale->SetEnabled(false);
    }
    return true;
}

void WorldMapLocation::SetChallengeDisplay(const MapLocationChallengeDisplayDefinitions& definitions) {
    if (!challengeIconSpriteRenderer ||
        size_t(ChallengeSpriteIndex) >= definitions.ChallengeDefinitions.size())
        return;
    const auto& look = definitions.ChallengeDefinitions[size_t(ChallengeSpriteIndex)];
    challengeIconSpriteRenderer->SetSprite(look.Icon);
    challengeIconSpriteRenderer->SetColor(look.IconColor);
}

// ---- Dead land ----

void WorldMapLocation::SetDeadLevel(int target) {
    if (target > 0 && !(MainIcon && MainIcon->GetComponentInChildren<SpriteRenderer>(true))) {
        ReportFault("WorldMapLocation for level [" + ActiveLevelID() +
                    "] has a MainIcon set, but it must be wrong because it has no sprite renderer.");
        target = 0;
    }
    // The view may have been used for a dead place.
    if (m_death && m_death->Level() == target) return;
    if (m_death) {
        LogInfo("RemoveAllDeathComponents");
        m_death->RemoveAllDeathComponents();
        m_death = nullptr;
        Destroy(m_deathParticles);
    }
    if (target < 1) return;
    Ref<Node> dead = Sprite_NodeDecor ? Sprite_NodeDecor : MainIcon;
    m_death = dead->AddComponent<Component_FilledWithDeath>();
    m_death->InitDeadLevel(target, dead, false);
    if (target == DeadLevel::S().DeadLevels.Count()) ShowDeathParticles();
}

/// Smokes while nothing there is alive.
void WorldMapLocation::ShowDeathParticles() {
    m_deathParticles = Globals::CreateFromPrefab("Particles_DeadLevel");
    if (!m_deathParticles) return;
    m_deathParticles->SetParent(GetNode());
    m_deathParticles->SetPosition(GetNode()->Position());
}

Ref<Node> WorldMapLocation::AddNewlyCompletedParticles(Ref<Node> parent) const {
    Ref<Node> burst = Globals::CreateFromPrefab(WorldMapManager::IsSecondVersion()
                                                    ? "ParticleRoot_MapLoc_Unlocked_JustBurst"
                                                    : "ParticleRoot_MapLoc_Unlocked");
    if (!burst) return nullptr;
    burst->SetParent(parent);
    burst->SetPosition(GetNode()->Position() - Vector3(0, 0, 1));
    return burst;
}

// ---- The finger ----

void WorldMapLocation::OnClick() {
    if (!WorldMapManager::Exists()) return;
    if (IsAHomeArea())
        WorldMapManager::Instance()->LevelClickHome();
    else
        WorldMapManager::Instance()->LevelClicked(ActiveLevelID());
    Tween::PunchScale(GetNode(), "LevelTapped", 1.5f, 0.3f);
}
void WorldMapLocation::On_GameObject_Tapped() {
    if (WorldMapManager::IsSecondVersion() && IsUnlocked()) OnClick();
}
bool WorldMapLocation::CanReactToFinger() const {
    if (!m_touchScaler || !IsUnlocked()) return false;
    return !IsAHomeArea() || !WorldMapManager::Exists() || !WorldMapManager::Instance()->IsCampHealing;
}
void WorldMapLocation::On_GameObject_Held() {
    if (CanReactToFinger()) m_touchScaler->Pressed();
}
void WorldMapLocation::On_GameObject_Hovered() {
    if (CanReactToFinger()) m_touchScaler->Hovered();
}
