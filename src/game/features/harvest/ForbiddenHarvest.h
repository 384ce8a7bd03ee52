#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

class ModalDialogDefinition;

class UiLabel;

/// A harvest pause for the camp's dragons, for as long as the server grants. Its remaining
/// time survives a restart.
class ForbiddenHarvestMgr : public Object {
public:
    static ForbiddenHarvestMgr& Instance() { return Static<ForbiddenHarvestMgr>(); }
    static void Register();

    bool IsCountDown() const { return _isForbidden; }
    double GetCountDown() const;  // seconds; negative once it is over
    void StartCountDown(double seconds);
    /// Asks the server how much time is left.
    Task<> GetCountDownFromServer();
    /// For a film that was watched.
    Task<> AddCountDownToServer();

    /// Whether it has ended without the player being told.
    bool NeedNotification() const { return _needNotification; }
    void NotificationComplete();

    /// When the player wants a pause: says what is missing, or offers a film.
    static Task<> Offer();

private:
    void TakeServerData();

    bool _isForbidden = false, _needNotification = false, m_isAsking = false;
    int64_t m_endStamp = 0;
};

/// Shows on the HUD how much longer the pause lasts.
class ForbiddenHarvest_Component : public Component {
public:
    void Start() override;
    void Update() override;
    /// Announces its end, and offers another one; none if the player already knows.
    static Shared<ModalDialogDefinition> TellEnd();
    static void Describe(Fields<ForbiddenHarvest_Component>& fields);

private:
    void ShowStatus();

    Ref<Node> Main;
    Ref<Node> StatusGO;  // shown while there is no pause
    Ref<UiLabel> CoolDownTxt;
    double m_nextQuestion = 0;
};
