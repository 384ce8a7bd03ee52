#pragma once
#include <string>
#include <string_view>

#include "engine/core/Fields.h"
#include "engine/core/Shared.h"

/// How something is coloured and when it is drawn, shared by any number of renderers. The floats "_Hue"
/// (degrees), "_Saturation" and "_Value" change colours; a material has all of them if its file names any.
class Material : public Object {
public:
    static constexpr int k_usualQueue = 3000;

    /// The packaged material with that name, shared by all callers; none if it isn't in the package.
    static Shared<Material> Find(std::string_view name);
    /// Draws things unchanged: the default material of every renderer.
    static Shared<Material> Plain();
    Shared<Material> Copy() const;

    const std::string& Name() const { return m_state.name; }
    int Queue() const { return m_state.queue; }
    void SetQueue(int queue) { m_state.queue = queue; }
    bool HasProperty(std::string_view name) const { return Property(name); }
    /// 0 for a property that it doesn't have; writing such a property does nothing.
    float GetFloat(std::string_view name) const;
    void SetFloat(std::string_view name, float value);

    float Hue() const { return m_state.hue; }
    float Saturation() const { return m_state.saturation; }
    float Value() const { return m_state.value; }

private:
    struct State {
        std::string name;
        int queue = k_usualQueue;
        bool changesColors = false;
        float hue = 0, saturation = 1, value = 1;
    };
    float State::*Property(std::string_view name) const;

    State m_state;
};

VALUE_JSON(Shared<Material>);
