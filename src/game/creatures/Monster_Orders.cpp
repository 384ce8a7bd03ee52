// What the player does with dragons: picks them up, drops them on things, and sends them.
#include <algorithm>

#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Enemy.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/Shouts.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "fx/FloatingText.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "sound/AudioManager.h"

using Is = MonsterStateID;

// ---- In the player's hand ----

void Monster::Select() {
    Being::Select();
    SetToIdleIfInterruptible(true);
    SetLabel(FirstName);
}
void Monster::Deselect() {
    Being::Deselect();
    ClearLabel();
}
bool Monster::IsInASelectableState() const {
    bool goesInside =
        MonsterState == Is::Sleep && UseState() == BeingSubState_UseObjectStateID::StartUsingObject;
    bool isLedToWork =  // the camera may be following it, and would chase the finger
        MonsterState == Is::Temp || MonsterState == Is::WaitFarming || MonsterState == Is::Farming;
    return Being::IsInASelectableState() && !isLedToWork && !goesInside;
}
bool Monster::TryClaimForMatch(Ref<DrawnObject> requester) {
    return !AwayFromHome() && !InAHome() && AutonomyLevel != AutonomyLevelID::Super &&
           Being::TryClaimForMatch(requester);
}
bool Monster::IsMergeableFromDragonBookUI() {
    return Definition->Matchable() && MatchPartners().IsEmpty() &&
           (HomeCurrentlyInside || Being::IsMergeableFromDragonBookUI());
}

std::string Monster::GetDescriptionForInfoBar() const {
    // A hatchling may start with more.
    int most = std::max(MonsterDef()->WorkCapacity, m_workCapacityInitial);
    std::string errands = Game::InAHomeArea() ? Format(Localization::Get("Script/Dragon_ActionsLeft_Counted"),
                                                       m_workCapacityLeft, most)
                                              : Localization::Get("Script/Dragon_ActionsLeft_Unlimited");
    return errands + " " + Definition->DescriptionShort_Base();
}

// ---- Dropped on something ----

bool Monster::UpdateDragTargetFeedback(Ref<DrawnObject> target) {
    const char* action = nullptr;
    if (target && MonsterState == Is::Idle && !target->IsOrnament()) {
        if (target->Definition->DragonBreakable && target->AvailableForGeneralUse())
            action = "Script/ActionText_Destroy";
        else if (!HasWorkCapacityFor(target))
            action = nullptr;  // when dropped there, it says that it is too tired
        else if (target->Build_IsAvailable())
            action = "Script/ActionText_Build";
        else if (target->Harvest_IsAvailable(AutonomyLevelID::UserDirected))
            action = "Script/ActionText_Harvest";
    }
    if (!action) {
        HideDropTargetHighlightAndInfo();
        return false;
    }
    ClearLabel();
    ShowDropTargetHighlight(target, Localization::Get(action));
    return true;
}

void Monster::DroppedOnPotentialActionObject(Ref<DrawnObject> target, bool showFeedback) {
    if (MonsterState != Is::Idle || !target) return;
    auto count = [&] { GameActionHandler::RegisterAction(GameActionTypeID::DropDragonOn, target, 1); };
    constexpr auto level = AutonomyLevelID::UserDirected;
    if (target->Definition->DragonBreakable && target->AvailableForGeneralUse()) {
        count();
        return InitiatePlayerDirectedAttackOn(target);
    }
    if (!HasWorkCapacityFor(target)) {
        if (showFeedback)
            FloatingText::CreateInfoText(Localization::Get("Script/Info_TooTired"), InfoTextColorID::Red,
                                         this);
        return;
    }
    if (target->TryReserveForBuild(this)) {
        count();
        InitiateBuildOnReservedObject(target, level);
    } else if (target->TryReserveForHarvest(this, level)) {
        count();
        InitiateHarvestOnReservedObject(target, level);
    } else if (target->WorkOnIsAvailable()) {
        count();
        InitiateWorkOnObject(target, level);
    } else {
        return;
    }
    PlayUserDirectedFeedback(target);
}

void Monster::InitiatePlayerDirectedAttackOn(Ref<DrawnObject> target) {
    InitiateAttackOn(target);
    if (Globals::Chance(0.15f))
        Shouts::Shout(ShoutCategoryID::BattleCry, ShoutPrefabID::FloatingTextPro_ShoutYelloPurple, this);
    if (Ref<Node> mark = Globals::CreateFromPrefab("RedTarget")) {
        mark->SetParent(target->m_root);
        mark->SetPosition({target->X(), target->DrawnCenter().y, target->Z() - 1});
        AudioManager::PlayAt("SFX_TargetEnemy", mark);
    }
    m_userCampIntent.Set(target, Is::Attack);
}

