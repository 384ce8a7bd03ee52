#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"
#include "foundation/UberDictionary.h"

class DrawnObject;

/// A chain of merges that trigger each other, from the player's own until no result can merge again.
class ChainMatchInfo {
public:
    struct Statics {
        /// By the guid of the object that led the first merge.
        UberDictionary<uint64_t, ChainMatchInfo> ChainMatchInfos{"ChainMatchInfos", "ChainMatchInfo.cs"};
        Map<uint64_t, bool> hasWonderDictionary;  // whether the merge being finished made a wonder
    };
    static Statics& S() { return SceneStatic<Statics>(); }

    // Called while a merge creates its outputs.
    static void MasterCreatedAMatch(Ref<DrawnObject> leader);
    static void InitWonder(uint64_t chain);
    static void MatchOutputCreated(Ref<DrawnObject> output);
    static bool HasWonderObject(uint64_t chain) { return S().hasWonderDictionary.Get(chain); }
    static void MatchLeaderRetired(Ref<DrawnObject> leader);
    // Called when an output can't merge any further.
    static void ObjectFailedToChain(Ref<DrawnObject> object);
    static void PingFromNonMatchableMatchOutput(Ref<DrawnObject> object);
    static void PingFromDyingMatchSlaveInput(Ref<DrawnObject> object);

    uint64_t MatchOriginatorGUID = 0;
    std::string OriginatorPrefabName;  // given; nothing in the game reads it
    Vector3 MostRecentMatchLeaderPosition;
    int ChainCount = 0;  // merges
    List<Ref<DrawnObject>> m_activePotentialMatchers;

private:
    static ChainMatchInfo* Find(Ref<DrawnObject> object);
    static void CheckForChainEnd(uint64_t chain);
    void ChainEndCelebration() const;
};
