#pragma once
#include <string>
#include <vector>

#include "engine/core/Cancel.h"
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

class DrawnObject;
class Level;
class MatchObjectDefinition;
class Monster;
enum class EnumLevelEvent : int;

/// Ends something by hand, or together with the level.
class SuperAction_Cancellation {
public:
    SuperAction_Cancellation() = default;
    explicit SuperAction_Cancellation(const Ref<Level>& level);
    void Stop() { m_source.Cancel(); }
    CancelToken GetToken() const { return m_source.GetToken(); }
    static CancelToken GetCancellationToken(const Ref<Level>& level) {
        return SuperAction_Cancellation(level).GetToken();
    }

private:
    CancelSource m_source;
};

/// A harvest with the pool's magic: up to five dragons harvest an object at once, and faster, then others of
/// its kind, or in a batch everything there is. It belongs to a level, pauses while the player is elsewhere,
/// and ends with the magic.
class SuperAction_Component : public Object {
public:
    static constexpr int k_dragons = 5;

    static void StartSuperAction(const Ref<DrawnObject>& object, bool batch);
    static void StopAction();
    /// The dragons finish what they are doing.
    static void TimeOut();
    static bool IsHarvesting() { return bool(Current()); }
    /// None without an action.
    static Ptr<MatchObjectDefinition> Definition() {
        return IsHarvesting() ? Current()->_definition : nullptr;
    }
    static bool CurrentIsBatch() { return IsHarvesting() && Current()->isBatch; }
    static void Register();

    SuperAction_Component(const std::string& level, bool batch) : currentLevel(level), isBatch(batch) {}

private:
    static void AddTools();
    static Shared<SuperAction_Component>& Current();
    Task<> Work(CancelToken token);
    Task<bool> SendDragonsTo(uint64_t target, CancelToken token);
    bool IsPossible() const;
    uint64_t NextTarget(size_t& index);
    Ref<DrawnObject> FindAnother() const;
    void Take(const Ref<DrawnObject>& object);
    void Begin();
    void Rest();
    void LeaveThings();
    void OnLevelEvent(const Level& level, EnumLevelEvent event);
    void OnDragonLeft(const Ref<Monster>& dragon);

    std::string currentLevel;
    bool isBatch;
    Ptr<MatchObjectDefinition> _definition;
    std::vector<uint64_t> _drawnGuidList;  // in the order in which they were taken on
    std::vector<Ref<Monster>> _monsters;
    SuperAction_Cancellation m_work;
};
