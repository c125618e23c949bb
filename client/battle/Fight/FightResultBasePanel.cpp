#include "Fight/FightResultBasePanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Activity/ActivityManager.h"
#include "Bag/DepotManager.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSteps.h"
#include "Home/MenuScene.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"

namespace {

bool canStrengthen(const Hero& hero) {
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        const Equip* worn = EquipManager::instance().getEquip(hero.getEquipUid(pos));
        if (worn && worn->whyNotStrengthen().empty() &&
            DepotManager::instance().getItemOrResEnought(
                rewardsOf(worn->getStrengthUpConfig()->way(StrengthenType::kLow).cost)))
            return true;
    }
    return false;
}

// What he can do beside a level or a star, to which other buttons lead.
std::optional<HeroStep> getTraining(const Hero& hero) {
    using enum HeroStep;
    for (const HeroStep step : {kWear, kPoints, kDeputy, kSkill, kRune}) {
        if (HeroSteps::canTake(hero, step)) return step;
    }
    return {};
}

}  // namespace

void FightResultBasePanel::initFailedGuide(Node& guides, std::function<void()> embattle) {
    guides.need("buzhen").setVisible(embattle != nullptr);
    guides.need("buzhen.yuanbg").onTap([this, embattle = std::move(embattle)] { jump(embattle); });
    for (const auto& [name, type] :
         {std::pair("shengji", FailedJumpType::shengji), std::pair("shengxing", FailedJumpType::shengxing),
          std::pair("peiyang", FailedJumpType::peiyang)}) {
        Node* button = guides.find(std::string(name) + ".yuanbg");
        if (!button) continue;
        button->setGray(!getJumpTarget(type).hero);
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

FightResultBasePanel::Target FightResultBasePanel::getJumpTarget(FailedJumpType type) {
    const std::vector<const Hero*> group = HeroManager::instance().getSaintInfo().getStrongestGroup();
    const auto first = [&group](const auto& check) {
        const auto found = std::ranges::find_if(group, [&check](const Hero* hero) { return bool(check(*hero)); });
        return found == group.end() ? nullptr : *found;
    };
    if (type == FailedJumpType::peiyang) {
        if (const Hero* hero = first(getTraining)) return {hero, HeroSteps::tabOf(*getTraining(*hero))};
        if (const Hero* hero = first(canStrengthen)) return {hero};
        return {group.empty() ? nullptr : group.front()};
    }
    // Who lacks something for it comes after all who don't, and sees there what it is.
    const bool isLevel = type == FailedJumpType::shengji;
    const Hero* ready = first(
        [isLevel](const Hero& hero) { return HeroSteps::canTake(hero, isLevel ? HeroStep::kLevel : HeroStep::kStar); });
    return {ready ? ready : first([isLevel](const Hero& hero) {
        return isLevel ? hero.getLevel() < GamePlayer::instance().getLevel() : hero.getStarLv() < HeroUtil::kMaxStarLv;
    })};
}

void FightResultBasePanel::onFailedJump(FailedJumpType type) {
    PopDialogManager::Entry screen{.name = "NewActivity.ActivityFirstPayPanel", .level = DialogLevel::kTopLevel};
    if (type != FailedJumpType::shouchong) {
        const Target target = getJumpTarget(type);
        if (!target.hero)
            return g_scene->say(type == FailedJumpType::shengxing ? "Stage_noHeroToStar" : HeroError::kToLevelLimit);
        screen.name = "Hero.HeroPanel";
        screen.arg =
            std::make_shared<nlohmann::json>(nlohmann::json{{"heroId", target.hero->getId()}, {"tab", target.tab}});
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
