#pragma once
#include "data/FogGroupID.h"
#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "foundation/Timer.h"
#include "foundation/UberDictionary.h"
#include "level/Goal.h"
#include "text/IFollowsLanguage.h"

class Board;
class Component_ProgressMeter;
class DrawnObject;
class IdleAnimTween;
class TextMesh;

/// All the fog of one group. It belongs to the marker that hangs over it, which says what lifts the fog and
/// takes the taps. Once it is opened it clears cloud by cloud, and what was under it comes to the board.
class Component_FogArea : public Component, public IFollowsLanguage {
public:
    static constexpr float k_fogVerticalNudge = 0.4f;  // for the marker
    static constexpr float k_fogHealDelay = 0.2f;      // seconds between two clouds

    /// Without a goal, a key or work opens it.
    void Init(Ref<Board> board, FogGroupID group, Shared<Goal> goal);
    void Add(Ref<DrawnObject> cloud) { Fog.Add(cloud); }
    /// Puts the marker over the cloud nearest to the middle.
    void LockInFinalPosition();
    void FindNeighborFogAreas();

    // ---- The marker ----
    /// Hides the marker while the area isn't next to any clear land.
    void SetVisibilityBasedOnNeighbors();
    /// Players can hide all markers.
    void SetFogVisible(bool isVisible);
    void UpdateCountText();
    void ShowLanguage() override;
    void GoalComplete();
    void Tapped();

    // ---- Its end ----
    void Unfog();
    /// Clears it all at once if nothing more is asked for.
    void TryUnfog();
    bool IsClearing() const { return m_inCompletionPhase; }
    /// Shows clouds that were hidden.
    void Appear();

    const Shared<Goal>& FogGoal() const { return m_fogGoal; }
    /// Its number among the lands for sale, from 1; 0 for none.
    int PremiumID() const;

    List<Ref<DrawnObject>> Fog;  // the clouds that are left

    void Start() override;
    void Update() override;
    void OnDestroy() override;
    static void Describe(Fields<Component_FogArea>& fields);

private:
    Task<> ShowTip();
    bool IsSignLookedAt() const;
    bool HasPrice() const;
    bool IsNextToLand() const;
    void Show(bool isShown);
    void HideIfPlayerWants();
    void KillProgressMeter();
    void UpdateIconAndTextColor();
    void UnfogATile();
    void UnfogATile_ClearAt(Ref<DrawnObject> cloud, int x, int y, bool withSound);
    Ref<DrawnObject> TakeFogAt(int x, int y);
    void DestroyFogArea();

    // Parts of the marker, shown while the goal is open and once it is met.
    Ref<Node> InfoIcon, ExclamationIcon;
    Ref<TextMesh> TextObjectToggler, TapToUnlockToggler;
    Ref<IdleAnimTween> TweenPulser;

    Ref<Board> m_board;
    Ref<DrawnObject> m_drawnObject;
    Ref<Component_ProgressMeter> m_progressMeter;
    Shared<Goal> m_fogGoal;
    FogGroupID m_fogGroup = FogGroupID::NONE;
    bool m_inCompletionPhase = false;
    Timer m_healDelayTimer{k_fogHealDelay};
    UberDictionary<FogGroupID, Ref<Component_FogArea>> m_fogAreaNeighbors{"fogAreaNeighbors",
                                                                          "Component_FogArea"};
};
