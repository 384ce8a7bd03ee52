#include "engine/audio/AudioDevice.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <future>
#include <mutex>
#include <stop_token>
#include <thread>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/platform/WindowNotices.h"

namespace {
/// Decoding on a worker needs the device's format, which must not change meanwhile, and the library only
/// allows one decoder at a time. Held for a short sound at most, or while a lost device is opened again.
std::mutex& DecodeLock() {
    static auto* lock = new std::mutex;
    return *lock;
}

/// Owns everything that was decoded for the open device. The library needs all of it freed before that
/// closes.
struct DecodedData {
    std::mutex lock;  // only held briefly, as frames may wait for it
    std::unordered_map<const DecodedSound*, std::shared_ptr<void>> all;
};
DecodedData& TheDecodedData() {
    static auto* data = new DecodedData;
    return *data;
}

constexpr int k_music = -2;       // the music channel, which the library treats separately
constexpr float k_sunkMusic = 6;  // decibels
constexpr std::chrono::milliseconds k_betweenTries(500);

bool OpenMixer() {
    return Mix_OpenAudioDevice(44100, MIX_DEFAULT_FORMAT, 2, 512, nullptr, 0) == 0;
}
/// Call it with the `DecodeLock`.
void CloseMixer() {
    decltype(DecodedData::all) all;
    {
        std::lock_guard guard(TheDecodedData().lock);
        all.swap(TheDecodedData().all);
    }
    Mix_HaltMusic();  // otherwise fading music could only be freed at its end
    all.clear();
    Mix_CloseAudio();
}
/// Restarts the whole audio system, as its connection to the sound server is gone, too. Keeps the driver:
/// another one could occupy the hardware before the server is back.
bool OpenAgain(const char* driver) {
    std::lock_guard guard(DecodeLock());
    CloseMixer();
    return SDL_AudioInit(driver) == 0 && OpenMixer();
}

/// Whether nothing would be left of a WAV file in the device's format. Some releases of the library then
/// return memory that they have already freed.
bool IsTooShort(const std::string& file) {
    SDL_AudioSpec format;
    uint8_t* samples = nullptr;
    uint32_t size = 0;
    SDL_RWops* reader = SDL_RWFromConstMem(file.data(), int(file.size()));
    if (!SDL_LoadWAV_RW(reader, 1, &format, &samples, &size)) return false;  // another format, or damaged
    SDL_FreeWAV(samples);
    uint32_t sampleSize = SDL_AUDIO_BITSIZE(format.format) / 8 * format.channels;
    uint32_t millisecond = uint32_t(format.freq) / 1000;  // in samples
    return size / sampleSize < millisecond + 2;           // conversions round down
}

struct Device {
    struct Channel {
        uint32_t turn = 0;
        bool isPaused = false;
    };
    std::vector<Channel> channels;
    Channel music;
    struct Fading {
        Voice voice;
        Shared<DecodedSound> sound;
    };
    std::vector<Fading> fading;
    std::vector<Voice> aboveMusic;
    float musicVolume = 1;
    float musicSinksBy = 0;  // decibels
    bool isOpen = false;
    bool isMinimised = false;  // if so, it is silent

    const char* driver = nullptr;  // none if no device was ever open
    bool isLost = false;
    /// Opens a lost device, which can take as long as the sound server's start. While this is valid, only its
    /// thread may use the library.
    std::future<void> opening;
    std::stop_source ending;

