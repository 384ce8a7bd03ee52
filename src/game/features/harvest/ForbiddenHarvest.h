#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

class ModalDialogDefinition;

class UiLabel;

/// Dragons of the camp that leave the harvest alone, for as long as the server grants. What remains of such a
/// pause is known again after a restart.
class ForbiddenHarvestMgr : public Object {
public:
    static ForbiddenHarvestMgr& Instance() { return Static<ForbiddenHarvestMgr>(); }
    static void Register();

    bool IsCountDown() const { return _isForbidden; }
    double GetCountDown() const;  // seconds; negative once it is over
    void StartCountDown(double seconds);
    /// Asks what is left of it.
    Task<> GetCountDownFromServer();
    /// After a watched film.
    Task<> AddCountDownToServer();

    /// It ended, and the player wasn't told yet.
    bool NeedNotification() const { return _needNotification; }
    void NotificationComplete();

    /// The player wants one: he is told what he lacks, or asked for a film.
    static Task<> Offer();

private:
    void TakeServerData();

    bool _isForbidden = false, _needNotification = false, m_isAsking = false;
    int64_t m_endStamp = 0;
};

/// Shows on the HUD how long the pause lasts.
class ForbiddenHarvest_Component : public Component {
public:
    void Start() override;
    void Update() override;
    /// Of its end, with the question whether to have another one; none when the player knows.
    static Shared<ModalDialogDefinition> TellEnd();
    static void Describe(Fields<ForbiddenHarvest_Component>& fields);

private:
    void ShowStatus();

    Ref<Node> Main;
    Ref<Node> StatusGO;  // shown while there is no pause
    Ref<UiLabel> CoolDownTxt;
    double m_nextQuestion = 0;
};
