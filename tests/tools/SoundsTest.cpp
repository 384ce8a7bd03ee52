// Measures what a listener would notice in the package's sounds.
#include <SDL_mixer.h>
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <numeric>
#include <set>

#include "core/game/Game.h"
#include "core/game/GameData.h"
#include "engine/audio/SoundClip.h"
#include "engine/core/Frame.h"
#include "engine/core/JsonCodec.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
constexpr int k_rate = 44100;

double Decibels(double power) {
    return 10 * std::log10(power + 1e-12);
}
double Mean(const std::vector<double>& values) {
    return std::accumulate(values.begin(), values.end(), 0.0) / double(values.size());
}

/// A second-order filter; the width is its "Q".
struct Filter {
    double b0, b1, b2, a1, a2, s1 = 0, s2 = 0;
    double operator()(double in) {
        double out = b0 * in + s1;
        s1 = b1 * in - a1 * out + s2;
        s2 = b2 * in - a2 * out;
        return out;
    }
};
enum class Keeps { High, Low, LiftedHigh };
Filter MakeFilter(Keeps keeps, double frequency, double width) {
    double k = std::tan(std::numbers::pi * frequency / k_rate), scale = 1 + k / width + k * k;
    double a1 = 2 * (k * k - 1) / scale, a2 = (1 - k / width + k * k) / scale;
    if (keeps == Keeps::High) return {1 / scale, -2 / scale, 1 / scale, a1, a2};
    if (keeps == Keeps::Low) return {k * k / scale, 2 * k * k / scale, k * k / scale, a1, a2};
    double gain = std::pow(10, 0.2), edge = std::sqrt(gain) * k / width;
    return {(gain + edge + k * k) / scale, 2 * (k * k - gain) / scale, (gain - edge + k * k) / scale, a1, a2};
}
using Filters = std::vector<Filter>;
/// Eighth order, to separate neighbouring notes.
Filters Steep(Keeps keeps, double frequency) {
    Filters filters;
    for (double width : {0.5098, 0.6013, 0.9, 2.5629}) filters.push_back(MakeFilter(keeps, frequency, width));
    return filters;
}
/// The ear's response to a sound, as in BS.1770.
Filters Ears() {
    return {MakeFilter(Keeps::LiftedHigh, 1681.97, 0.7072), MakeFilter(Keeps::High, 38.1355, 0.5003)};
}
Filters operator+(Filters first, const Filters& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

/// As the device plays it: left and right samples in turn.
struct Recording {
    std::vector<float> samples;

    explicit Recording(const std::string& path) {
        Mix_Chunk* chunk = Mix_LoadWAV(path.c_str());
        if (!chunk) throw std::runtime_error(path + ": " + Mix_GetError());
        auto* values = reinterpret_cast<const int16_t*>(chunk->abuf);
        samples.assign(values, values + chunk->alen / sizeof *values);
        for (float& sample : samples) sample /= 32768;
        Mix_FreeChunk(chunk);
    }
    float Peak(size_t begin, size_t end) const {
        float peak = 0;
        for (size_t i = begin; i < std::min(end, samples.size()); ++i)
            peak = std::max(peak, std::abs(samples[i]));
        return peak;
    }
    /// The power of both sides in successive parts of the given milliseconds, after these filters.
    std::vector<double> Powers(int milliseconds, const Filters& filters) const {
        size_t step = size_t(k_rate * milliseconds / 1000) * 2;
        std::vector<double> powers(samples.size() / step + 1);
        for (size_t side : {0, 1}) {
            Filters own = filters;
            Filter *first = own.data(), *last = first + own.size();  // fast even without an optimiser
            const float* sample = samples.data();
            for (size_t part = 0; part < powers.size(); ++part)
                for (size_t i = part * step + side, end = std::min((part + 1) * step, samples.size());
                     i < end; i += 2) {
                    double value = sample[i];
                    for (Filter* filter = first; filter != last; ++filter) value = (*filter)(value);
                    powers[part] += value * value / double(step / 2);
                }
        }
        return powers;
    }
    /// The mean power of each stretch of the given number of parts.
    static std::vector<double> Stretches(const std::vector<double>& powers, size_t parts) {
        std::vector<double> means;
        for (size_t i = 0; i == 0 || i + parts <= powers.size(); ++i) {
            double sum = 0;
            for (size_t k = i; k < std::min(i + parts, powers.size()); ++k) sum += powers[k];
            means.push_back(sum / double(parts));
        }
        return means;
    }
    /// The loudness of its loudest tenth of a second.
    double Loudness(const Filters& filters = {}) const {
        return Decibels(std::ranges::max(Stretches(Powers(5, Ears() + filters), 20))) - 0.691;
    }
    /// The loudness of the whole sound, except its rests.
    double LongLoudness() const {
        std::vector<double> parts = Stretches(Powers(100, Ears()), 4);
        std::erase_if(parts, [](double part) { return part < 1e-7; });
        std::erase_if(parts, [least = Mean(parts) / 10](double part) { return part < least; });
        return Decibels(Mean(parts)) - 0.691;
    }
};

struct PackedSounds : testing::Test {
    const std::string package = "build/package";
    SoundIndex index;
    std::set<std::string> sounds, loops, music;
    std::string faults;

    void SetUp() override {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        ASSERT_EQ(Mix_OpenAudio(k_rate, AUDIO_S16SYS, 2, 1024), 0) << Mix_GetError();
        index = FromJsonText<SoundIndex>(Files::Read(package + "/sounds.json")).value();
        for (const auto& [name, clip] : index.clips)
            for (const std::string& file : clip.files)
                (file == "sounds/" + name + ".ogg" ? music
                 : file.ends_with("_loop.ogg")     ? loops
                                                   : sounds)
                    .insert(file);
    }
    void TearDown() override { Mix_CloseAudio(); }

    Recording Load(const std::string& file) const { return Recording(package + "/" + file); }
    void Expect(bool isRight, const std::string& file, const std::string& fault) {
        if (!isRight) faults += file + " " + fault + "\n";
    }
};
}  // namespace

