/*
 * Checks that the resources registered for a scene name are loaded over the following frames, with
 * callbacks for progress and for the end. The name of the scene loaded last is remembered.
 */
#include "Unused/ResourceLoad.h"

#include "support/GameTest.h"

TEST_F(GameTest, ResourcesOfSceneAreLoadedWithProgress) {
    ResourceLoad::addSet("Fight", [] { return ResourceLoad::Set{.skeletons = {"GuanYu", "ZhangFei"}}; });
    std::vector<float> percents;
    int finished = 0;
    ResourceLoad loader(
        "Fight", {.onLoading = [&](float percent) { percents.push_back(percent); }, .onFinish = [&] { ++finished; }});
    loader.scheduleUpdate();
    wait(0.1f);
    EXPECT_EQ(percents, std::vector<float>{100});
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(ResourceLoad::getLastSceneType(), "Fight");

    ResourceLoad empty("MenuScene", {.onFinish = [&] { ++finished; }});
    empty.update();
    EXPECT_EQ(finished, 2);

    auto& errors = expectErrors();
    ResourceLoad::forceLoad("Nowhere");
    EXPECT_EQ(errors, std::vector<std::string>{"not found resource:Nowhere"});
    // A name without resources is reported and doesn't replace the remembered name.
    EXPECT_EQ(ResourceLoad::getLastSceneType(), "MenuScene");
}
