#pragma once
#include "events/live/ZoLiveEventResponse.h"
#include "foundation/Singleton.h"

class Level;
class LevelData;
class UiGrid;

/// A mechanic that an event can switch on in its level. Its widget is on the strip of the level's screen, off
/// by default, and named after the feature.
class ILevelFeature : public Component {
public:
    /// Event records configure features in a fixed format, registered as settings under this prefix.
    static constexpr const char* k_settings = "LevelFeature/";

    /// Called once, before the level's board exists.
    virtual void Init(const ZoEventCustomData& event, const LevelData& level) = 0;
    /// Called every frame, in seconds that also pass while the game is paused.
    virtual void UpdateWithoutScale(float /*seconds*/) {}
    /// Called every frame, after all other updates.
    virtual void EndFrame() {}
    std::string GetName() const { return GetNode()->Name(); }

    void OnEnable() override;
};

/// The strip with the features of the current event's level.
class UI_FeatureController : public Singleton<UI_FeatureController> {
public:
    /// Before the level's board is created: switches on what its event asks for.
    static void PrepareFor(const Level& level);

    void LoadLevelComplete(ZoEventCustomData event);
    /// Does nothing for unknown features.
    void StartFeature(const std::string& name);
    void AddFeature(Ref<ILevelFeature> feature);
    /// None unless it was started.
    Ref<ILevelFeature> GetLevelFeature(std::string_view name) const;
    /// The same for the current level, which may have no strip.
    template <class T>
    static Ref<T> Find(std::string_view name) {
        auto feature = Exists() ? Instance()->GetLevelFeature(name) : nullptr;
        return feature ? feature->template GetComponent<T>() : nullptr;
    }
    void ResetSize();

    void Update() override;
    void LateUpdate() override;
    static void Describe(Fields<UI_FeatureController>& fields);

private:
    ZoEventCustomData eventCustomData;
    List<Ref<ILevelFeature>> featuresList;
    Ref<UiGrid> grid;
};
