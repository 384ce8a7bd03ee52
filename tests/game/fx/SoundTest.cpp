#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <set>

#include "core/game/Game.h"
#include "creatures/Monster.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/SoundFile.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Resources.h"
#include "engine/templates/Template.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "sound/AudioManager.h"
#include "sound/Component_PlayingAudio.h"
#include "sound/MusicManager.h"
#include "tests/RunUntil.h"

namespace {
/// The packaged sounds, and the players for them in a scene.
struct Sounds : testing::Test {
    Ref<Node> manager;
    void SetUp() override {
        AudioLibrary::Load();
        manager = FindTemplate("SceneSounds")->Create();
    }
    static void Run(double seconds) {
        for (int i = 0; i < int(seconds * 60 + 0.5); ++i) RunFrame();
    }
    static int Playing() { return AudioManager::S().PlayingAudioCnt; }
    /// The latest one that plays only once.
    Ref<AudioSource> Latest() const {
        return manager->Child(manager->ChildCount() - 1)->GetComponent<AudioSource>();
    }
};

struct Music : Sounds {
    Ref<MusicManager> music;
    Ref<Component_PlayingAudio> player;
    void SetUp() override {
        Sounds::SetUp();
        music = MusicManager::Instance();
        player = music->AudioPlayer();
    }
    static void Enter(bool isCamp) {
        Shared<Level> level = Make<Level>();
        level->Data.IsAHomeArea = isCamp;
        Game::S().CurrentLevel = level;
    }
    std::string Track() const {
        return music->GetCurrentMusicTrack() ? music->GetCurrentMusicTrack()->Name() : "";
    }
    float Volume() const { return player->Source()->Volume(); }
};
}  // namespace

TEST_F(Sounds, AreNeverTooManyAtOnce) {
    AudioManager::Play("SFX_SelectObject1");
    AudioManager::Play("SFX_SelectObject1");
    EXPECT_EQ(Playing(), 1) << "only once per frame";
    for (int i = 0; i < 20; ++i) {
        RunFrame();
        AudioManager::Play("SFX_LevelComplete_5");
    }
    EXPECT_EQ(Playing(), 15);
    Run(6);
    EXPECT_EQ(Playing(), 0);
    AudioManager::S().IsSoundOn = false;
    AudioManager::Play("SFX_SelectObject1");
    EXPECT_EQ(AudioManager::LoopAt("SFX_EnemyChannelMagic_LOOP", manager), -1);
    EXPECT_EQ(Playing(), 0);
}

TEST_F(Sounds, LoopsEndWithTheirSourceAndOthersPlayToTheirEnd) {
    Ref<Node> opened = Node::Create("opened"), hidden = Node::Create("hidden"),
              dragon = Node::Create("dragon");
    AudioManager::PlayAt("SFX_OpenChest_HighLevel", opened);
    Destroy(opened);
    Run(2.2);
    EXPECT_EQ(Playing(), 1);
    Run(0.4);
    EXPECT_EQ(Playing(), 0);
    int burning = AudioManager::LoopAt("SFX_DragonFireballBurn_LOOP", dragon);
    int humming = AudioManager::LoopAt("SFX_EnemyChannelMagic_LOOP", dragon);
    EXPECT_EQ(burning, 2);
    EXPECT_EQ(humming, 3);
    Run(3);
    EXPECT_EQ(dragon->ChildCount(), 2) << "loops continue";
    AudioManager::StopLoop(burning);
    AudioManager::StopLoop(77);
    hidden->SetActive(false);
    RunFrame();
    EXPECT_EQ(AudioManager::LoopAt("SFX_Nothing", dragon), -1);
    AudioManager::PlayAt("SFX_LevelComplete_3", hidden);
    EXPECT_EQ(AudioManager::LoopAt("SFX_EnemyChannelMagic_LOOP", hidden), -1);
    EXPECT_EQ(Playing(), 0) << "hidden objects make no sound";
    EXPECT_EQ(dragon->ChildCount(), 1);
    AudioManager::S().IsSoundOn = false;
    RunFrame();
    EXPECT_EQ(dragon->ChildCount(), 0) << "the player has turned sounds off";
    AudioManager::S().IsSoundOn = true;
    AudioManager::LoopAt("SFX_EnemyChannelMagic_LOOP", dragon);
    Destroy(dragon);
    RunFrame();
    EXPECT_TRUE(AudioManager::S().Loops.IsEmpty());
}

