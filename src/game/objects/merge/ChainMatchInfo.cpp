#include "objects/merge/ChainMatchInfo.h"

#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "devtools/DebugPrint.h"
#include "fx/FloatingText.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
bool IsValid(uint64_t chain) {
    if (chain == DrawnObject::k_NO_GUID)
        ReportFault("Got an object in ChainMatchInfo that has an invalid match originator guid.");
    return chain != DrawnObject::k_NO_GUID;
}
}  // namespace

ChainMatchInfo* ChainMatchInfo::Find(Ref<DrawnObject> object) {
    return S().ChainMatchInfos.TryGetValue(object->MatchChainOriginatorGuid);
}

void ChainMatchInfo::MasterCreatedAMatch(Ref<DrawnObject> leader) {
    uint64_t chain = leader->MatchChainOriginatorGuid ? leader->MatchChainOriginatorGuid : leader->Guid();
    if (!S().ChainMatchInfos.ContainsKey(chain)) {
        ChainMatchInfo begun;
        begun.MatchOriginatorGUID = chain;
        begun.OriginatorPrefabName = leader->Definition->PrefabName;
        S().ChainMatchInfos.Add(chain, begun);
    }
    ChainMatchInfo* info = S().ChainMatchInfos.TryGetValue(chain);
    info->MostRecentMatchLeaderPosition = {leader->Position2D(), leader->Z()};
    ++info->ChainCount;
}

void ChainMatchInfo::InitWonder(uint64_t chain) {
    S().hasWonderDictionary.GetOrAdd(chain);
}

void ChainMatchInfo::MatchOutputCreated(Ref<DrawnObject> output) {
    uint64_t chain = output->MatchChainOriginatorGuid;
    if (output->HasCategory(CategoryID::Wonders)) S().hasWonderDictionary.Set(chain, true);
    if (!output->Definition->Matchable() || !IsValid(chain)) return;
    ChainMatchInfo* info = Find(output);
    if (!info) return;
    if (info->m_activePotentialMatchers.Contains(output))
        return ReportFault(
            "In ChainMatchInfo::MatchOutputCreated(), trying to add the same drawnObjectOutput a 2nd time to "
            "the chainInfo.m_activePotentialMatchers list!");
    info->m_activePotentialMatchers.Add(output);
}

void ChainMatchInfo::MatchLeaderRetired(Ref<DrawnObject> leader) {
    // The first leader has no chain yet; the chain is named after it.
    S().hasWonderDictionary.Remove(leader->MatchChainOriginatorGuid ? leader->MatchChainOriginatorGuid
                                                                    : leader->Guid());
    if (leader->MatchChainOriginatorGuid == DrawnObject::k_NO_GUID) return;
    ChainMatchInfo* info = Find(leader);
    if (!info)
        ReportFault(
            "In ChainMatchInfo::MatchLeaderRetired(), the match leader to retire doesn't have an originator "
            "guid that that's in the match info list.");
    else if (!info->m_activePotentialMatchers.Remove(leader))
        ReportFault(
            "In ChainMatchInfo::MatchLeaderRetired(), trying to retire a match leader that isn't even in the "
            "ChainInfo object.");
}

void ChainMatchInfo::ObjectFailedToChain(Ref<DrawnObject> object) {
    uint64_t chain = object->MatchChainOriginatorGuid;
    if (!IsValid(chain)) return;
    ChainMatchInfo* info = Find(object);
    if (!info)
        return ReportFault(
            "In ChainMatchInfo::ObjectFailedToChain(), the drawnObject doesn't have an originator guid that "
            "that's in the match info list.");
    if (!info->m_activePotentialMatchers.Remove(object))
        return ReportFault(
            "In ChainMatchInfo::ObjectFailedToChain(), trying to remove a drawnObject that isn't even in the "
            "ChainInfo object.");
    object->MatchChainOriginatorGuid = DrawnObject::k_NO_GUID;
    CheckForChainEnd(chain);
}

void ChainMatchInfo::PingFromNonMatchableMatchOutput(Ref<DrawnObject> object) {
    CheckForChainEnd(object->MatchChainOriginatorGuid);
}

void ChainMatchInfo::PingFromDyingMatchSlaveInput(Ref<DrawnObject> object) {
    if (ChainMatchInfo* info = Find(object)) {
        info->m_activePotentialMatchers.Remove(object);
        CheckForChainEnd(info->MatchOriginatorGUID);
    }
}

void ChainMatchInfo::CheckForChainEnd(uint64_t chain) {
    ChainMatchInfo* info = S().ChainMatchInfos.TryGetValue(chain);
    if (!info || !info->m_activePotentialMatchers.IsEmpty()) return;
    DebugPrint(&DEBUG::PrintMatchChains, "A chain of {0} merges, begun by {1}", info->ChainCount, chain);
    info->ChainEndCelebration();
    S().ChainMatchInfos.Remove(chain);
    if (!DEBUG::S().CheckErrors_ThisIsASlowOperation) return;
    for (const auto& other : S().ChainMatchInfos)
        for (const Ref<DrawnObject>& partner : other.value.m_activePotentialMatchers)
            LogInfo(Format("Chain {0} still waits for {1}", other.key, partner ? partner->ToString() : "-"));
}

void ChainMatchInfo::ChainEndCelebration() const {
    if (ChainCount < 2) return;
    std::string term =
        "Misc/Combo_" + std::to_string(std::min(ChainCount, 8)) + char('A' + Globals::RandomInt(0, 2));
    Vector2 place = MostRecentMatchLeaderPosition;
    FloatingText::CreateChainText(term, ChainCount, {place, -2});
}
