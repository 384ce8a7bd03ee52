#pragma once
#include "board/input/IGameObjectInputListener.h"
#include "engine/core/Component.h"
#include "worldmap/LocationLevels.h"

class Component_FilledWithDeath;
class GameObjectTouchScale;
class Localization_TextObjectToggler;
class SpriteRenderer;
class UiPressScale;
struct MapLocationChallengeDisplayDefinitions;

/// The marker of a place on the world map: its icon, its name, whether a visit was broken off, and the trophy
/// of its challenge. The camp's stands in the scene, all others in the views of places that are in sight.
class WorldMapLocation : public Component, public LocationLevels, public IGameObjectInputListener {
public:
    /// For a marker of the scene. One with a wrong level is reported and goes.
    void Init();
    /// For the marker of a view that got a new place. Answers whether a trophy stands there.
    bool InitDynamic();
    void SetChallengeDisplay(const MapLocationChallengeDisplayDefinitions& definitions);
    void HideInProgressText();
    /// As on the map, but without its number.
    std::string GetLevelName() const;
    /// Looks as dead as its level is: 0 for one that lives.
    void SetDeadLevel(int level);
    Ref<Node> AddNewlyCompletedParticles(Ref<Node> parent) const;

    void OnClick();
    void On_GameObject_Tapped() override;
    void On_GameObject_DoubleTapped() override { On_GameObject_Tapped(); }
    void On_GameObject_Held() override;
    void On_GameObject_Hovered() override;

    Ref<Node> MainIcon;
    // What gives way under the finger: the icon or the trophy.
    Ref<UiPressScale> m_MainButtonScale, m_challengeButtonScale;

    static void Describe(Fields<WorldMapLocation>& fields);

private:
    bool HasSoundLevels();
    void ShowDeathParticles();
    void ToggleLockedState(bool isLocked);
    void ShowInProgress();
    void ShowName();
    bool SetupChallengeLevel();
    bool CanReactToFinger() const;

    Ref<Node> m_challengeIconLocator;
    Ref<Localization_TextObjectToggler> TextToggler_LevelName, TextToggler_InProgressIndicator;
    Ref<Node> Sprite_NotComplete, Sprite_Complete;  // the locked and the open look
    Ref<Node> Sprite_NodeDecor, Locator_InProgressText;
    Ref<GameObjectTouchScale> m_touchScaler;
    Ref<Component_FilledWithDeath> m_death;
    Ref<Node> m_deathParticles;
    Ref<Node> challengeIcon;
    Ref<SpriteRenderer> challengeIconSpriteRenderer;
    int ChallengeSpriteIndex = 0;
};
