#pragma once
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

ENUM(ParticleShape, Circle, Cone)

struct ParticleBurst {
    float time = 0;  // seconds since the start of each round
    int count = 10;

    static void Describe(Fields<ParticleBurst>& fields);
};

/// The settings of a particle system in templates, under the same names. All can be changed while it plays.
struct ParticleSettings {
    Ptr<Sprite> sprite;
    bool playsAtOnce = true;  // plays whenever its node is switched on
    bool loop = false;
    float delay = 0, duration = 1;
    float rate = 10;  // particles per second
    std::vector<ParticleBurst> bursts;
    int maximum = 200;

    /// Circle: outwards from inside the radius. Cone: upwards from a line twice as wide as the radius, within
    /// the angle to both sides, starting anywhere along the length.
    ParticleShape shape = ParticleShape::Circle;
    float radius = 0, length = 0, angle = 25;

    Range life{1, 1}, speed{1, 1}, size{0.3f, 0.3f};  // size means a picture's longer side
    Range turn{0, 360}, spin{0, 0};                   // initial degrees, and degrees per second
    Range flips{0, 0};         // how often per second it shows its back, like paper in the air
    bool facesFlight = false;  // its top points in its initial direction; `turn` is added
    Vector2 velocity;          // added to that of the shape
    float gravity = 0;
    float drag = 0;             // air resistance: at 1, speed falls to a third within a second
    std::vector<Color> colors;  // over its lifetime
    std::vector<Color> tints;   // each particle gets one of them at random
    std::vector<float> sizes;   // over its lifetime, relative to its size

    bool inWorld = false;         // particles stay where they are when the node moves
    bool scalesWithNode = false;  // with all nodes above it, instead of only its own

    static void Describe(Fields<ParticleSettings>& fields);
};

/// Many small pictures that fly and fade.
class ParticleSystem : public Renderer, public ParticleSettings {
public:
    void OnEnable() override;
    void Update() override;

    /// From the beginning, unless it is already playing.
    void Play();
    /// No more new particles; those in the air fly on.
    void Stop();
    void Clear();
    void Emit(int count);
    /// False once the last particle of its last round is gone; true before it first plays.
    bool IsAlive() const { return m_state != State::Stopped || !m_particles.empty(); }
    int ParticleCount() const { return int(m_particles.size()); }

    void Draw(Painter& painter) override;
    Bounds LocalBounds() const override;
    Bounds WorldBounds() const override;

    static void Describe(Fields<ParticleSystem>& fields);

private:
    enum class State { New, Playing, Stopped };
    struct Particle {
        Vector2 position, velocity;
        float age = 0, life, size, angle, spin, flips;
        Color tint;
    };
    /// The node's space, without the scales that don't count.
    Matrix Space() const;
    void Go(float seconds);
    void EmitBetween(float from, float to);

    std::vector<Particle> m_particles;
    State m_state = State::New;
    float m_time = 0;  // in its round; negative during its delay
    float m_owed = 0;  // fractions of a particle
};
