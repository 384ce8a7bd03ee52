// A merge: the partners glide into the leader, all are removed, and the results appear in their place.
#include <fmt/format.h>

#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "engine/core/Time.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/text/Localization.h"
#include "foundation/GlobalHelpers.h"
#include "fx/FloatingText.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "objects/behaviours/ProgressionDupe.h"
#include "objects/merge/ChainMatchInfo.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MergeCelebration.h"
#include "objects/merge/ObjectAnim.h"
#include "objects/merge/Rarity.h"
#include "reports/ZoAnalyticsHelper.h"
#include "sound/AudioManager.h"
#include "worldmap/tips/ZoRaziHud.h"

/// What the outputs of a merge inherit.
struct DrawnObject::MergeChain {
    uint64_t guid;
    int depth;  // of the leader
};

namespace {
/// Brings the result of a merge started in the dragon book to where the player is looking.
void BringIntoView(const DrawnObject& leader, const Ref<DrawnObject>& output) {
    Ref<Monster> dragon = output->RequiresCellPlacement() ? nullptr : leader.AsMonster();
    if (dragon && dragon->OverrideMatchingTargetPosition)
        output->SwoopOffGridTo(Vector2(*dragon->OverrideMatchingTargetPosition) +
                                   Vector2(GlobalHelpers::Random(-1, 1), GlobalHelpers::Random(-1, 1)),
                               false, false);
}

/// The bundle has a sound for each level.
void PlayForLevel(std::string_view bundle, const DrawnObject& object) {
    int level = object.Definition->ItemLevel;
    AudioManager::PlayAt(AudioManager::GetClip(bundle, BundlePlayTypeID::BasedOnItemLevel, level),
                         object.GetNode());
}
}  // namespace

bool DrawnObject::MergeWith(const List<Ref<DrawnObject>>& partners) {
    m_matchPartners = partners;
    return TryActivateMatch();
}
bool DrawnObject::TryActivateMatch() {
    if (DEBUG::S().DisableMatching || !Definition->Matchable() || m_matchPartners.IsEmpty()) return false;
    auto enter = [this](const Ref<DrawnObject>& object) {
        object->m_matchTarget = this;
        object->SetMatchState(MatchStateID::Matching);
        S().OnMergeStart.CallEach("OnMergeStart", object);
    };
    const List<Ref<DrawnObject>> partners = m_matchPartners;
    enter(this);
    for (const Ref<DrawnObject>& partner : partners.Items()) {
        ObjectAnim::StopPotentialMatch(partner);
        enter(partner);
    }
    int inputs = partners.Count() + 1;
    m_matchInputOverflowPast3 = inputs - 3;
    if (inputs >= 5) GameActionHandler::RegisterAction(GameActionTypeID::Match5Groups, this, inputs / 5);
    if (Definition->Rarity && Definition->Rarity->Rareness != RarityID::Common)
        ZoAnalyticsHelper::SendMergeEvent(CurrentLevel()->ID, Definition, m_guid, inputs, ChainReactionDepth,
                                          Game::InAHomeArea());
    LevelStats& stats = LevelUtils::Stats();
    ++stats.mergeCount;
    if (ChainReactionDepth > 0) {
        ++stats.comboCount;
        GameActionHandler::RegisterAction(GameActionTypeID::MatchCombo, this, ChainReactionDepth);
    }
    m_extraMatchTriples = m_bonusMatchOutputsFrom5Matches = m_matchObjectRemainders = 0;
    if (!Game::InAnEventArea_Type2_ScorePuzzle()) TallyMergeOutputs(inputs);
    return true;
}

/// Five give two, three give one, and the rest comes back.
void DrawnObject::TallyMergeOutputs(int inputs) {
    int left = inputs, triples = 0;
    while (left > 0) {
        if (left == 6 || left == 7 || left == 9) {
            triples += left / 3;
            m_matchObjectRemainders = left % 3;
            break;
        }
        if (left < 3) {
            m_matchObjectRemainders = left;
            break;
        }
        if (left >= 5) ++m_bonusMatchOutputsFrom5Matches;
        ++triples;
        left -= left >= 5 ? 5 : 3;
    }
    m_extraMatchTriples = triples - 1;  // the first one is the main output
}

