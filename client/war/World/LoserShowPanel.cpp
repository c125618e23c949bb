#include "Dialog.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/FindIn.h"
#include "Util/Text.h"
#include "World/WorldMapManager.h"
#include "platform/Art.h"
#include "platform/Label.h"

// Tells the player that he has defeated a lord, and what he has gained. If the player himself has been defeated, the
// dialog says that he is out.
class LoserShowPanel : public Dialog {
public:
    struct Args {
        int64_t coin = 0, food = 0;
        int city_num = 0;
        std::string name, kill_name, city_name;
        bool chicken_dinner = false;  // shows 旗开得胜 as the title; no code sets it
        bool isPlayer = false;
        FIELDS(coin, food, city_num, name, kill_name, city_name, chicken_dinner, isPlayer);
    };
    explicit LoserShowPanel(Args args) : m_args(std::move(args)) {
        fileName = "GameScene/NodeUI/WorldLoser";
        isQuickExit = true;
    }

protected:
    void initNode() override {
        const auto& roles = WorldMapManager::instance().getRoles();
        const WorldRole* loser = findIn(roles, m_args.name, &WorldRole::name);
        need<Art>("banner").setArt({.name = "fallen", .tones = loser ? loser->getTones() : "", .scale = 1.7f});
        need<Label>("mark").setString(loser ? loser->mark : Text::getChar(m_args.name, 1));
        need<Label>("title").setString(m_args.chicken_dinner ? Serialize::text("World_first")
                                                             : Serialize::format("World_beaten", m_args.name));
        need<Label>("name").setString(Serialize::format("World_beatenBy", m_args.kill_name, m_args.city_name));
        need<Label>("spoils").setString(
            m_args.isPlayer ? Serialize::text("World_ownEnd")
                            : Serialize::format("World_spoils", m_args.food, m_args.coin, m_args.city_num));
        ViewUtil::pulse(need("continue"));
    }
    void onTouchMask(const Touch&) override { close(); }

private:
    const Args m_args;
};
REGISTER_DIALOG(LoserShowPanel, "World.LoserShowPanel");

// Opens after a stratagem has revealed that the chosen city is its owner's main city.
class MainCityShowPanel : public Dialog {
public:
    MainCityShowPanel() { fileName = "GameScene/NodeUI/WorldMainCity"; }

protected:
    void initNode() override { ViewUtil::pulse(need("continue")); }
    void onTouchMask(const Touch&) override { close(); }
};
REGISTER_DIALOG(MainCityShowPanel, "World.MainCityShowPanel");
