#include "save/store/PersistencyService.h"

#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/files/Preferences.h"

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

TEST(PersistencyService, AWorkerWritesWithoutUndoingWhatIsNewer) {
    IPersistencyService& before = Started();
    before.SetInt("value", 1);
    before.PersistDataSoon();
    RunFrame();
    ResetEngine();
    IPersistencyService& after = Started();
    EXPECT_EQ(after.GetInt("value"), 1);
    after.SetInt("value", 2);
    after.PersistDataSoon();
    after.SetInt("value", 3, true);  // at once, whether the worker has begun or not
    RunFrame();
    ResetEngine();
    EXPECT_EQ(Started().GetInt("value"), 3);
}
