#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "text/IFollowsLanguage.h"

/// A star below a place of the map, won or not.
class Component_MapStarPair : public Component {
public:
    void SetStarFill(bool filled);
    float Width() const;  // for who places it
    static void Describe(Fields<Component_MapStarPair>& fields);

private:
    Ref<Node> Star_Unfilled, Star_Filled;
};

/// The stars below a place, of three at most.
class Component_MapStarSet : public Component {
public:
    static constexpr int k_most = 3;

    void Start() override;
    /// For the view of a place that changes.
    void SetLocation(int displayStars, int maxStars, bool isSecret);
    bool decideByMe = true;  // else they are as far apart as a star is wide
    static void Describe(Fields<Component_MapStarSet>& fields);

private:
    void Fill(int stars);
    void MakePairs();

    List<Ref<Component_MapStarPair>> m_starPairs;
    float WayToNext() const;

    float startSpace = 0.15f;  // half the way from one star to the next
    bool dynamicMode = false;  // it belongs to a view, which sets it
};

/// On the camp's marker: how many stars the camp has earned.
class CampMapStarTally : public Component {
public:
    void Start() override;
};

/// How many levels are still to be won before the camp opens.
class Component_NGUI_ToUnlockCamp : public Component, public IFollowsLanguage {
public:
    void Start() override;
    void ShowLanguage() override { Start(); }
    static void Describe(Fields<Component_NGUI_ToUnlockCamp>& fields);

private:
    Ref<Node> m_container;
    Ref<class UiLabel> m_label;
};
