#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "engine/motion/Tweens.h"
#include "foundation/Singleton.h"

class CameraManager;
class Camera;
struct CinematicsData;

/// Takes over the screen for a while: bars slide in, the interface disappears, the camera moves to something
/// worth seeing, and everything comes back.
class ZoCinematicController : public Singleton<ZoCinematicController> {
public:
    /// Returns whether it starts. Only one plays at a time. The callback is called when the film ends. After
    /// a picture that covers the screen, it is only called when the next film ends, if at all.
    bool TryStartCinematic(const CinematicsData& cinematic, Callback<void()> onComplete);
    struct Shot {
        std::optional<Vector2> place;  // if unset, the camera stays
        float transitionTime = 1;      // seconds
        float zoom = 0;                // half the height of the view; 0: unchanged, below 1: held as it is
        Callback<void()> onArrival = {};
    };
    bool TryStartCinematic(const Shot& shot);
    void ShowFirstDragon(Vector2 place);
    void EndCinematic(float delay);
    bool IsInCinematic() const { return _isInCinematicMode; }
    /// Also true for pictures that cover the screen without being a film.
    bool HasScreen() const { return _isInCinematicMode || _screenTakeoverAnimation; }

    /// The player has looked at the picture on the screen.
    void OnOKClicked();

    void OnDestroy() override;
    static void Describe(Fields<ZoCinematicController>& fields);

private:
    void SlideBars(float share);
    void Zoom(float zoom, float time, Callback<void()> onComplete = {});
    void ZoomToSize(float zoom, float time);
    void ReturnToInitialZoom();
    void Finish();
    void StartCustomAnimation(const std::string& id);
    Ref<Node> Target(const std::string& name) const;
    Task<> FirstDragon();

    bool _isInCinematicMode = false;
    Callback<void()> _onCinematicComplete;
    Ref<Node> _screenTakeoverAnimation;
    std::optional<Vector2> _placeBefore;  // the camera's, if it has moved
    TweenHandle m_zooming;

    Ref<Node> TopBlackBar, BottomBlackBar, HUD, ScreenTakeoverUI;
    List<Ref<Node>> CinematicTargets;
    float m_barOn = -90, m_barOff = 90;  // beyond the edges of the screen
};