TEST_F(Sounds, BundlesReturnTheRequestedClip) {
    auto names = [](BundlePlayTypeID type, std::initializer_list<int> levels) {
        std::string text;
        for (int level : levels)
            text += AudioManager::GetClip("SFX_Bundle_WinQualityStamps", type, level)->Name().back();
        return text;
    };
    EXPECT_EQ(names(BundlePlayTypeID::Sequential, {0, 0, 0, 0, 0}), "12312");
    AudioManager::ResetSequentialPlayIndicesForAllBundles();
    EXPECT_EQ(names(BundlePlayTypeID::Sequential, {0}), "1");
    EXPECT_EQ(names(BundlePlayTypeID::BasedOnItemLevel, {-4, 0, 1, 2, 3, 4}), "111231");
    LogCapture log;
    EXPECT_TRUE(AudioManager::GetClip("SFX_Bundle_WinQualityStamps", BundlePlayTypeID::BasedOnItemLevel));
    EXPECT_TRUE(log.Has("no item level was passed in"));
    EXPECT_FALSE(AudioManager::GetClip("SFX_Nothing"));
    EXPECT_TRUE(AudioManager::GetClip("SFX_Bundle_WinQualityStamps", BundlePlayTypeID(7)));
    EXPECT_TRUE(log.Has("Unimplemented BundlePlayTypeID in AudioBundle.GetClip(): 7"));
}

TEST_F(Sounds, ThatLostTheirSourceStillMakeRoomForOthers) {
    AudioManager::Play("SFX_SelectObject1");
    Destroy(Ref<Component>(Latest()));
    LogCapture log;
    Run(3);
    EXPECT_EQ(Playing(), 0);
    EXPECT_TRUE(log.Has("AudioManager is trying to destroy an audio clip that is null."));
}

TEST_F(Music, FadesBetweenSilenceAndItsBaseline) {
    player->InitMusic(AudioLibrary::FindClip("Morning_Ferry"), 0.6f, 0, true, 1);
    EXPECT_EQ(Volume(), 0);
    Run(0.5);
    EXPECT_NEAR(Volume(), 0.3f, 0.02f);
    Run(0.6);
    player->FadeToSoft(1);
    Run(1.1);
    EXPECT_NEAR(Volume(), 0.15f, 0.001f);
    EXPECT_EQ(player->State(), AudioStateID::PlayingNormally);
    player->Pause(false);
    EXPECT_EQ(player->State(), AudioStateID::Paused);
    player->UnPause(false);
    EXPECT_EQ(player->State(), AudioStateID::PlayingNormally);
    player->Pause(true);
    Run(1.1);
    EXPECT_EQ(player->State(), AudioStateID::Paused);
    EXPECT_EQ(Volume(), 0);
    player->FadeOut(1);
    EXPECT_EQ(player->State(), AudioStateID::Paused) << "it is already silent";
    music->TryStartOrContinueTrack();
    Run(1.1);
    EXPECT_NEAR(Volume(), 0.6f, 0.001f);
    EXPECT_EQ(player->State(), AudioStateID::PlayingNormally);
    player->SetBaseVolume(0.2f);
    EXPECT_NEAR(Volume(), 0.6f, 0.001f);
    player->ResetVolume();
    EXPECT_EQ(Volume(), 0.2f);
    player->SetCurrentVolume(0, true);  // the player has turned sounds off
    player->FadeOut(1);
    EXPECT_EQ(Volume(), 0);
}

TEST_F(Music, CanStillStartAfterAnEarlyFadeOut) {
    Enter(false);
    player->FadeOut(1);
    Run(2);
    ASSERT_TRUE(player);
    LogCapture log;
    music->BeginNextTrack();
    EXPECT_TRUE(log.Has("cannot play next track because m_nextTrack is null."));
    music->TryStartOrContinueTrack();
    EXPECT_NE(Track(), "");
}

TEST_F(Music, FollowsThePlayerFromPlaceToPlace) {
    Enter(true);
    music->StartTrack();
    EXPECT_EQ(Track(), "Morning_Ferry");
    EXPECT_EQ(player->Baseline(), 0) << "all dragons are asleep";
    Monster::S().ActiveMonsters.Add(Node::Create("dragon")->AddComponent<Monster>());
    music->StopTrack();
    MusicManager::S().HomeMusicIndex = 99;
    music->StartTrack();
    EXPECT_FLOAT_EQ(player->Baseline(), 0.8f);
    Enter(false);
    Game::S().CurrentLevel->Data.MusicTrackIndex = 7;  // no track has this number
    music->StartTrack();
    EXPECT_EQ(Track(), "Morning_Ferry") << "it fades out first";
    Run(0.5);
    music->RequestTrack(AudioLibrary::FindClip("Paper_Lanterns"), 0.5f, true, 1, 0, false, 1);
    EXPECT_EQ(Track(), "Paper_Lanterns") << "the later request wins immediately";
    Game::S().CurrentLevel = nullptr;
    Game::S().GameState = GameStateID::WorldMap;
    music->StartTrack();
    Run(1.1);
    EXPECT_EQ(Track(), "Above_the_Clouds");
    music->MusicToggled(false);
    EXPECT_TRUE(player->Source()->IsMuted());
    EXPECT_GT(Volume(), 0);
}

