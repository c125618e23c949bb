#pragma once

#include "Campaign/GameStageManager.h"
#include "proto/Achievement.pb.h"
#include "proto/Copy.pb.h"
#include "support/HeroTest.h"

// A fixture for the campaign. The player is a lord of level 12 with seven heroes.
class StageTest : public HeroTest {
protected:
    static constexpr int kOwned[] = {kGuanYu, kZhangFei, kLiuBei, kZhaoYun, kHuangZhong, kCaoCao, kDiaoChan};

    void SetUp() override {
        HeroTest::SetUp();
        scene().setType(SceneType::kHomeScene);
        setLord(12);
        push<msg::msgs10201>("type: 5 value: 100");
        std::string cards;
        for (const int heroId : kOwned) cards += card(heroId, "level: 10");
        push<msg::msgs10400>(cards);
        reply<msg::msgs10420>();
        clearSent();
    }
    GameStageManager& campaign() { return GameStageManager::instance(); }
    // Sets how many stars the first stages have, and the line-up.
    void setStages(const std::vector<int>& stars, const std::vector<int>& heroes = {}, const std::string& more = {}) {
        std::map<int, std::string> chapters;
        for (size_t i = 0; i < stars.size(); ++i) {
            const int id = static_cast<int>(i) + 1;
            chapters[campaign().getStage(id)->getChapterId()] += "copy_list { copy_id: " + std::to_string(id) +
                                                                 " star: " + std::to_string(stars[i]) + " " + more +
                                                                 " } ";
        }
        std::string text = "last_refresh_time: " + std::to_string(GamePlayer::instance().getServerTime());
        for (const auto& [id, copies] : chapters)
            text += " chapter_list { chapter_id: " + std::to_string(id) + " " + copies + "}";
        for (const int heroId : heroes) text += " card_list: " + std::to_string(heroId ? uidOf(heroId) : 0);
        push<msg::msgs10700>(text);
    }
    static std::string cardList(const std::vector<int>& heroes) {
        std::string text;
        for (const int heroId : heroes)
            text += (text.empty() ? "" : " ") + ("card_list: " + std::to_string(heroId ? uidOf(heroId) : 0));
        return text;
    }
    // Returns the report of a fight. With the default state, the player wins.
    static std::string report(int id, int state = 1) {
        const std::string now = std::to_string(GamePlayer::instance().getServerTime());
        const std::string side = "{ id: 1 card_list { card_type: 10001 init_pos: 1 force_num: 100 owner_id: 1 } } ";
        return "report { id: " + std::to_string(id) + " state: " + std::to_string(state) + " start_time: " + now +
               " end_time: " + now + "9 attack " + side + "defence " + side + "}";
    }
    // Closes the panel after a fight with a tap anywhere, and waits until the home screen is open.
    void leave() {
        wait(1);
        tapAt({20, 20});
        wait(0.5f);
        reply<msg::msgs11900>();
        wait(2);
    }
};
