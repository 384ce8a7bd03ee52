#include "Merging.h"
#include "devtools/DEBUG.h"
#include "engine/core/Log.h"
#include "engine/picking/Collider.h"

TEST_F(Merging, DevelopersCanSwitchItOffAndWatch) {
    Play({"######", "######"});
    for (int x : {0, 1}) Put("Seed", x, 0);
    Ref<DrawnObject> last = Put("Seed", 5, 1);
    DEBUG::S().DisableMatching = true;
    Drop(last, 2, 0);
    Wait(2);
    EXPECT_EQ(Count("Seed"), 3);
    DEBUG::S().DisableMatching = false;
    DEBUG::S().PrintObjectDestruction = true;
    LogCapture log;
    Drop(last, 3, 0);
    Drop(last, 2, 0);
    Wait(2);
    EXPECT_EQ(Count("Sprout"), 1);
    EXPECT_TRUE(log.Has("Destroyed: ")) << log.Text();
}

TEST_F(Merging, AnObjectThatNobodyCanTouchGoesWhenErrorsAreSought) {
    Play({"######"});
    for (bool isSought : {false, true}) {
        DEBUG::S().CheckErrors_ThisIsASlowOperation = isSought;
        Ref<DrawnObject> object = Kind("Seed").CreateInMetaCell(MetaCell(isSought, 0, 1, 1));
        DestroyNow(object->GetComponent<BoxCollider>());
        RunFrame();
        EXPECT_EQ(bool(object), !isSought);
    }
}