void DrawnObject::Update_Matching_MatchSlaveUpdate() {
    if (m_readyToBeDestroyedOnMatchComplete) return;
    Vector2 way = m_matchTarget->Position2D() - Position2D();
    Vector2 step = way * (Time::Delta() * 60 * k_MatchSwoopDistanceRatioToCoverPer60thSecond);
    if (step.Length() + k_SwoopDistanceTolerance >= way.Length())
        m_readyToBeDestroyedOnMatchComplete = true;
    else
        MoveRootPosition(step);
}

void DrawnObject::Update_Matching_CheckForFinaleReadiness() {
    // Missing partners count as arrived.
    for (const Ref<DrawnObject>& partner : m_matchPartners.Items())
        if (partner && !partner->IsDying() && !partner->m_readyToBeDestroyedOnMatchComplete) return;
    while (!m_matchPartners.IsEmpty()) {
        Ref<DrawnObject> partner = m_matchPartners.Last();
        m_matchPartners.RemoveAt(m_matchPartners.Count() - 1);
        if (partner && partner->_matchState != MatchStateID::Death)
            partner->DestroyDrawnObject(DeathReasonID::SlaveMatched);
    }
    FinishMerge();
}

void DrawnObject::FinishMerge() {
    constexpr int k_mostRetries = 60;
    List<std::string> outputs = Definition->GetMatchOutputList();
    if (outputs.IsEmpty() || !MatchObjectDefinition::Find(outputs.First())) {
        if (++m_finaleRetries > k_mostRetries) GiveInputsBack();
        return;
    }
    int inputs = m_matchInputOverflowPast3 + 3;
    if (inputs >= 5) GameActionHandler::RegisterAction(GameActionTypeID::Match5Plus, this, inputs / 5);
    GameActionHandler::RegisterAction(GameActionTypeID::Match, this, 1);
    ChainMatchInfo::MasterCreatedAMatch(this);

    MergeChain chain{MatchChainOriginatorGuid ? MatchChainOriginatorGuid : m_guid, ChainReactionDepth};
    Vector2 place = Position2D();
    DestroyDrawnObject(DeathReasonID::MasterMatched);  // its fields can still be read in this frame
    m_dragonPowerCreatedInMatch = 0;

    Ref<DrawnObject> output = CreateAtPointAndSwoopToFreeCell(outputs.First(), place, CreateReason::Merge);
    outputs.RemoveAt(0);
    if (output) {
        m_dragonPowerCreatedInMatch += output->Definition->DragonPower;
        output->ChainReactionDepth = chain.depth + 1;
        output->MatchChainOriginatorGuid = chain.guid;
        output->CreatedByMatch = output->WasTheMasterMatchOutput = true;
        ChainMatchInfo::InitWonder(chain.guid);
        ChainMatchInfo::MatchOutputCreated(output);
        output->PlayMatchCreatedSound();
        output->MasterCreatedByMatch = true;
        ZoRaziHud::ReactToMerge(*output);
        if (Game::InAHomeArea() || Game::InAnEventArea()) ZoProgressionDupeController::CreateCase(output);
        // A grown dragon is still called by its name.
        Ref<Monster> parent = AsMonster(), child = output->AsMonster();
        if (parent && child && !parent->FirstName.empty()) child->FirstName = parent->FirstName;
        // Show the result to players who merge from the dragon book.
        BringIntoView(*this, output);
    }
    if (!Game::InAnEventArea_Type2_ScorePuzzle()) HandleChanceDrops(outputs, place, chain);
    HandleExcessInputs(place, chain);
    bool hasWonder = ChainMatchInfo::HasWonderObject(chain.guid);
    ChainMatchInfo::MatchLeaderRetired(this);

    int used = m_matchInputOverflowPast3 + 3 - m_matchObjectRemainders;
    int gained = m_dragonPowerCreatedInMatch - used * Definition->DragonPower;
    if (gained > 0 && output) Globals::Specific_ThrowDragonPowerFloatingText(output, gained);
    // Whether it wins the level is only clear a moment later.
    if (output) Globals::WaitThenDo(0.5f, {output, [=] { CelebrateMerge(output, hasWonder); }}, true);
}

