#pragma once
#include <string>
#include <vector>

#include "data/CurrencyID.h"
#include "engine/core/Callback.h"
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Static.h"
#include "foundation/Timer.h"

class DrawnObject;
class UiWidget;

/// Plain text, or the key of a term.
ENUM(TextTypeID, Text, LocKey)
ENUM(InfoTextColorID, Blue, Green, Red)
ENUM(TextAppearLocationID, OverlapObject, Left, Right, Above, Below)

/// A short text over the board: it grows, rises, perhaps flies somewhere, and shrinks away.
class FloatingText : public Component {
public:
    /// How it moves. Sideways movement and tilt are random within these limits.
    struct Motion {
        float rise = 0, drift = 0, rotation = 0, size = 1;
    };
    /// Its bottom edge starts at the position. None (reported) if the template shows no text.
    static Ref<FloatingText> Create(const std::string& text, TextTypeID type, std::string_view prefabName,
                                    Vector3 position, const Motion& motion);
    static Ref<FloatingText> CreateOverheadSpeech(const std::string& text, Vector3 position,
                                                  Ref<Node> speaker,
                                                  std::string_view prefabName = "FloatingTextPro_Speech");
    static void CreateChainText(const std::string& locKey, int chainCount, Vector3 position);
    static void CreateCelebrationText(Vector3 position);
    static void CreateDragonPowerUp(Ref<DrawnObject> owner);
    static void CreateDragonPowerUp(Ref<DrawnObject> owner, int amount);
    static void CreateDragonPowerUpAtLocation(Vector3 position, int amount);
    static Ref<FloatingText> CreateEventCurrencyAtLocation(Vector3 position, int amount, Ref<Node> bar);
    static void CreateCurrencyFloatingText(const std::string& text, CurrencyID currency, Vector3 position,
                                           int itemLevelForScale);
    static void CreateBonusPointsText(const std::string& text, int points, Vector3 position);
    static void CreateObjectMatchedPointsText(int points, Ref<DrawnObject> object);
    /// Hides the points of merges for that long, because something more important is shown.
    static void MuteFor(int seconds);
    static void CreateDeathHealedPointsText(int points, Vector3 position);

    struct InfoMotion {
        bool parentToObject = false, moveX = false, moveY = false, rotate = false;
    };
    static Ref<FloatingText> CreateInfoText(const std::string& text, InfoTextColorID color,
                                            Ref<DrawnObject> object,
                                            TextAppearLocationID place = TextAppearLocationID::Above) {
        return CreateInfoText(text, color, object, place, InfoMotion());
    }
    static Ref<FloatingText> CreateInfoText(const std::string& text, InfoTextColorID color,
                                            Ref<DrawnObject> object, TextAppearLocationID place,
                                            InfoMotion motion);

    // ---- Optional additions ----
    Ref<FloatingText> FlyToPosition(Vector2 target, float seconds);
    Ref<FloatingText> OverUI(Ref<UiWidget> widget);
    Ref<FloatingText> AddCompleteCallback(Callback<void()> callback);
    Ref<FloatingText> Reparent(Ref<Node> parent);

    void Update() override;

private:
    static constexpr float k_secondsToLive = 2, k_fadeOverSeconds = 0.15f;
    static constexpr float k_pointsScale = 0.85f;
    // The amounts at which a text is largest, and how much larger it is then.
    static constexpr int k_maxPointsPossible = 525000, k_maxDragonPower = 4200;
    static constexpr float k_maxScaleIncreasePointsText = 2, k_maxScaleIncreaseDragonPower = 3;

    struct Statics {
        int64_t _muteUntil = 0;  // until then, points from merges aren't shown, in Unix seconds
        struct {
            Ref<FloatingText> text;
            Vector2 place;
            int points = 0, frame = -1;
        } LastMatched;
        struct Said {
            Ref<FloatingText> text;
            Rect place;     // including its path
            double begins;  // by the frame's clock
        };
        std::vector<Said> m_said;
    };
    static Statics& S() { return Static<Statics>(); }

    static float SizeOfPoints(int points);
    /// Things that must not be covered, with a margin.
    static std::vector<Rect> TakenPlaces();
    /// The node is at the intended place.
    static Ref<FloatingText> Begin(Ref<Node> node, const Motion& motion);
    void Rise();
    /// Moves it above other texts that can be read there. Returns how long it waits for them.
    float FindRoom();
    void End();

    Ref<Node> Top() const { return m_overUI ? m_overUI : GetNode(); }

    Ref<Node> m_overUI;  // parent while it is shown over the interface, whose units are smaller
    Motion m_motion;
    Rect m_box;  // relative to its place, at scale 1
    int m_madeInFrame = -1;
    bool m_isRising = false;
    Timer m_lifetime{k_secondsToLive};
    bool m_startedToMoveToPosition = false, m_startedScaleOut = false;
    std::optional<Vector2> _targetPosition;
    float _additionalTravelTime = 0;
    Callback<void()> _callback;
};
