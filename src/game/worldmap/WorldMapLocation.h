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

/// The marker of a place on the world map: its icon, its name, whether a visit was interrupted, and the
/// trophy of its challenge. The camp's marker is in the scene, all others are in the views of visible places.
class WorldMapLocation : public Component, public LocationLevels, public IGameObjectInputListener {
public:
    /// For a marker in the scene. One with an invalid level is reported and removed.
    void Init();
    /// For the marker in a view that is reused for another place. Returns whether it has a trophy.
    bool InitDynamic();
    void SetChallengeDisplay(const MapLocationChallengeDisplayDefinitions& definitions);
    void HideInProgressText();
    /// The name on the map, but without its number.
    std::string GetLevelName() const;
    /// Makes it look as dead as its level; 0 is alive.
    void SetDeadLevel(int level);
    Ref<Node> AddNewlyCompletedParticles(Ref<Node> parent) const;

    void OnClick();
    void On_GameObject_Tapped() override;
    void On_GameObject_DoubleTapped() override { On_GameObject_Tapped(); }
    void On_GameObject_Held() override;
    void On_GameObject_Hovered() override;

    Ref<Node> MainIcon;
    // The icon or trophy, which reacts to presses.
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
    Ref<Node> Sprite_NotComplete, Sprite_Complete;  // for locked and open places
    Ref<Node> Sprite_NodeDecor, Locator_InProgressText;
    Ref<GameObjectTouchScale> m_touchScaler;
    Ref<Component_FilledWithDeath> m_death;
    Ref<Node> m_deathParticles;
    Ref<Node> challengeIcon;
    Ref<SpriteRenderer> challengeIconSpriteRenderer;
    int ChallengeSpriteIndex = 0;
};
