#include "game/core/InfoController.h"

#include <gtest/gtest.h>

TEST(InfoController, HoldsTheLastRecordOfEachType) {
    World world;
    auto& info = InfoController::GetInstance();
    EXPECT_EQ(info.getInstanceInfo<std::string>(), nullptr);
    info.setInstanceInfo(std::string("old"));
    auto before = info.getInstanceInfo<std::string>();
    info.setInstanceInfo(std::make_shared<std::string>("new"));
    EXPECT_EQ(*before, "old"); // whoever reads keeps what he has
    EXPECT_EQ(*info.getInstanceInfo<std::string>(), "new");
    info.setInstanceInfo(5);
    info.resetInstanceInfo<std::string>();
    EXPECT_EQ(info.getInstanceInfo<std::string>(), nullptr);
    EXPECT_EQ(*info.getInstanceInfo<int>(), 5);
    info.resetInfoController();
    EXPECT_EQ(info.getInstanceInfo<int>(), nullptr);
}