/// Returns the first object. Things without room join the first loot orb.
Ref<DrawnObject> DrawnObject::HandleChanceDrops(const List<std::string>& names, Vector2 point,
                                                const MergeChain& chain) {
    Ref<DrawnObject> first, orb;
    for (const std::string& name : names.Items()) {
        Ref<DrawnObject> object =
            CreateAtPointAndSwoopToFreeCell(name, point, CreateReason::MergeChance, orb);
        if (!object) continue;
        object->ChainReactionDepth = chain.depth + 1;
        object->MatchChainOriginatorGuid = chain.guid;
        object->CreatedByMatch = true;
        ChainMatchInfo::MatchOutputCreated(object);
        m_dragonPowerCreatedInMatch += object->Definition->DragonPower;
        if (!orb && object->HasCategory(CategoryID::LootOrbs)) orb = object;
        if (!first) first = object;
    }
    return first;
}

void DrawnObject::HandleExcessInputs(Vector2 point, const MergeChain& chain) {
    for (int i = 0; i < m_extraMatchTriples; ++i)
        HandleChanceDrops(Definition->GetMatchOutputList(), point, chain);
    for (int i = 0; i < m_bonusMatchOutputsFrom5Matches; ++i)
        if (Ref<DrawnObject> bonus = HandleChanceDrops(Definition->GetMatchOutputList(), point, chain)) {
            FloatingText::CreateInfoText(Localization::Get("Script/Bonus"), InfoTextColorID::Green, bonus);
            PlayForLevel("SFX_Bundle_SpecialMatchMade", *bonus);
            BringIntoView(*this, bonus);
            if (Game::InAHomeArea() || Game::InAnEventArea()) ZoProgressionDupeController::CreateCase(bonus);
        }
    for (int i = 0; i < m_matchObjectRemainders; ++i) {
        Ref<DrawnObject> leftover =
            CreateAtPointAndSwoopToFreeCell(Definition->PrefabName, point, CreateReason::MergeOverflow);
        if (!leftover) continue;
        leftover->IsLeftoverFromMatch = true;
        leftover->MatchChainOriginatorGuid = chain.guid;
        ChainMatchInfo::MatchOutputCreated(leftover);
    }
}

/// The recipe gives nothing, so the player gets the inputs back.
void DrawnObject::GiveInputsBack() {
    ReportFault("The recipe of " + Definition->PrefabName + " gives nothing that exists.");
    Vector2 place = Position2D();
    int inputs = m_matchInputOverflowPast3 + 3;
    DestroyDrawnObject(DeathReasonID::Error);
    for (int i = 0; i < inputs; ++i)
        CreateAtPointAndSwoopToFreeCell(Definition->PrefabName, place, CreateReason::MergeOverflow);
}

// ---- How it looks and sounds ----

void DrawnObject::CreateMatchParticles() const {
    if (AsMonster() && Game::InAHomeArea())
        if (Ref<Node> burst = Globals::CreateFromPrefabAt("ParticleRoot_ShopBuyImpact",
                                                          {Position2D(), GetProperZDepth() - 0.5f}))
            burst->SetParent(m_localPositionAnimTarget);
    Ref<Node> node = Globals::CreateFromPrefabAt("ParticleRoot_MatchLow", {Position2D(), Z() - 0.5f});
    auto particles = node ? node->GetComponentInChildren<ParticleSystem>() : nullptr;
    if (!particles) return;
    int level = Definition->ItemLevel;
    float growth = 1 + 0.2f * float(level - 1);
    particles->size = {particles->size.min * growth, particles->size.max * growth};
    if (level > 1) particles->Emit(level * level - 1);
}

void DrawnObject::PlayMatchCreatedSound() const {
    if (!Definition->UniqueAppearSound.empty())
        AudioManager::PlayAt(Definition->UniqueAppearSound, GetNode());
    else
        PlayForLevel("SFX_Bundle_Match3_Object", *this);
}
