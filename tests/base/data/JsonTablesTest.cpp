#include "data/JsonTables.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

TEST(JsonTables, FindRecordsByTheirId) {
    static std::string asked;
    cfg::Tables tables([](std::string file) {
        asked += file + " ";
        return Json::Parse(R"([{"id": 7, "of": ")" + file + R"("}, {"id": "silver", "price": 5}])");
    });
    EXPECT_EQ(asked,
              "item_tbitem billing_tbbilling bonus_tbbonus magic_tbmagic land_tbland save_tbsave shop_tbshop "
              "limitshop_tblimitshop events_tbeventcontent events_tbeventmanager pkg_version_tbversion ");
    EXPECT_EQ((*tables.TbLimitShop.Get(7))["of"].AsText(), "limitshop_tblimitshop");
    EXPECT_EQ((*tables.TbItem.Get("silver"))["price"].AsInt(), 5);
    EXPECT_EQ(tables.TbItem.Get(8), nullptr);
    EXPECT_EQ(tables.TbVersion.DataList().size(), 2u);
    for (const char* damaged : {R"([{"name": "no id"}])", R"([{"id": 7}, {"id": 7}])"})
        EXPECT_THROW(cfg::Table(Json::Parse(damaged)), Error) << damaged;
}
