#include "Fight/FightResultBasePanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Activity/ActivityManager.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Home/MenuScene.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"

void FightResultBasePanel::initFailedGuide(Node& guides) {
    for (const auto& [name, type] :
         {std::pair("shengji", FailedJumpType::shengji), std::pair("shengxing", FailedJumpType::shengxing),
          std::pair("peiyang", FailedJumpType::peiyang)}) {
        if (Node* button = guides.find(std::string(name) + ".yuanbg"))
            button->onTap([this, type = type] { onFailedJump(type); });
    }
    if (Node* offer = guides.find("shouchong")) {
        constexpr int kGift = 10012;
        offer->setVisible(!ActivityManager::instance().isFirstPayFinish());
        creatItemNode(offer->need("item"), {kGift, 1});
        offer->need("bg").setTouch(
            {.onEnded = [this](const Touch&) { onFailedJump(FailedJumpType::shouchong); }, .isScale = false});
    }
}

std::string FightResultBasePanel::getJumpToTargetScene() const {
    return GamePlayer::instance().isInWorld() ? "WorldScene" : "MenuScene";
}

const Hero* FightResultBasePanel::getJumpTargetHero(FailedJumpType type) {
    constexpr int kMostStars = HeroUtil::kMaxStarLv * HeroUtil::kPhases, kWellTrained = 30;
    HeroManager& heroes = HeroManager::instance();
    const std::vector<const Hero*> group = heroes.getSaintInfo().getStrongestGroup();
    const auto canGrow = [type](const Hero* hero) {
        switch (type) {
            case FailedJumpType::shengji: return hero->getLevel() < GamePlayer::instance().getLevel();
            case FailedJumpType::shengxing: return hero->getTotalPhase() < kMostStars;
            default: return EquipManager::instance().getStrengthLvOf(*hero) < kWellTrained;
        }
    };
    if (const auto found = std::ranges::find_if(group, canGrow); found != group.end()) return *found;
    if (type == FailedJumpType::peiyang) return group.empty() ? nullptr : group.front();
    const std::vector<Hero*> all = heroes.getAllHeroGotWithSort([&](const Hero& hero) { return canGrow(&hero); });
    if (!all.empty()) return all.front();
    g_scene->say(type == FailedJumpType::shengji ? "Stage_noHeroToRaise" : "Stage_noHeroToStar");
    return nullptr;
}

void FightResultBasePanel::onFailedJump(FailedJumpType type) {
    PopDialogManager::Entry screen{.name = "NewActivity.ActivityFirstPayPanel", .level = DialogLevel::kTopLevel};
    if (type != FailedJumpType::shouchong) {
        const Hero* hero = getJumpTargetHero(type);
        if (!hero) return;
        screen.name = "Hero.HeroPanel";
        screen.arg = std::make_shared<nlohmann::json>(nlohmann::json{{"heroId", hero->getId()}, {"tab", "equip"}});
    }
    const std::string target = getJumpToTargetScene();
    screen.scenes = {target};  // it waits for that one
    const auto jump = [screen, callback = getSwitchSceneCallback()] {
        PopDialogManager::instance().addPopDialog(screen);
        if (callback) callback();
    };
    if (g_scene->getName() == target) return jump();
    if (target == "MenuScene") return switchScene<MenuScene>({.initHandler = jump});
    jump();
    switchScene(target);
}
