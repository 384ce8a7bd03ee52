#include "engine/drawing/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Json.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/Painter.h"

namespace {
constexpr float k_radians = std::numbers::pi_v<float> / 180;

/// Random numbers for looks only, so that particles on the screen don't affect the game's other draws.
struct Chance {
    uint32_t state = 0x9e3779b9;
    float Next() {  // 0 to 1
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return float(state >> 8) / float(1 << 24);
    }
};
float Draw(Range range) {
    return range.At(Static<Chance>().Next());
}

/// The value at a share of the way through the steps.
template <class T>
T ValueAt(const std::vector<T>& steps, float share, T usual) {
    if (steps.empty()) return usual;
    float place = Clamp01(share) * float(steps.size() - 1);
    size_t index = std::min(size_t(place), steps.size() - 1);
    return Lerp(steps[index], steps[std::min(index + 1, steps.size() - 1)], place - float(index));
}
}  // namespace

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (!playsAtOnce) return;
    // What was flying when the node was switched off must not hang in the air now.
    Clear();
    m_state = State::New;
    Play();
}

void ParticleSystem::Play() {
    if (m_state == State::Playing) return;
    m_state = State::Playing;
    m_time = -delay;
    m_owed = 0;
}
void ParticleSystem::Stop() {
    m_state = State::Stopped;
}
void ParticleSystem::Clear() {
    m_particles.clear();
}

void ParticleSystem::Emit(int count) {
    Matrix space = Space();
    Vector2 center = inWorld ? Vector2(space.origin) : Vector2();
    count = std::min(count, maximum - ParticleCount());
    // Particles of one burst divide the circle evenly, each somewhere in its own part.
    float first = ::Draw({0, 360}), part = 360 / float(std::max(count, 1));
    for (int i = 0; i < count; ++i) {
        Particle particle{};
        Vector2 start, direction;
        if (shape == ParticleShape::Circle) {
            float way = (first + part * (float(i) + ::Draw({0, 1}))) * k_radians;
            direction = {std::cos(way), std::sin(way)};
            start = direction * (radius * std::sqrt(::Draw({0, 1})));
        } else {
            float way = ::Draw({-angle, angle}) * k_radians;
            direction = {std::sin(way), std::cos(way)};
            start = Vector2{::Draw({-radius, radius}), 0} + direction * ::Draw({0, length});
        }
        particle.position = start;
        particle.velocity = direction * ::Draw(speed) + velocity;
        if (inWorld) {
            particle.position = center + Vector2(space.Direction(start));
            particle.velocity = space.Direction(particle.velocity);
        }
        particle.life = std::max(::Draw(life), 0.001f);  // never 0: its age is divided by it
        particle.size = ::Draw(size) * (inWorld ? Vector2(space.y).Length() : 1);
        particle.angle = ::Draw(turn);
        if (facesFlight) particle.angle += std::atan2(-direction.x, direction.y) / k_radians;
        particle.spin = ::Draw(spin);
        particle.flips = ::Draw(flips);
        // Next() stays below 1.
        if (!tints.empty()) particle.tint = tints[size_t(Static<Chance>().Next() * float(tints.size()))];
        m_particles.push_back(particle);
    }
}

void ParticleSystem::EmitBetween(float from, float to) {
    m_owed += rate * (to - from);
    int count = ToInt(m_owed);
    m_owed -= float(count);
    for (const ParticleBurst& burst : bursts)
        if (burst.time >= from && burst.time < to) count += burst.count;
    Emit(count);
}

void ParticleSystem::Go(float seconds) {
    float round = std::max(duration, 0.001f);
    float end = m_time + seconds;
    while (end >= round && m_state == State::Playing) {
        EmitBetween(std::max(m_time, 0.f), round);
        end -= round;
        m_time = 0;
        if (!loop) Stop();
    }
    if (m_state != State::Playing) return;
    if (end > 0) EmitBetween(std::max(m_time, 0.f), end);
    m_time = end;
}

