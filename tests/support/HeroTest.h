#pragma once

#include "Hero/HeroManager.h"
#include "platform/Label.h"
#include "platform/Random.h"
#include "proto/Bag.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "shared/heroes/HeroTables.h"
#include "support/GameTest.h"

// A fixture for tests with heroes. The constants are the ids of some heroes.
class HeroTest : public GameTest {
protected:
    static constexpr int kGuanYu = 10001, kZhangFei = 10002, kLiuBei = 10003, kZhaoYun = 10005, kHuangZhong = 10006,
                         kGuanPing = 10018, kCaoCao = 10051, kLuBu = 10151, kDiaoChan = 10152;

    HeroManager& heroes() { return HeroManager::instance(); }
    Hero& hero(int heroId) { return *heroes().getHero(heroId); }
    static int64_t uidOf(int heroId) { return 7000000 + heroId; }

    void setLord(int level, int64_t reserveExp = 0) {
        push<msg::msgs10200>("id: 1 level: " + std::to_string(level) + " reserveExp: " + std::to_string(reserveExp));
    }
    // Returns "hero_list {...}" for a hero whom the player owns. `more` contains other fields.
    static std::string card(int heroId, const std::string& more = {}, const char* name = "hero_list") {
        return std::string(name) + " { id: " + std::to_string(uidOf(heroId)) + " type_id: " + std::to_string(heroId) +
               " " + more + " } ";
    }
    // Gives the player heroes, and removes the requests that the client sends then.
    void own(const std::string& cards) {
        push<msg::msgs10400>(cards);
        push<msg::msgs10420>();
        clearSent();
    }
    // True if a button is red. This colour marks the most important action.
    static bool isUrged(const Node& owner, const char* button) {
        const Node& caption = *owner.need(button).getChildren().back()->getChildren().front();
        return static_cast<const Label&>(caption).getStyle().color == "lit";
    }
    void clearSent() {
        while (!nextSent().empty()) {
        }
    }
};
