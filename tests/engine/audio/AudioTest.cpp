#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundFile.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/WindowNotices.h"
#include "tests/RunUntil.h"

namespace {
std::string Bytes(uint32_t number, int size) {
    std::string bytes;
    for (; size > 0; --size, number >>= 8) bytes += char(number);
    return bytes;
}
/// Mono, with 8,000 samples of one byte per second.
std::string Wave(float seconds) {
    std::string samples(size_t(seconds * 8000), '\x90');
    return "RIFF" + Bytes(uint32_t(36 + samples.size()), 4) + "WAVEfmt " + Bytes(16, 4) + Bytes(1, 2) +
           Bytes(1, 2) + Bytes(8000, 4) + Bytes(8000, 4) + Bytes(1, 2) + Bytes(8, 2) + "data" +
           Bytes(uint32_t(samples.size()), 4) + samples;
}

/// With a device that nobody hears.
struct Audio : testing::Test {
    void SetUp() override {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        ASSERT_TRUE(AudioDevice::Open());
        AudioLibrary::AddBytes("long", Wave(10));
        AudioLibrary::AddBytes("music", Wave(20));
        AudioLibrary::AddBytes("short", Wave(0.25f));
    }
    static Ref<AudioSource> Play(const char* clip) {
        Ref<AudioSource> source = Node::Create("source")->AddComponent<AudioSource>();
        source->Play(AudioLibrary::FindClip(clip));
        return source;
    }
    /// How many sounds can be heard once the requested ones are decoded.
    static int Heard() {
        for (int i = 0; i < 3; ++i) RunFrame();
        int heard = 0;
        for (int i = 0; i < Mix_AllocateChannels(-1); ++i)
            heard += Mix_Playing(i) && !Mix_Paused(i) && Mix_Volume(i, -1);
        return heard;
    }
};
}  // namespace

TEST(AudioLibrary, KeepsNamesApartAndSurvivesMissingSounds) {
    std::string path = Files::Join(Places::Data(), "tick.wav");
    Files::Write(path, Wave(0.5f));
    Ptr<SoundClip> early = AudioLibrary::FindClip("a");
    EXPECT_EQ(early->Length(), 0);
    AudioLibrary::AddBundle("all", {"b", "a", "missing", "b"});
    AudioLibrary::Add("a", {{path}});
    AudioLibrary::Add("b", {{path}});
    AudioLibrary::Add("lost", {{path + "x"}});
    EXPECT_EQ(early->Length(), 0.5f);
    EXPECT_FALSE(early == AudioLibrary::FindClip("b"));
    EXPECT_EQ(early->Recordings(), AudioLibrary::FindClip("b")->Recordings());
    std::string names;
    for (Ptr<SoundClip> clip : AudioLibrary::FindBundle("all")->Clips()) names += clip->Name() + " ";
    EXPECT_EQ(names, "b a missing b ");
    EXPECT_TRUE(AudioLibrary::FindBundle("none")->Clips().IsEmpty());
    EXPECT_FALSE(AudioLibrary::FindClip(""));
    LogCapture log;
    EXPECT_EQ(AudioLibrary::FindClip("lost")->Length(), 0);
    EXPECT_EQ(AudioLibrary::FindClip("lost")->Length(), 0);
    EXPECT_EQ(log.Text(), "Error: sound " + path + "x: can't be read\n");
    Ptr<SoundClip> read;
    EXPECT_EQ(ValueJson<Ptr<SoundClip>>::Read(Json("a"), read), "");
    EXPECT_EQ(read, early);
}

TEST(SoundClip, EachStartPlaysAnotherRecording) {
    std::vector<std::string> paths;
    for (int i = 0; i < 3; ++i) {
        paths.push_back(Files::Join(Places::Data(), std::to_string(i) + ".wav"));
        Files::Write(paths.back(), Wave(0.1f * float(i + 1)));
    }
    frameclock::SetFixedStep(0.5);
    for (bool climbs : {false, true}) {
        AudioLibrary::Add("steps", {paths, climbs});
        Ptr<SoundClip> clip = AudioLibrary::FindClip("steps");
        EXPECT_FLOAT_EQ(clip->Length(), 0.3f);
        std::string played;
        for (int start = 0; start < 9; ++start) {
            RunFrame();
            if (start == 7) RunFrame();  // a pause of a second
            played += std::to_string(
                std::find(clip->Recordings().begin(), clip->Recordings().end(), clip->ForStart()) -
                clip->Recordings().begin());
        }
        EXPECT_EQ(played, climbs ? "012101201" : "012012012");
    }
}

