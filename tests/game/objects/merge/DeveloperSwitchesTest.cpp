#include <gmock/gmock.h>

#include "Merging.h"
#include "board/input/InputManager.h"
#include "core/app/DEBUG.h"
#include "engine/core/Log.h"
#include "engine/picking/Collider.h"
#include "objects/merge/LockCheck.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "tests/game/level/LevelLife.h"

TEST_F(Merging, DevelopersCanSwitchItOffAndLogDestroyedObjects) {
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

TEST_F(Merging, ErrorChecksRemoveSelectableObjectsWithoutACollider) {
    Play({"######"});
    int x = 0;
    for (auto [isSought, isForFingers] : {std::pair(false, true), {true, false}, {true, true}}) {
        DEBUG::S().CheckErrors_ThisIsASlowOperation = isSought;
        Kind("Seed").Selectable = isForFingers;
        Ref<DrawnObject> object = Kind("Seed").CreateInMetaCell(MetaCell(x++, 0, 1, 1));
        DestroyNow(object->GetComponent<BoxCollider>());
        RunFrame();
        EXPECT_EQ(bool(object), !(isSought && isForFingers));
    }
}

TEST_F(LevelLife, AnInputLockLeftOnIsFoundOnceNoDialogIsOpen) {
    Play();
    EXPECT_EQ(LocksLeftOn(), "");
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create("A quiet morning", "The dew has settled."));
    InputManager::S().IsZoomDisabled = true;
    auto wait = [] {
        for (int i = 0; i < 30; ++i) RunFrame();
    };
    wait();
    EXPECT_EQ(LocksLeftOn(), "");
    PopupManager::HideCurrent();
    wait();
    EXPECT_THAT(LocksLeftOn(), testing::HasSubstr("the camera doesn't zoom"));
}