// ---- Choosing who goes ----

Ref<Monster> Monster::FindAvailableDragon(Ref<DrawnObject> target, bool includeSelected,
                                          bool includeReservedForMatch, bool includeSuper) {
    for (bool onlyIdle : {true, false})
        for (const Ref<Monster>& dragon : List(S().Monsters)) {
            if (!dragon || (dragon->Selected() && !includeSelected) ||
                (dragon->State() == MatchStateID::Matching && !includeReservedForMatch) ||
                (dragon->AutonomyLevel == AutonomyLevelID::Super && !includeSuper))
                continue;
            bool isIdle = dragon->MonsterState == Is::Idle || dragon->MonsterState == Is::Wander;
            bool isFree = onlyIdle ? isIdle && dragon->AutonomyLevel == AutonomyLevelID::Autonomous
                                   : dragon->MonsterState != Is::Attack && !dragon->IsSent();
            if (isFree && dragon->HasWorkCapacityFor(target) && dragon->SetToIdleIfInterruptible(true))
                return dragon;
        }
    return nullptr;
}

void Monster::TellThatNobodyIsFree(Ref<DrawnObject> target) {
    auto goesThere = [&](const Ref<Monster>& dragon) { return dragon && dragon->ActionTarget() == target; };
    if (target->Users().IsEmpty() && std::ranges::none_of(S().Monsters.Items(), goesThere))
        FloatingText::CreateInfoText(Localization::Get("Script/Info_NoDragonsAvailable"),
                                     InfoTextColorID::Red, target);
}

void Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(Ref<DrawnObject> target) {
    if (!target->HasActionsAvailable(AutonomyLevelID::UserDirected)) return;
    Ref<Monster> dragon = FindAvailableDragon(target, true, true);
    if (!dragon) return TellThatNobodyIsFree(target);
    dragon->DroppedOnPotentialActionObject(target, true);
    if (target->Selected()) target->Deselect();
    ++LevelUtils::Stats().orderCount;
}

void Monster::TrySendAttackerToTarget(Ref<DrawnObject> target) {
    for (bool isSent : {false, true})
        for (const Ref<Monster>& dragon : List(S().Monsters))
            if (dragon && dragon->MonsterState != Is::Attack && dragon->IsSent() == isSent &&
                dragon->SetToIdleIfInterruptible(true))
                return dragon->InitiatePlayerDirectedAttackOn(target);
    if (target->AsEnemy()) TellThatNobodyIsFree(target);  // a rock is also tapped to see what it is
}
void Monster::TrySendAllAttackersToTarget(Ref<DrawnObject> enemy) {
    for (const Ref<Monster>& dragon : List(S().Monsters))
        if (dragon && dragon->MonsterState != Is::Attack && dragon->SetToIdleIfInterruptible(true))
            dragon->InitiatePlayerDirectedAttackOn(enemy);
}

void Monster::SendAllAvailableToWorkOn(Ref<DrawnObject> target) {
    if (!target->WorkOnIsAvailable()) return;
    bool hasSent = false;
    for (const Ref<Monster>& dragon : List(S().Monsters)) {
        if (!dragon || dragon->AutonomyLevel != AutonomyLevelID::Autonomous ||
            !dragon->HasWorkCapacityAvailable())
            continue;
        Is state = dragon->MonsterState;
        if (state != Is::Idle && state != Is::Harvest && state != Is::DropItem && state != Is::Wander)
            continue;
        if (!dragon->SetToIdleIfInterruptible(true)) continue;
        dragon->DroppedOnPotentialActionObject(target, true);
        ++LevelUtils::Stats().orderCount;
        hasSent = true;
    }
    if (target->Selected()) target->Deselect();
    if (!hasSent) TellThatNobodyIsFree(target);
}

// ---- Their answer ----

void Monster::PlayUserDirectedFeedback(Ref<DrawnObject> target) {
    if (!std::exchange(S().s_playedUserDirectedFeedbackThisFrame, true)) {
        AudioManager::PlayAt("SFX_MonsterUserDirectedActionDrop", GetNode());
        Globals::CreateFromPrefabAt("ParticleRoot_UserDirectedAction", target->m_root->Position());
    }
    if (Globals::Chance(0.05f))
        Shouts::Shout(ShoutCategoryID::UserDirect, ShoutPrefabID::FloatingTextPro_ShoutYelloPurple, this);
}

void Monster::ShoutCannotHarvest() {
    if (std::exchange(_isShoutingCantHarvest, true)) return;
    Shouts::Shout(ShoutCategoryID::MagicPool, ShoutPrefabID::FloatingTextPro_ShoutRed, this);
    Globals::WaitThenDo(5, {this, [this] { _isShoutingCantHarvest = false; }}, true);
}
