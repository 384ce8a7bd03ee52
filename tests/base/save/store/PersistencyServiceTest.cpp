#include "save/store/PersistencyService.h"

#include <gtest/gtest.h>

#include "core/services/ServiceLocator.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "save/store/Crypter.h"
#include "save/store/PreferenceStoreAdapter.h"
#include "save/store/ZoLocalSaveManager.h"
#include "save/store/ZoPersistance.h"
#include "save/store/ZoSaveDirectory.h"

namespace {
/// The service as the next start of the game finds it.
IPersistencyService& Started() {
    static Shared<PersistencyService> service;
    service = Make<PersistencyService>();
    service->Awake();
    return *service;
}
}  // namespace

TEST(PersistencyService, ValuesOfEachTypeOutliveTheProcess) {
    IPersistencyService& before = Started();
    before.SetInt("both", 3);
    before.SetString("text", "a||b");
    before.SetLong("long", 1LL << 40);
    before.SetFloat("float", 1.5f);
    before.SetBool("bool", true);
    before.SetString("ProgressionDupe_Case_1x1_77", "old", true);

    IPersistencyService& after = Started();
    EXPECT_EQ(after.GetInt("both"), 3);
    EXPECT_EQ(after.GetString("text"), "a||b");
    EXPECT_EQ(after.GetLong("long"), 1LL << 40);
    EXPECT_EQ(after.GetString("long", "none"), "none");
    EXPECT_EQ(after.GetFloat("float"), 1.5f);
    EXPECT_TRUE(after.GetBool("bool"));
    EXPECT_FALSE(after.HasKey("ProgressionDupe_Case_1x1_77"));
    EXPECT_FALSE(Preferences::Has("ProgressionDupe_Case_1x1_77"));
    after.Remove("text");
    after.PersistData();

    IPersistencyService& last = Started();
    EXPECT_FALSE(last.HasKey("text"));
    last.DeleteAll();
    EXPECT_TRUE(Started().GetKeys().empty());
}

TEST(PersistencyService, AdditionalStoresAreSynchronised) {
    struct Place : IDataStoreAdapter {
        void Set(const std::string& key, const Value& value) override { values[key] = value; }
        std::optional<Value> Get(const std::string& key) const override { return values.at(key); }
        std::vector<std::string> GetKeys() const override {
            std::vector<std::string> keys;
            for (const auto& entry : values) keys.push_back(entry.first);
            return keys;
        }
        void Remove(const std::string& key) override { values.erase(key); }
        void DeleteAll() override { values.clear(); }
        void PersistData() override { saved = values; }
        std::map<std::string, Value> values, saved;
    };
    IPersistencyService& service = Started();
    auto& places = dynamic_cast<PersistencyService&>(service);
    service.SetInt("both", 1);
    service.SetString("here", "text");
    auto place = Make<Place>();
    place->values = {{"both", 2}, {"there", int64_t(3)}};
    places.AddDatabase(place);
    places.AddDatabase(place);
    EXPECT_EQ(places.QueryDatabase().size(), 2u) << "the preferences and this one";
    EXPECT_EQ(service.GetLong("there"), 3);
    EXPECT_EQ(places.Get("there"), IDataStoreAdapter::Value(int64_t(3)));
    EXPECT_FALSE(places.Get("nowhere"));
    service.SetBool("new", true, true);
    service.Remove("here");
    EXPECT_EQ(place->values, (std::map<std::string, IDataStoreAdapter::Value>{
                                 {"both", 1}, {"new", true}, {"there", int64_t(3)}}));
    EXPECT_TRUE(place->saved.contains("new"));
    places.RemoveDatabase(place);
    service.SetInt("both", 5);
    EXPECT_EQ(std::get<int>(place->values["both"]), 1);
    EXPECT_EQ(Started().GetLong("there"), 3) << "it is kept";
}

TEST(PreferenceStoreAdapter, KeepsTypesEvenWhenTheyAreStoredAsText) {
    const std::map<std::string, IDataStoreAdapter::Value> values = {
        {"int", 3}, {"long", int64_t(4)}, {"float", 2.f}, {"text", "5"}, {"bool", false}};
    Preferences::SetInt("int", 9);
    for (bool onlyUseStrings : {false, true}) {
        PreferenceStoreAdapter before(onlyUseStrings, "mine.");
        for (const auto& [key, value] : values) before.Set(key, value);
        before.PersistData();
        EXPECT_EQ(Preferences::GetText("mine.int").empty(), !onlyUseStrings);
        PreferenceStoreAdapter after(onlyUseStrings, "mine.");
        EXPECT_EQ(after.GetKeys().size(), values.size());
        EXPECT_EQ(after.GetTypeCount(2.f), onlyUseStrings ? 5 : 1);
        for (const auto& [key, value] : values) EXPECT_EQ(after.Get(key), value) << key;
    }
    EXPECT_EQ(Preferences::GetInt("int"), 9) << "it belongs to others";
    EXPECT_TRUE(PreferenceStoreAdapter().GetKeys().empty());
}

