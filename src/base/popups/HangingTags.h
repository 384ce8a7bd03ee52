#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/motion/TweenComponent.h"

class UiLabel;

/// A tag on the thread along the upper edge of the screen, for example for a currency. It
/// may grow with its number.
class HangingTag : public Component {
public:
    /// Its number is growing: makes it swing, only once during a long count.
    void NumberGrows();
    /// It is hidden while any page covers it.
    void SetCovered(const Ref<Component>& page, bool isCovered);

    void LateUpdate() override;
    static void Describe(Fields<HangingTag>& fields);

private:
    double m_grewAt = -1;   // by the frame's clock
    Ref<UiLabel> m_number;  // none for a tag that doesn't grow
    float m_beside = 0;     // the width of icon and stub
    float m_narrowest = 0, m_widest = 0;
    std::string m_shown;
    List<Ref<Component>> m_coveredBy;
};

/// Descends on its strings when it appears. Needs an anchor.
class DropsIn : public TweenComponent {
public:
    static void Describe(Fields<DropsIn>& fields);

protected:
    void Apply(float share) override;

private:
    float m_height = 0;
};

/// On a page: hides tags that it partly covers while it is open, with their whole row.
class CoversTags : public Component {
public:
    void OnEnable() override { m_place = {}; }
    void OnDisable() override;
    void LateUpdate() override;

private:
    Rect m_place;          // one frame ago
    double m_restsAt = 0;  // by the frame's clock
};

/// Moves lower while there are tags in its row. Needs an anchor.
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