TEST(SoundFile, LengthsComeFromTheHeaders) {
    std::string ogg = "OggS" + std::string(24, '\0') + "\x01vorbis" + Bytes(0, 4) + "\x02" + Bytes(44100, 4) +
                      "..." + "OggS" + Bytes(0, 2) + Bytes(88200, 4) + Bytes(0, 4);
    EXPECT_EQ(SoundLength(ogg), 2);
    EXPECT_EQ(SoundLength(Wave(3)), 3);
    EXPECT_EQ(SoundLength(Wave(3).substr(0, 44 + 8000)), 1) << "a truncated file";
    // Whatever the bytes are, reading and decoding them must end well.
    srand(1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(AudioDevice::Open());
    for (int i = 0; i < 2000; ++i) {
        std::string file = i % 2 ? ogg : Wave(0.01f);
        file.resize(size_t(rand()) % file.size());
        for (int changes = rand() % 8; changes > 0 && !file.empty(); --changes)
            file[size_t(rand()) % std::min<size_t>(file.size(), 60)] = char(rand());
        float length = SoundLength(file);
        EXPECT_TRUE(length >= 0) << length;
        AudioDevice::Decode(file, i % 3 == 0);
    }
    EXPECT_TRUE(AudioDevice::Decode(Wave(0.01f), false).sound);
    EXPECT_EQ(AudioDevice::Decode(Wave(0), false).error, "too short to be heard");
}

TEST_F(Audio, ManySoundsAtOnce) {
    for (int i = 0; i < 50; ++i) Play("long");
    Play("missing");
    Play("");
    EXPECT_EQ(Heard(), 50);
    DestroyNow(FindNode("source"));
    FindNode("source")->SetActive(false);
    EXPECT_EQ(Heard(), 50) << "no sound is cut off";
    EXPECT_TRUE(RunUntil([] { return Heard() == 48; }));
}

TEST_F(Audio, SourcesCanBeChangedWhilePlaying) {
    Ref<AudioSource> source = Play("long");
    source->SetVolume(0.5f);
    EXPECT_EQ(Heard(), 1);
    EXPECT_EQ(Mix_Volume(0, -1), 64);
    source->SetVolume(0.25f);
    EXPECT_EQ(Mix_Volume(0, -1), 32);
    source->SetMuted(true);
    EXPECT_EQ(Heard(), 0);
    EXPECT_TRUE(Mix_Playing(0));
    source->SetMuted(false);
    source->Pause();
    EXPECT_EQ(Heard(), 0);
    WindowNotices()(WindowNotice::Minimised);
    WindowNotices()(WindowNotice::Restored);
    EXPECT_EQ(Heard(), 0);
    source->Resume();
    WindowNotices()(WindowNotice::Minimised);
    EXPECT_EQ(Heard(), 0);
    Ref<AudioSource> late = Play("long");
    source->Pause();
    source->Resume();
    EXPECT_EQ(Heard(), 0) << "whatever the game does while it is minimised";
    late->Stop();
    WindowNotices()(WindowNotice::Restored);
    EXPECT_EQ(Heard(), 1);
    source->Play(AudioLibrary::FindClip("long"), 0.5f);
    EXPECT_EQ(Heard(), 0);
    for (int i = 0; i < 30; ++i) RunFrame();
    EXPECT_EQ(Heard(), 1);
    source->Stop();
    EXPECT_EQ(Heard(), 0);
}

TEST_F(Audio, ALoopGoesOnWhereASingleSoundEnds) {
    Ref<AudioSource> loop = Play("short"), later = Play("short"), once = Play("short");
    loop->SetLooping(true);
    EXPECT_TRUE(RunUntil([&] { return loop->IsHeard(); }));
    later->SetLooping(true);
    EXPECT_TRUE(RunUntil([&] { return !once->IsHeard(); }));
    RunFrame();
    once->SetLooping(true);
    RunFrame();
    EXPECT_TRUE(RunUntil([&] { return loop->IsHeard() && later->IsHeard(); }));
    EXPECT_FALSE(once->IsHeard()) << "a sound that has ended doesn't start again";
}

TEST_F(Audio, MusicWaitsUntilTheOldPieceHasFaded) {
    Ref<AudioSource> old = Play("music");
    old->SetLooping(true);
    EXPECT_TRUE(RunUntil([&] { return old->IsHeard(); }));
    old->SetVolume(0.5f);
    EXPECT_EQ(Mix_VolumeMusic(-1), 64);
    old->Pause();
    EXPECT_TRUE(Mix_PausedMusic());
    old->Resume();
    WindowNotices()(WindowNotice::Minimised);
    EXPECT_TRUE(Mix_PausedMusic());
    WindowNotices()(WindowNotice::Restored);
    EXPECT_FALSE(Mix_PausedMusic());
    DestroyNow(old->GetNode());
    Ref<AudioSource> next = Play("music");
    EXPECT_TRUE(RunUntil([&] { return next->IsHeard(); }));
    EXPECT_EQ(Mix_FadingMusic(), MIX_NO_FADING);
    EXPECT_EQ(Mix_VolumeMusic(-1), 128);
    next->Stop();
    EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(Audio, MusicGetsQuieterForCertainSounds) {
    frameclock::SetFixedStep(0.05);
    std::string path = Files::Join(Places::Data(), "cheer.wav");
    Files::Write(path, Wave(1));
    AudioLibrary::Add("cheer", {.files = {path}, .sinksMusic = true});
    Ref<AudioSource> music = Play("music");
    EXPECT_TRUE(RunUntil([&] { return music->IsHeard(); }));
    Ref<AudioSource> cheer = Play("cheer");
    EXPECT_TRUE(RunUntil([&] { return cheer->IsHeard(); }));
    for (int i = 0; i < 3; ++i) RunFrame();
    EXPECT_EQ(Mix_VolumeMusic(-1), 64);
    music->SetVolume(0.5f);
    EXPECT_EQ(Mix_VolumeMusic(-1), 32);
    EXPECT_EQ(music->Volume(), 0.5f);
    cheer->Stop();
    for (int i = 0; i < 10; ++i) RunFrame();
    EXPECT_EQ(Mix_VolumeMusic(-1), 45);
    for (int i = 0; i < 10; ++i) RunFrame();
    EXPECT_EQ(Mix_VolumeMusic(-1), 64);
}

TEST_F(Audio, SoundsInTheWorldArePannedByTheirPosition) {
    static std::atomic<int> left, right;
    left = right = 0;  // they keep their values when the test is repeated
    Mix_SetPostMix(
        [](void*, uint8_t* stream, int) {
            left = reinterpret_cast<int16_t*>(stream)[0];
            right = reinterpret_cast<int16_t*>(stream)[1];
        },
        nullptr);
    Ref<Camera> camera = Node::Create("camera")->AddComponent<Camera>();
    camera->SetMain(true);
    Rect view = camera->View();
    Ref<AudioSource> source = Play("long");
    EXPECT_TRUE(RunUntil([&] { return left > 1000; }));
    int full = left;
    source->SetInWorld(true);
    struct {
        float x, left, right;  // in view widths from the middle
    } places[] = {{0, 1, 1}, {0.25f, 0.8f, 1}, {-0.5f, 1, 0.6f}, {1.5f, 0.15f, 0.25f}, {-9, 0.25f, 0.15f}};
    for (auto [x, expectedLeft, expectedRight] : places) {
        source->GetNode()->SetPosition({x * view.width, 0, 0});
        EXPECT_TRUE(RunUntil([&, l = expectedLeft, r = expectedRight] {
            return std::abs(left - l * full) < full / 50 && std::abs(right - r * full) < full / 50;
        })) << x
            << ": " << left << " " << right;
    }
}

TEST(AudioDevice, IsOpenedAgainOnceTheSoundServerIsBack) {
    std::string server = Files::Join(Places::Data(), "server"), sound = Files::Join(server, "sound");
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", sound.c_str(), 1);
    Files::MakeFolder(server);
    SDL_InitSubSystem(SDL_INIT_EVENTS);  // as the window does; otherwise events would restart with the device
    ASSERT_TRUE(AudioDevice::Open());
    AudioLibrary::AddBytes("long", Wave(10));
    AudioLibrary::AddBytes("music", Wave(20));
    Ref<AudioSource> music = Audio::Play("music"), loop = Audio::Play("long"), once = Audio::Play("long");
    for (Ref<AudioSource> each : {music, loop}) each->SetLooping(true);
    music->SetVolume(0.5f);
    auto isHeard = [](const Ref<AudioSource>& source) { return source->IsHeard(); };
    EXPECT_TRUE(RunUntil([&] { return isHeard(music) && isHeard(loop) && isHeard(once); }));

    Files::Delete(server);
    SDL_Event lost{.adevice = {.type = SDL_AUDIODEVICEREMOVED, .which = 2}};
    SDL_PushEvent(&lost);
    for (int i = 0; i < 20; ++i) {  // enough for the first try to fail
        RunFrame();
        ASSERT_FALSE(AudioDevice::IsOpen() || isHeard(music));
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    loop->SetMuted(true);
    WindowNotices()(WindowNotice::Minimised);
    Files::MakeFolder(server);
    EXPECT_TRUE(RunUntil([&] { return isHeard(music) && isHeard(loop); }));
    EXPECT_FALSE(isHeard(once));
    EXPECT_EQ(Mix_VolumeMusic(-1), 64);
    EXPECT_EQ(Mix_Volume(0, -1), 0);
    EXPECT_TRUE(Mix_PausedMusic());
    WindowNotices()(WindowNotice::Restored);
    EXPECT_TRUE(RunUntil([&] { return Files::Read(sound).find_first_not_of('\0') != std::string::npos; }));
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

TEST(AudioWithoutDevice, OnlyLacksTheSound) {
    LogCapture log;
    setenv("SDL_AUDIODRIVER", "nonsense", 1);
    EXPECT_FALSE(AudioDevice::Open());
    EXPECT_TRUE(log.Has("no sound: "));
    AudioLibrary::AddBytes("a", Wave(1));
    Ref<AudioSource> source = Node::Create("source")->AddComponent<AudioSource>();
    source->Play(AudioLibrary::FindClip("a"));
    RunFrame();
    source->SetVolume(0.5f);
    source->Pause();
    source->Resume();
    source->SetLooping(true);
    RunFrame();
    source->Stop();
    EXPECT_EQ(AudioLibrary::FindClip("a")->Length(), 1);
    EXPECT_EQ(log.Text().find("Error"), std::string::npos);
}