TEST_F(PackedSounds, StartAtOnceEndSoftlyAndSuitSmallSpeakers) {
    std::set<std::string> all = sounds;
    all.insert(loops.begin(), loops.end());
    for (const std::string& file : all) {
        Recording sound = Load(file);
        size_t size = sound.samples.size();
        float peak = sound.Peak(0, size);
        Expect(peak < 0.891f, file, "is too loud for the device");
        double lost = sound.Loudness() - sound.Loudness(Steep(Keeps::High, 250));
        Expect(lost < 4, file, fmt::format("loses {:.1f} dB on small speakers", lost));
        if (loops.contains(file)) {
            std::vector<float> steps;
            for (size_t i = 2; i < size; ++i)
                steps.push_back(std::abs(sound.samples[i] - sound.samples[i - 2]));
            std::ranges::sort(steps);
            float seam = std::abs(sound.samples[0] - sound.samples[size - 2]);
            Expect(seam <= steps[steps.size() * 99 / 100], file, "clicks where it begins anew");
            continue;
        }
        bool swells = false;  // breath, swoops, fireworks and voices
        for (const char* kind : {"breathe_in", "swoop", "firework", "laugh", "grumble"})
            swells |= file.starts_with(std::string("sounds/") + kind);
        Expect(swells || sound.Peak(0, k_rate / 100 * 2) >= peak / 10, file, "begins late");
        Expect(sound.Peak(size - k_rate / 200 * 2, size) < 0.00316f, file, "breaks off");
    }
    EXPECT_EQ(faults, "");
}