void ParticleSystem::Update() {
    float seconds = Time::Delta();
    float kept = std::exp(-drag * seconds);
    for (Particle& particle : m_particles) {
        particle.age += seconds;
        particle.velocity = particle.velocity * kept - Vector2{0, gravity * seconds};
        particle.position += particle.velocity * seconds;
    }
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.life; });
    if (m_state == State::Playing && seconds > 0) Go(seconds);
}

Matrix ParticleSystem::Space() const {
    const Node& node = *GetNode();
    return scalesWithNode ? node.WorldMatrix()
                          : Matrix::From(node.Position(), node.Rotation(), node.LocalScale());
}

void ParticleSystem::Draw(Painter& painter) {
    if (!sprite || !sprite->IsBound()) return;
    Matrix space = inWorld ? Matrix() : Space();
    Vector2 shape = sprite->Size() / std::max(sprite->Size().x, sprite->Size().y);
    for (const Particle& particle : m_particles) {
        float way = (particle.angle + particle.spin * particle.age) * k_radians;
        float face = std::cos(particle.flips * particle.age * 360 * k_radians);
        Vector2 right{std::cos(way), std::sin(way)}, up{-right.y, right.x};
        Matrix own{right * face, up, {0, 0, 1}, particle.position};
        float share = particle.age / particle.life;
        Vector2 size = shape * (particle.size * ValueAt(sizes, share, 1.f));
        painter.Picture(*sprite->GetTexture(), sprite->Area(), {-size.x / 2, -size.y / 2, size.x, size.y},
                        space * own, TintOf(ValueAt(colors, share, {}) * particle.tint));
    }
}

Bounds ParticleSystem::WorldBounds() const {
    Vector3 center = GetNode()->Position();
    if (m_particles.empty()) return {center, center};
    float growth = sizes.empty() ? 1 : *std::ranges::max_element(sizes);
    Vector2 least = m_particles[0].position, most = least;
    for (const Particle& particle : m_particles) {
        Vector2 at = particle.position;
        float reach = particle.size * growth / 2;
        least = {std::min(least.x, at.x - reach), std::min(least.y, at.y - reach)};
        most = {std::max(most.x, at.x + reach), std::max(most.y, at.y + reach)};
    }
    Bounds box = FlatBox({least.x, least.y, most.x - least.x, most.y - least.y});
    if (!inWorld) return Space().Box(box);
    box.min.z += center.z;
    box.max.z += center.z;
    return box;
}
Bounds ParticleSystem::LocalBounds() const {
    return GetNode()->WorldMatrix().Inverse().Box(WorldBounds());
}

void ParticleBurst::Describe(Fields<ParticleBurst>& fields) {
    fields.Add<&ParticleBurst::time>().Add<&ParticleBurst::count>();
}

void ParticleSettings::Describe(Fields<ParticleSettings>& fields) {
    fields.Add<&ParticleSettings::sprite>()
        .Add<&ParticleSettings::playsAtOnce>()
        .Add<&ParticleSettings::loop>()
        .Add<&ParticleSettings::delay>()
        .Add<&ParticleSettings::duration>()
        .Add<&ParticleSettings::rate>()
        .Add<&ParticleSettings::bursts>()
        .Add<&ParticleSettings::maximum>()
        .Add<&ParticleSettings::shape>()
        .Add<&ParticleSettings::radius>()
        .Add<&ParticleSettings::length>()
        .Add<&ParticleSettings::angle>()
        .Add<&ParticleSettings::life>()
        .Add<&ParticleSettings::speed>()
        .Add<&ParticleSettings::size>()
        .Add<&ParticleSettings::turn>()
        .Add<&ParticleSettings::spin>()
        .Add<&ParticleSettings::flips>()
        .Add<&ParticleSettings::facesFlight>()
        .Add<&ParticleSettings::velocity>()
        .Add<&ParticleSettings::gravity>()
        .Add<&ParticleSettings::drag>()
        .Add<&ParticleSettings::colors>()
        .Add<&ParticleSettings::tints>()
        .Add<&ParticleSettings::sizes>()
        .Add<&ParticleSettings::inWorld>()
        .Add<&ParticleSettings::scalesWithNode>();
}

void ParticleSystem::Describe(Fields<ParticleSystem>& fields) {
    fields.Inherit<ParticleSettings>().Inherit<Renderer>();
}
