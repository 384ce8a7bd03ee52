#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "text/IFollowsLanguage.h"

/// A star below a place on the map, won or not.
class Component_MapStarPair : public Component {
public:
    void SetStarFill(bool filled);
    float Width() const;  // for spacing the stars
    static void Describe(Fields<Component_MapStarPair>& fields);

private:
    Ref<Node> Star_Unfilled, Star_Filled;
};

/// The stars below a place, at most three.
class Component_MapStarSet : public Component {
public:
    static constexpr int k_most = 3;

    void Start() override;
    /// For views that are reused for other places.
    void SetLocation(int displayStars, int maxStars, bool isSecret);
    bool decideByMe = true;  // otherwise the stars touch each other
    static void Describe(Fields<Component_MapStarSet>& fields);

private:
    void Fill(int stars);
    void MakePairs();

    List<Ref<Component_MapStarPair>> m_starPairs;
    float WayToNext() const;

    float startSpace = 0.15f;  // half the distance between two stars
    bool dynamicMode = false;  // it belongs to a reused view, which sets it
};

/// On the camp's marker: the number of stars earned in the camp.
class CampMapStarTally : public Component {
public:
    void Start() override;
};

/// The number of levels to win before the camp opens.
class Component_NGUI_ToUnlockCamp : public Component, public IFollowsLanguage {
public:
    void Start() override;
    void ShowLanguage() override { Start(); }
    static void Describe(Fields<Component_NGUI_ToUnlockCamp>& fields);

private:
    Ref<Node> m_container;
    Ref<class UiLabel> m_label;
};