/// In dB relative to a merge of the second level, which is at -12.
TEST_F(PackedSounds, AreAsLoudAsTheirMomentDeserves) {
    const std::pair<const char*, double> moments[] = {
        {"SFX_SelectObject1", -8},
        {"SFX_ButtonClick1", -8},
        {"SFX_Bundle_DropFromCarryHitGround", -8},
        {"SFX_Bundle_SpecialMatchMade", -3},
        {"SFX_ReviveDeadLand", -5},
        {"SFX_FogAreaCompleted", 0},
        {"SFX_FogUnitCleared", -9},
        {"SFX_MonsterCreated", 1},
        {"SFX_Celebrate_FirstDragon_AnimationAudio", 2},
        {"SFX_JustDiscoveredItem", -7},
        {"SFX_LevelComplete_1", 2},
        {"SFX_LevelComplete_2", 2},
        {"SFX_LevelComplete_3", 2},
        {"SFX_LevelComplete_4", 2},
        {"SFX_LevelComplete_5", 2},
        {"SFX_BuyFromShop", -2},
        {"SFX_PremiumPurchased", 1},
        {"SFX_InvalidPlacement", -7},
    };
    auto expect = [this](const std::string& clip, double level) {
        EXPECT_TRUE(index.clips.Contains(clip)) << clip;
        for (const std::string& file : index.clips.Get(clip).files) {
            double own = Load(file).Loudness() + 12;
            Expect(std::abs(own - level) <= 1.5, file,
                   fmt::format("is at {:+.1f} dB, not at {:+.1f}", own, level));
        }
    };
    for (const auto& [name, level] : moments) {
        if (!index.bundles.Contains(name)) expect(name, level);
        for (const std::string& clip : index.bundles.Get(name)) expect(clip, level);
    }
    const std::vector<std::string> merges = index.bundles.Get("SFX_Bundle_Match3_Object");
    for (size_t i = 0; i < merges.size(); ++i) expect(merges[i], i < 4 ? 0 : 0.5 * double(i - 3));
    EXPECT_EQ(faults, "");
}

TEST_F(PackedSounds, DifferForEachLevelOfAMerge) {
    Places::SetPackage(package);
    GameData::Load().Forget();
    for (int frame = 0; frame < 100000 && !Game::S().IsDataLoaded; ++frame) RunFrame();
    int highest = 0;
    for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions)
        highest = std::max(highest, kind->ItemLevel);
    EXPECT_GE(highest, 7);
    for (const char* bundle : {"SFX_Bundle_Match3_Object", "SFX_Bundle_SpecialMatchMade"}) {
        std::set<std::string> first;
        for (const std::string& clip : index.bundles.Get(bundle))
            first.insert(index.clips.Get(clip).files.at(0));
        EXPECT_GE(int(first.size()), highest) << bundle;
    }
}

TEST_F(PackedSounds, AllMusicHasTheSameLoudnessAndTone) {
    EXPECT_FALSE(music.empty());
    for (const std::string& file : music) {
        Recording piece = Load(file);
        double loudness = piece.LongLoudness();
        Expect(std::abs(loudness + 22) <= 0.5, file, fmt::format("is at {:.1f} LUFS", loudness));
        double middle = 0, sides = 0;
        const float *sample = piece.samples.data(), *last = sample + piece.samples.size();
        for (; sample < last; sample += 2) {
            double left = sample[0], right = sample[1];
            middle += (left + right) * (left + right);
            sides += (left - right) * (left - right);
        }
        auto expect = [&](const char* what, double level, double least, double most) {
            bool isRight = level >= least && level <= most;
            Expect(isRight, file, fmt::format("has {} at {:.1f} dB", what, level));
        };
        expect("its sides", Decibels(sides / middle), -10, -6);
        // Every eighth second is enough for its colour.
        std::vector<float> some;
        constexpr size_t k_second = k_rate * 2;
        for (size_t i = 0; i + k_second < piece.samples.size(); i += 8 * k_second)
            some.insert(some.end(), &piece.samples[i], &piece.samples[i + k_second]);
        piece.samples = std::move(some);
        auto power = [&](const Filters& filters) { return Decibels(Mean(piece.Powers(1000, filters))); };
        double whole = power({});
        expect("2 to 5 kHz", power(Steep(Keeps::High, 2000) + Steep(Keeps::Low, 5000)) - whole, -24, -16);
        expect("its bass", power(Steep(Keeps::Low, 150)) - whole, -100, -8);
    }
    EXPECT_EQ(faults, "");
}
