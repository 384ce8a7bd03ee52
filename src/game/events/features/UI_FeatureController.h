#pragma once
#include "events/live/ZoLiveEventResponse.h"
#include "foundation/Singleton.h"

class Level;
class LevelData;
class UiGrid;

/// A mechanic that an event can switch on in its level. Its widget lies on the strip of the level's screen,
/// off until then, and has the feature's name.
class ILevelFeature : public Component {
public:
    /// What an event's record says to a feature has a form, too: registered as the settings of this name.
    static constexpr const char* k_settings = "LevelFeature/";

    /// Once, before the level's board is there.
    virtual void Init(const ZoEventCustomData& event, const LevelData& level) = 0;
    /// Each frame, in seconds that run on while the game is paused.
    virtual void UpdateWithoutScale(float /*seconds*/) {}
    /// Each frame, once all else was updated.
    virtual void EndFrame() {}
    std::string GetName() const { return GetNode()->Name(); }

    void OnEnable() override;
};

/// The strip with the features of the present event's level.
class UI_FeatureController : public Singleton<UI_FeatureController> {
public:
    /// The level's board is about to come: switches on what its event asks for.
    static void PrepareFor(const Level& level);

    void LoadLevelComplete(ZoEventCustomData event);
    /// Nothing happens for one that this build doesn't know.
    void StartFeature(const std::string& name);
    void AddFeature(Ref<ILevelFeature> feature);
    /// None unless it was started.
    Ref<ILevelFeature> GetLevelFeature(std::string_view name) const;
    /// The same in the present level, which may have no strip.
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
