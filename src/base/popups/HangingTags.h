#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/motion/TweenComponent.h"

class UiLabel;

/// A tag on the thread along the upper edge of the screen: what the player has, and the like. It may grow
/// with its number.
class HangingTag : public Component {
public:
    /// Its number grows: it swings, once for a long count.
    void NumberGrows();
    /// While any page covers it, it is out of sight.
    void SetCovered(const Ref<Component>& page, bool isCovered);

    void LateUpdate() override;
    static void Describe(Fields<HangingTag>& fields);

private:
    double m_grewAt = -1;   // on the frame's clock
    Ref<UiLabel> m_number;  // none for one that stays as it is
    float m_beside = 0;     // what icon and stub take
    float m_narrowest = 0, m_widest = 0;
    std::string m_shown;
    List<Ref<Component>> m_coveredBy;
};

/// Comes down on its strings when it appears. It needs an anchor.
class DropsIn : public TweenComponent {
public:
    static void Describe(Fields<DropsIn>& fields);

protected:
    void Apply(float share) override;

private:
    float m_height = 0;
};

/// On a page: the tags that it covers in part are out of sight while it is open, with their whole row.
class CoversTags : public Component {
public:
    void OnEnable() override { m_place = {}; }
    void OnDisable() override;
    void LateUpdate() override;

private:
    Rect m_place;          // where it was in the last frame
    double m_restsAt = 0;  // on the frame's clock
};

/// Hangs lower while there are tags in the row where it has its place. It needs an anchor.
class KeepsBelowTags : public Component {
public:
    void Start() override;
    void LateUpdate() override;
    static void Describe(Fields<KeepsBelowTags>& fields);

private:
    Ref<Node> m_row;
    int m_lower = 0;
    int m_home = 0;
};