    ~Device() {
        ending.request_stop();
        if (opening.valid() && opening.wait_for(std::chrono::seconds(1)) != std::future_status::ready)
            return;  // players can quit even if the sound server hangs
        std::lock_guard guard(DecodeLock());
        isOpen = false;
        if (!driver) return;
        CloseMixer();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);  // the library started it
    }
    void StartOpening() {
        isLost = isOpen = false;
        std::packaged_task<void()> open([driver = driver, ending = ending.get_token()] {
            while (!OpenAgain(driver) && !ending.stop_requested())
                std::this_thread::sleep_for(k_betweenTries);
            SDL_TLSCleanup();  // the library keeps its last error for each thread
        });
        opening = open.get_future();
        std::thread(std::move(open)).detach();
    }
    void FinishOpening() {
        opening.get();
        isOpen = true;
        MakeChannels(channels.size());
    }
    void MakeChannels(size_t count) {
        channels.resize(count);
        Mix_AllocateChannels(int(count));
    }
    int FreeChannel() {
        for (size_t i = 0; i < channels.size(); ++i)
            if (!Mix_Playing(int(i))) return int(i);
        if (channels.size() < 1024) MakeChannels(channels.size() * 2);
        int last = int(channels.size()) - 1;
        return Mix_Playing(last) ? -1 : last;
    }
    Channel& At(int channel) { return channel == k_music ? music : channels[size_t(channel)]; }
    bool IsPlaying(int channel) const {
        return channel == k_music ? Mix_PlayingMusic() : Mix_Playing(channel);
    }
    void SetVolume(int channel, float volume) {
        if (channel == k_music) musicVolume = volume;
        float sunk = channel == k_music ? std::pow(10.f, -musicSinksBy / 20) : 1;
        int steps = RoundToInt(Clamp01(volume) * sunk * MIX_MAX_VOLUME);
        channel == k_music ? Mix_VolumeMusic(steps) : Mix_Volume(channel, steps);
    }
    void HoldOrResume(int channel) {
        bool isHeld = isMinimised || At(channel).isPaused;
        if (channel == k_music)
            isHeld ? Mix_PauseMusic() : Mix_ResumeMusic();
        else
            isHeld ? Mix_Pause(channel) : Mix_Resume(channel);
    }
};
Device& TheDevice() {
    return Static<Device>();
}

void SetBalanceOf(int channel, Balance balance) {
    Mix_SetPanning(channel, uint8_t(RoundToInt(Clamp01(balance.left) * 255)),
                   uint8_t(RoundToInt(Clamp01(balance.right) * 255)));
}

/// A minimised game is silent, and later continues where it was.
void FollowWindow(WindowNotice notice) {
    Device& device = TheDevice();
    if (notice != WindowNotice::Minimised && notice != WindowNotice::Restored) return;
    device.isMinimised = notice == WindowNotice::Minimised;
    if (!device.isOpen) return;
    for (size_t i = 0; i < device.channels.size(); ++i) device.HoldOrResume(int(i));
    device.HoldOrResume(k_music);
}
}  // namespace

bool AudioDevice::Open() {
    Device& device = TheDevice();
    if (device.isOpen) return true;
    if (!OpenMixer()) {
        LogWarning(std::string("no sound: ") + Mix_GetError());
        return false;
    }
    device.isOpen = true;
    device.driver = SDL_GetCurrentAudioDriver();
    device.MakeChannels(32);
    WindowNotices().Remove(FollowWindow);
    WindowNotices().Add(FollowWindow);
    return true;
}

bool AudioDevice::IsOpen() {
    return TheDevice().isOpen;
}

void AudioDevice::NoticeLoss() {
    if (TheDevice().driver) TheDevice().isLost = true;
}

AudioDevice::Decoded AudioDevice::Decode(std::string file, bool isMusic) {
    struct Source {
        std::string bytes;
        SDL_RWops* reader = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
        ~Source() {
            if (reader) SDL_RWclose(reader);  // the library may forget to after failures
        }
    };
    auto source = std::make_shared<Source>(std::move(file));
    std::lock_guard guard(DecodeLock());
    if (!Mix_QuerySpec(nullptr, nullptr, nullptr)) return {};
    std::shared_ptr<void> data;
    if (isMusic)
        data.reset(Mix_LoadMUS_RW(source->reader, 0), [source](Mix_Music* music) { Mix_FreeMusic(music); });
    else if (IsTooShort(source->bytes))
        SDL_SetError("too short to be heard");
    else
        data.reset(Mix_LoadWAV_RW(source->reader, 0), Mix_FreeChunk);
    if (!data) return {.error = Mix_GetError()};
    return {.sound = Make<DecodedSound>(std::move(data), isMusic)};
}

