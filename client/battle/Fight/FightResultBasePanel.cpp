#include "Fight/FightResultBasePanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Activity/ActivityManager.h"
#include "Bag/DepotManager.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Home/MenuScene.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"

namespace {

bool canStrengthen(const Equip& equip) {
    const EquipUpConfig* next = equip.getStrengthUpConfig();
    return next && equip.getStrengthLv() < HeroUtil::kMaxStrengthLv &&
           GamePlayer::instance().getLevel() >= next->player_level &&
           std::ranges::all_of(next->way(StrengthenType::kLow).cost, [](const auto& cost) {
               return DepotManager::instance().getItemOrResCount(cost.first) >= cost.second;
           });
}

// Whether there is a next step for him; `isNow`: one that the player can pay.
bool canGrow(const Hero& hero, FailedJumpType type, bool isNow) {
    constexpr int kMostStars = HeroUtil::kMaxStarLv * HeroUtil::kPhases, kWellTrained = 30;
    const EquipManager& equips = EquipManager::instance();
    switch (type) {
        case FailedJumpType::shengji:
            return isNow ? bool(hero.isCanUpgradeLevel()) : hero.getLevel() < GamePlayer::instance().getLevel();
        case FailedJumpType::shengxing:
            return hero.getTotalPhase() < kMostStars && (!isNow || hero.getStepLack() == Hero::StepLack::kNothing);
        default:
            if (equips.getStrengthLvOf(hero) >= kWellTrained) return false;
            for (int pos = EquipPos::kWeapons; isNow && pos <= EquipPos::kMax; ++pos) {
                const Equip* worn = equips.getEquip(hero.getEquipUid(pos));
                if (worn ? canStrengthen(*worn) : !equips.getEquipUnWeared(pos).empty()) return true;
            }
            return !isNow;
    }
}

}  // namespace

void FightResultBasePanel::initFailedGuide(Node& guides, std::function<void()> embattle) {
    guides.need("buzhen").setVisible(embattle != nullptr);
    guides.need("buzhen.yuanbg").onTap([this, embattle = std::move(embattle)] { jump(embattle); });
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
    HeroManager& heroes = HeroManager::instance();
    std::vector<const Hero*> all = heroes.getSaintInfo().getStrongestGroup();
    const Hero* strongest = all.empty() ? nullptr : all.front();
    if (type != FailedJumpType::peiyang) {
        for (const Hero* hero : heroes.getAllHeroGotWithSort()) all.push_back(hero);
    }
    // Who lacks something for it comes after all who don't.
    for (const bool isNow : {true, false}) {
        const auto found = std::ranges::find_if(all, [=](const Hero* hero) { return canGrow(*hero, type, isNow); });
        if (found != all.end()) return *found;
    }
    if (type == FailedJumpType::peiyang) return strongest;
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
    screen.scenes = {getJumpToTargetScene()};  // it waits for that one
    jump([screen, callback = getSwitchSceneCallback()] {
        PopDialogManager::instance().addPopDialog(screen);
        if (callback) callback();
    });
}

void FightResultBasePanel::jump(std::function<void()> open) const {
    const std::string target = getJumpToTargetScene();
    if (g_scene->getName() == target) return open();
    if (target == "MenuScene") return switchScene<MenuScene>({.initHandler = std::move(open)});
    open();
    switchScene(target);
}
