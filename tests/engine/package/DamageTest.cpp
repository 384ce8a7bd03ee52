// Whatever bytes a packaged file contains, its reader must log a line at most, and return none or a
// placeholder, so that the game can go on.
#include <gtest/gtest.h>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundClip.h"
#include "engine/bundles/SpriteAtlas.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Frame.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"
#include "engine/templates/Template.h"
#include "engine/text/Localization.h"

namespace {
/// A tenth of a second of silence.
std::string Wave() {
    auto number = [](uint32_t value, int size) {
        return std::string(reinterpret_cast<char*>(&value), size_t(size));
    };
    std::string samples(4410 * 2, '\0');
    return "RIFF" + number(uint32_t(samples.size()) + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) +
           number(1, 2) + number(44100, 4) + number(88200, 4) + number(2, 2) + number(16, 2) + "data" +
           number(uint32_t(samples.size()), 4) + samples;
}

const std::pair<const char*, std::string> k_files[] = {
    {"Box.node", R"({"position":[1,2],"SpriteRenderer":{"sprite":"board/a","material":"Grey"},
                     "children":[{"name":"Kid","UiLabel":{"text":"[ff0000]hi[-]","style":{"size":20}}}]})"},
    {"One.scene",
     R"([{"name":"a","extends":"Box"},{"name":"b","Camera":{"size":2},"UiScrollView":{"content":"/a"}}])"},
    {"Grey.material", R"({"_Saturation":0.2,"_Value":1})"},
    {"board.json",
     R"({"picture":"board.png","pixelsPerUnit":100,"sprites":{"a":{"area":[0,0,8,8],"size":[8,8]}}})"},
    {"board.png", Image(8, 8).EncodePng()},
    {"terms/Script.csv", "Term,en,de\nOkay,\"Okay, then\",Gut\n"},
    {"sounds.json",
     R"({"clips":{"click":{"files":["click.wav"]},"clack":{"files":["click.wav"],"climbs":true}},
         "bundles":{"taps":["click","clack"]}})"},
    {"click.wav", Wave()},
};

void UseAll() {
    AtlasRequests::AnswerFrom(Places::Package());
    AudioLibrary::Load();
    Localization::Initialize();
    Localization::Get("Script/Okay");
    Material::Find("Grey");
    if (Ptr<Template> box = FindTemplate("Box")) box->Create();
    Scenes::Load("One");
    Ref<AudioSource> source = Node::Create("sound")->AddComponent<AudioSource>();
    source->Play(AudioLibrary::FindClip("click"));
    for (int i = 0; i < 4; ++i) RunFrame();
}
}  // namespace

TEST(Package, SurvivesAnyDamagedFile) {
    std::string package = Places::Package();
    Places::SetPackage(Places::Data() + "/package");
    Files::MakeFolder(Places::Package() + "/terms");
    for (int round = 0; round < 400; ++round) {
        EngineRandom::Seed(uint64_t(round));
        for (auto [name, bytes] : k_files) {
            int changes = EngineRandom::Int(0, 4);
            while (changes-- > 0)
                bytes[size_t(EngineRandom::Int(0, int(bytes.size())))] = char(EngineRandom::Int(0, 256));
            if (EngineRandom::Int(0, 8) == 0) bytes.resize(size_t(EngineRandom::Int(0, int(bytes.size()))));
            Files::Write(Places::Package() + "/" + name, bytes);
        }
        UseAll();
        ResetEngine();
        background::SetInOrder(true);
        frameclock::SetFixedStep(1 / 60.0);
    }
    // The same files undamaged: all of them are really read.
    for (const auto& [name, bytes] : k_files) Files::Write(Places::Package() + "/" + name, bytes);
    UseAll();
    EXPECT_TRUE(FindTemplate("Box"));
    EXPECT_TRUE(Material::Find("Grey"));
    EXPECT_TRUE(FindSprite("board/a"));
    EXPECT_TRUE(AudioLibrary::FindClip("click"));
    EXPECT_EQ(Localization::Get("Script/Okay"), "Okay, then");
    EXPECT_EQ(Scenes::Active(), "One");
    Places::SetPackage(package);
}