TEST_F(Music, EachLevelHasItsPiece) {
    ConfigMgr::Instance()->Init();
    std::set<std::string> pieces;
    for (const char* id :
         {"Level_Start_1", "Level_Start_2", "Level_Start_3", "Level_Grasslands_5_Challenge1"}) {
        Enter(false);
        Game::S().CurrentLevel->Data = *ConfigMgr::Instance()->GetLevels().Get(id);
        for (int step : {0, 1}) {
            if (step == 1 && !Game::S().CurrentLevel->Data.IsChallenge) continue;
            Game::S().CurrentLevel->MusicStep = step;
            music->StartTrack();
            Run(1.1);
            pieces.insert(Track());
        }
    }
    EXPECT_EQ(pieces.size(), 4u);
    ConfigMgr::Instance()->GetLevels().LoadAll([this](const std::string& id, const LevelData& level) {
        if (!level.EnemyScenarioID.empty())
            EXPECT_EQ(music->LevelTracks().at(size_t(level.MusicTrackIndex))->Name(), "On_Tiptoe") << id;
    });
}

TEST_F(Sounds, ArePannedByTheirPlaceOnTheBoard) {
    Ref<Camera> camera = Node::Create("camera")->AddComponent<Camera>();
    camera->SetMain(true);
    camera->SetMask(1);
    auto balance = [&](int layer) {
        Ref<Node> place = Node::Create("place");
        place->SetLayer(layer);
        place->SetPosition({camera->View().width / 2, 0, 0});
        AudioManager::PlayAt("SFX_SelectObject1", place);
        RunFrame();
        return Latest()->HeardBalance();
    };
    EXPECT_NEAR(balance(0).left, 0.6f, 0.001f);
    EXPECT_EQ(balance(5), Balance()) << "the interface is in the middle";
}

TEST_F(Sounds, AreHeardAtOnceEvenWhileMusicStarts) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(AudioDevice::Open());
    background::SetInOrder(true);
    AudioLibrary::DecodeShort();
    RunFrame();
    background::SetInOrder(false);
    MusicManager::Instance()->RequestTrack(AudioLibrary::FindClip("Morning_Ferry"), 1, false, 0, 0, false, 0);
    AudioManager::Play("SFX_Bundle_Match3_Object");
    Run(2 / 60.0);
    EXPECT_TRUE(Latest()->IsHeard());
    EXPECT_TRUE(RunUntil([] { return MusicManager::Instance()->AudioPlayer()->Source()->IsHeard(); }));
}

TEST_F(Music, GetsQuieterDuringACheer) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(AudioDevice::Open());
    music->RequestTrack(AudioLibrary::FindClip("Morning_Ferry"), 1, false, 0, 0, false, 0);
    EXPECT_TRUE(RunUntil([this] { return player->Source()->IsHeard(); }));
    AudioManager::Play("SFX_SelectObject1");
    Run(0.5);
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME);
    AudioManager::Play("SFX_LevelComplete_1");
    EXPECT_TRUE(RunUntil([] { return Mix_VolumeMusic(-1) == MIX_MAX_VOLUME / 2; }));
}

TEST_F(Sounds, AllCanBeDecoded) {
    SoundIndex index = Resources::LoadSettings<SoundIndex>("sounds").value();
    EXPECT_GT(index.clips.Count(), 239);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(AudioDevice::Open());
    for (const auto& [name, clip] : index.clips) {
        EXPECT_GT(AudioLibrary::FindClip(name)->Length(), 0.04f) << name;
        for (Ptr<SoundFile> recording : AudioLibrary::FindClip(name)->Recordings()) {
            Shared<DecodedSound> sound;
            RunUntil([&] { return (sound = recording->Sound()) || recording->IsDamaged(); });
            EXPECT_TRUE(sound) << name;
        }
    }
}