TEST(PersistencyService, BackgroundWritesDontUndoNewerOnes) {
    IPersistencyService& before = Started();
    before.SetInt("value", 1);
    before.PersistDataSoon();
    RunFrame();
    ResetEngine();
    IPersistencyService& after = Started();
    EXPECT_EQ(after.GetInt("value"), 1);
    after.SetInt("value", 2);
    after.PersistDataSoon();
    after.SetInt("value", 3, true);  // at once, whether the worker has started or not
    RunFrame();
    ResetEngine();
    EXPECT_EQ(Started().GetInt("value"), 3);
}

TEST(ZoPersistance, KeepsOneValuePerKey) {
    EXPECT_FALSE(ZoPersistance::Has("ways"));
    EXPECT_TRUE(ZoPersistance::GetObject<std::vector<int>>("ways").empty());
    ZoPersistance::SetObject("ways", std::vector{3, 5});
    EXPECT_EQ(ZoPersistance::GetObject<std::vector<int>>("ways"), (std::vector{3, 5}));
    Preferences::SetText("ways", "[3, ");
    LogCapture log;
    EXPECT_TRUE(ZoPersistance::GetObject<std::vector<int>>("ways").empty());
    EXPECT_TRUE(log.Has("Exception while deserialing data: [3, "));
    ZoPersistance::Delete("ways");
    EXPECT_FALSE(ZoPersistance::Has("ways"));
}

TEST(ZoSaveDirectory, RemembersThePreviousFolder) {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    using Folder = ZoSaveDirectory;
    EXPECT_EQ(Folder::GetFullPath(Folder::current()), Places::Data());
    std::string name = Folder::GetNewName();
    EXPECT_TRUE(name.starts_with("save_1") && name.size() == 23) << name;
    Folder::Change(name);
    EXPECT_EQ(Folder::current(), name);
    EXPECT_EQ(Folder::previous(), Places::Data());
    Folder::Change("/old/place/save_2/");
    EXPECT_EQ(Folder::current(), "save_2");
    EXPECT_EQ(Folder::previous(), Files::Join(Places::Data(), name));
    Folder::DeletePrevious();
    EXPECT_EQ(Folder::current() + Folder::previous(), "save_2");
    Folder::Clear();
    EXPECT_EQ(Folder::current(), "");
}

TEST(ZoLocalSaveManager, BacksUpOnlyIntactFilesAndReplacesNoCopy) {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    ZoLocalSaveManager saves("files");
    for (const char* id : {"one", "two", "two_BACKUP", "three_TEMP"}) saves.SaveBinaryData(id, id);
    std::string target = Files::Join(Places::Data(), "copies");
    Files::MakeFolder(target);
    saves.BackupAllSaveFiles(target);
    EXPECT_EQ(Files::List(target), (std::vector<std::string>{"one.txt", "two.txt"}));
    EXPECT_EQ(Files::Read(Files::Join(target, "two.txt")), Files::Read(saves.GetFilePath("two")));
    saves.SaveBinaryData("new", "one");
    std::string copy = Files::Read(Files::Join(target, "one.txt"));
    EXPECT_THROW(saves.BackupAllSaveFiles(target), InvalidOperation);
    EXPECT_EQ(Files::Read(Files::Join(target, "one.txt")), copy);

    EXPECT_FALSE(saves.DeleteFolder(false)) << "it isn't empty";
    EXPECT_EQ(saves.GetBinaryFileCount(), 4);
    EXPECT_TRUE(saves.DeleteFolder(true));
    EXPECT_FALSE(Files::Exists(saves.GetSavePath()));
    EXPECT_FALSE(ZoLocalSaveManager("").DeleteFolder(true));
    EXPECT_TRUE(Files::Exists(target));
}

TEST(LocalFileReader, ReadsLinesAndThenTheRest) {
    std::string path = Files::Join(Places::Data(), "lines.txt");
    LocalFileReader missing(path);
    EXPECT_FALSE(missing.ReadToEnd());
    Files::Write(path, "one\r\ntwo\nthree");
    LocalFileReader reader(path);
    EXPECT_EQ(reader.ReadLine(), "one");
    EXPECT_EQ(reader.ReadToEnd(), "two\nthree");
    EXPECT_FALSE(reader.ReadToEnd());
}
