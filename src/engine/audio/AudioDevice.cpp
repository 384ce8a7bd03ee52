#include "engine/audio/AudioDevice.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <mutex>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"
#include "engine/platform/WindowNotices.h"

namespace {
/// Decoding on a worker reads the device's format, which must not go away meanwhile; and one at a time is all
/// that the library allows.
std::mutex& DecodeLock() {
    static auto* lock = new std::mutex;
    return *lock;
}

struct Device {
    struct Channel {
        uint32_t turn = 0;
        bool isPaused = false;
    };
    std::vector<Channel> channels;
    struct Fading {
        int channel;
        uint32_t turn;
        Shared<DecodedSound> sound;
    };
    std::vector<Fading> fading;
    bool isOpen = false;
    bool isMinimised = false;  // then nothing is heard

    ~Device() {
        std::lock_guard guard(DecodeLock());
        if (!std::exchange(isOpen, false)) return;
        fading.clear();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);  // the library started it
    }
    void MakeChannels(size_t count) {
        channels.resize(count);
        Mix_AllocateChannels(int(count));
    }
    int Play(Mix_Chunk* chunk, bool loops) {
        std::erase_if(fading, [this](const Fading& each) {
            return channels[size_t(each.channel)].turn != each.turn || !Mix_Playing(each.channel);
        });
        int channel = Mix_PlayChannel(-1, chunk, loops ? -1 : 0);
        if (channel >= 0 || channels.size() >= 1024) return channel;
        MakeChannels(channels.size() * 2);
        return Mix_PlayChannel(-1, chunk, loops ? -1 : 0);
    }
    void HoldOrResume(int channel) const {
        isMinimised || channels[size_t(channel)].isPaused ? Mix_Pause(channel) : Mix_Resume(channel);
    }
};
Device& TheDevice() {
    return Static<Device>();
}

/// A minimised game is silent, and goes on where it was.
void FollowWindow(WindowNotice notice) {
    Device& device = TheDevice();
    if (!device.isOpen || (notice != WindowNotice::Minimised && notice != WindowNotice::Restored)) return;
    device.isMinimised = notice == WindowNotice::Minimised;
    for (size_t i = 0; i < device.channels.size(); ++i) device.HoldOrResume(int(i));
}
}  // namespace

bool AudioDevice::Open() {
    Device& device = TheDevice();
    if (device.isOpen) return true;
    if (Mix_OpenAudioDevice(44100, MIX_DEFAULT_FORMAT, 2, 1024, nullptr, 0) != 0) {
        LogWarning(std::string("no sound: ") + Mix_GetError());
        return false;
    }
    device.isOpen = true;
    device.MakeChannels(32);
    WindowNotices().Remove(FollowWindow);
    WindowNotices().Add(FollowWindow);
    return true;
}

bool AudioDevice::IsOpen() {
    return TheDevice().isOpen;
}

AudioDevice::Decoded AudioDevice::Decode(const std::string& file) {
    std::lock_guard guard(DecodeLock());
    SDL_RWops* source = SDL_RWFromConstMem(file.data(), int(file.size()));
    if (!source) return {nullptr, SDL_GetError()};
    Mix_Chunk* chunk = Mix_LoadWAV_RW(source, 0);  // told to close it, it forgets to after some failures
    SDL_RWclose(source);
    return {chunk, chunk ? "" : Mix_GetError()};
}

DecodedSound::~DecodedSound() {
    Mix_FreeChunk(static_cast<Mix_Chunk*>(m_chunk));
}

Voice::Voice(const DecodedSound& sound, bool loops, float volume) {
    Device& device = TheDevice();
    m_channel = device.Play(static_cast<Mix_Chunk*>(sound.Chunk()), loops);
    if (m_channel < 0) return;
    Device::Channel& channel = device.channels[size_t(m_channel)];
    channel.isPaused = false;
    m_turn = ++channel.turn;
    device.HoldOrResume(m_channel);
    SetVolume(volume);
}

bool Voice::IsHeard() const {
    const Device& device = TheDevice();
    return m_channel >= 0 && device.isOpen && size_t(m_channel) < device.channels.size() &&
           device.channels[size_t(m_channel)].turn == m_turn && Mix_Playing(m_channel);
}
void Voice::SetVolume(float volume) const {
    if (IsHeard()) Mix_Volume(m_channel, RoundToInt(Clamp01(volume) * MIX_MAX_VOLUME));
}
void Voice::Pause(bool paused) const {
    if (!IsHeard()) return;
    TheDevice().channels[size_t(m_channel)].isPaused = paused;
    TheDevice().HoldOrResume(m_channel);
}
void Voice::Stop() const {
    if (IsHeard()) Mix_HaltChannel(m_channel);
}
void Voice::FadeOut(Shared<DecodedSound> sound) const {
    constexpr int k_milliseconds = 500;
    if (!IsHeard()) return;
    Device& device = TheDevice();
    bool isSilent = device.isMinimised || device.channels[size_t(m_channel)].isPaused;
    if (isSilent || Mix_FadeOutChannel(m_channel, k_milliseconds) == 0) return Stop();
    device.fading.push_back({m_channel, m_turn, std::move(sound)});
}