void AudioDevice::Update() {
    constexpr float k_secondsDown = 0.15f, k_secondsUp = 1;
    Device& device = TheDevice();
    if (device.opening.valid() &&
        device.opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        device.FinishOpening();
    if (device.isLost && !device.opening.valid()) device.StartOpening();
    if (!device.isOpen) return;
    std::erase_if(device.fading, [](const Device::Fading& each) { return !each.voice.IsHeard(); });
    std::erase_if(device.aboveMusic, [](const Voice& each) { return !each.IsHeard(); });
    float before = device.musicSinksBy;
    float step = k_sunkMusic * Time::UnscaledDelta();
    device.musicSinksBy = device.aboveMusic.empty() ? std::max(before - step / k_secondsUp, 0.f)
                                                    : std::min(before + step / k_secondsDown, k_sunkMusic);
    if (device.musicSinksBy != before) device.SetVolume(k_music, device.musicVolume);
}

DecodedSound::DecodedSound(std::shared_ptr<void> data, bool isMusic)
    : m_data(data.get()), m_isMusic(isMusic) {
    std::lock_guard guard(TheDecodedData().lock);
    TheDecodedData().all[this] = std::move(data);
}
DecodedSound::~DecodedSound() {
    std::lock_guard guard(TheDecodedData().lock);
    TheDecodedData().all.erase(this);
}
bool DecodedSound::IsLost() const {
    std::lock_guard guard(TheDecodedData().lock);
    return !TheDecodedData().all.contains(this);
}

Voice::Voice(const DecodedSound& sound, bool loops, float volume, Balance balance) {
    Device& device = TheDevice();
    auto* music = sound.m_isMusic ? static_cast<Mix_Music*>(sound.m_data) : nullptr;
    int channel = music ? k_music : device.FreeChannel();
    if (channel == k_none || device.IsPlaying(channel)) return;
    // Set before it starts, or its first moment would have the previous sound's volume.
    device.SetVolume(channel, volume);
    if (!music) SetBalanceOf(channel, balance);
    int loopCount = loops ? -1 : 0;
    auto* chunk = static_cast<Mix_Chunk*>(sound.m_data);
    if ((music ? Mix_PlayMusic(music, loopCount) : Mix_PlayChannel(channel, chunk, loopCount)) < 0) return;
    m_channel = channel;
    m_turn = ++device.At(channel).turn;
    device.At(channel).isPaused = false;
    device.HoldOrResume(channel);
}

bool Voice::IsHeard() const {
    Device& device = TheDevice();
    return HasBegun() && device.isOpen && device.At(m_channel).turn == m_turn && device.IsPlaying(m_channel);
}
void Voice::SetVolume(float volume) const {
    if (IsHeard()) TheDevice().SetVolume(m_channel, volume);
}
void Voice::SetBalance(Balance balance) const {
    if (IsHeard() && m_channel != k_music) SetBalanceOf(m_channel, balance);
}
void Voice::Pause(bool paused) const {
    if (!IsHeard()) return;
    TheDevice().At(m_channel).isPaused = paused;
    TheDevice().HoldOrResume(m_channel);
}
void Voice::SinkMusic() const {
    if (IsHeard()) TheDevice().aboveMusic.push_back(*this);
}
void Voice::Stop() const {
    if (IsHeard()) m_channel == k_music ? Mix_HaltMusic() : Mix_HaltChannel(m_channel);
}
void Voice::FadeOut(Shared<DecodedSound> sound) const {
    constexpr int k_milliseconds = 500;
    if (!IsHeard()) return;
    Device& device = TheDevice();
    bool isSilent = device.isMinimised || device.At(m_channel).isPaused;
    int fading = isSilent               ? 0
                 : m_channel == k_music ? Mix_FadeOutMusic(k_milliseconds)
                                        : Mix_FadeOutChannel(m_channel, k_milliseconds);
    if (!fading) return Stop();
    device.fading.push_back({*this, std::move(sound)});
}
