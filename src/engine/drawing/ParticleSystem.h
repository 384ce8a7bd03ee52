#pragma once
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

ENUM(ParticleShape, Circle, Cone)

struct ParticleBurst {
    float time = 0;  // seconds from the start of each round
    int count = 10;

    static void Describe(Fields<ParticleBurst>& fields);
};

/// What a particle system's template sets, under the same names. All of it may be changed while the system
/// plays.
struct ParticleSettings {
    Ptr<Sprite> sprite;
    bool playsAtOnce = true;  // whenever its node is switched on
    bool loop = false;
    float delay = 0, duration = 1;
    float rate = 10;  // particles a second
    std::vector<ParticleBurst> bursts;
    int maximum = 200;

    /// Circle: from within the radius outwards. Cone: from a line as wide as twice the radius upwards, within
    /// the angle to both sides, beginning anywhere along the length.
    ParticleShape shape = ParticleShape::Circle;
    float radius = 0, length = 0, angle = 25;

    Range life{1, 1}, speed{1, 1}, size{0.3f, 0.3f};  // size of a picture's longer side
    Range turn{0, 360}, spin{0, 0};                   // degrees at first, and a second
    Range flips{0, 0};         // times a second that it shows its back, as paper does in the air
    bool facesFlight = false;  // its top points where it first flies; `turn` is added
    Vector2 velocity;          // added to that of the shape
    float gravity = 0;
    float drag = 0;             // how hard the air brakes it: at 1, speed falls to a third in a second
    std::vector<Color> colors;  // over its life
    std::vector<Color> tints;   // each particle has one of them by lot
    std::vector<float> sizes;   // over its life, as shares of its size

    bool inWorld = false;         // particles stay where they are when the node moves
    bool scalesWithNode = false;  // with all nodes above, instead of its own node only

    static void Describe(Fields<ParticleSettings>& fields);
};

/// Many small pictures that fly and fade.
class ParticleSystem : public Renderer, public ParticleSettings {
public:
    void OnEnable() override;
    void Update() override;

    /// From the beginning, unless it plays.
    void Play();
    /// Nothing new comes; what flies flies on.
    void Stop();
    void Clear();
    void Emit(int count);
    /// Until the last particle of its last round is gone; also before it first plays.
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
    /// Where particles are: the world, or the node's place without the scales that don't count.
    Matrix Space() const;
    void Go(float seconds);
    void EmitBetween(float from, float to);

    std::vector<Particle> m_particles;
    State m_state = State::New;
    float m_time = 0;  // in its round; below 0 while it is delayed
    float m_owed = 0;  // parts of a particle
};
