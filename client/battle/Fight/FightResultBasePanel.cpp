#include "Fight/FightResultBasePanel.h"

#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Equip/EquipStrengthPanel.h"
#include "Hero/HeroPanel.h"
#include "Hero/HeroSteps.h"
#include "Home/MenuScene.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "UI/PopDialogManager.h"
#include "UI/ViewUtil.h"
#include "Unlocks/FunctionNoticeManager.h"

namespace {

using Group = std::vector<const Hero*>;

// The screen that a suggestion opens.
struct Way {
    std::function<void()> open;  // null: the strongest heroes have already reached the limit
    bool isReady = true;         // false: none of the strongest heroes can be improved there now
};

const Hero* firstOf(const Group& group, const std::function<bool(const Hero&)>& check) {
    const auto found = std::ranges::find_if(group, [&check](const Hero* hero) { return check(*hero); });
    return found == group.end() ? nullptr : *found;
}

// Prefers a hero who can be improved now. For levels, the second choice is a hero who could become one of the
// strongest. The last choice is a hero for whose improvement something is missing.
Way getRise(const Group& group, HeroStep step) {
    const Hero* ready = firstOf(group, [step](const Hero& hero) { return HeroSteps::canTake(hero, step); });
    if (!ready && step == HeroStep::kLevel) ready = HeroSteps::getNextStrongest();
    const Hero* hero = ready ? ready : firstOf(group, [step](const Hero& one) {
        return step == HeroStep::kLevel ? one.getLevel() < GamePlayer::instance().getLevel()
                                        : one.getStarLv() < HeroUtil::kMaxStarLv;
    });
    if (!hero) return {};
    return {[id = hero->getId()] { g_scene->openDialog<HeroPanel>({.heroId = id}); }, ready != nullptr};
}

// Prefers a feature in which the player can improve something now (FeatureUpgrade). Otherwise it suggests equipment.
Way getTraining(const Group& group) {
    if (const FunctionNoticeConfig* feature = FeatureUpgrade::largest())
        return {[&panel = feature->panel] { ViewUtil::jumpToPanel(panel.name, panel.arg); }};
    if (group.empty()) return {};
    const Hero* ready = firstOf(group, EquipStrengthPanel::canStrengthen);
    return {[id = (ready ? ready : group.front())->getId()] { EquipStrengthPanel::openFor(id); }, ready != nullptr};
}

Way getWay(FailedJumpType type) {
    const Group group = HeroManager::instance().getSaintInfo().getStrongestGroup();
    switch (type) {
        case FailedJumpType::shengji: return getRise(group, HeroStep::kLevel);
        case FailedJumpType::shengxing: return getRise(group, HeroStep::kStar);
        case FailedJumpType::peiyang: return getTraining(group);
        case FailedJumpType::shouchong: break;
    }
    return {[] { g_scene->openDialog("NewActivity.ActivityFirstPayPanel"); }};
}

}  // namespace

void FightResultBasePanel::initFailedGuide(Node& guides, std::function<void()> embattle) {
    if (embattle) ViewUtil::pulse(guides.need("buzhen"));
    guides.need("buzhen.yuanbg").onTap([this, embattle = std::move(embattle)] { jump(embattle); });
    for (const auto& [name, type] :
         {std::pair("shengji", FailedJumpType::shengji), std::pair("shengxing", FailedJumpType::shengxing),
          std::pair("peiyang", FailedJumpType::peiyang)}) {
        Node* button = guides.find(std::string(name) + ".yuanbg");
        if (!button) continue;
        const Way way = getWay(type);
        button->setGray(!way.open || !way.isReady);
        button->onTap([this, type] { onFailedJump(type); });
    }
    if (Node* offer = guides.find("shouchong")) {
        constexpr int kGift = 10012;  // row of ItemConfig
        offer->setVisible(!ActivityManager::instance().isFirstPayFinish());
        creatItemNode(offer->need("item"), {kGift, 1});
        offer->need("bg").setTouch(
            {.onEnded = [this](const Touch&) { onFailedJump(FailedJumpType::shouchong); }, .isScale = false});
    }
}

std::string FightResultBasePanel::getJumpToTargetScene() const {
    return GamePlayer::instance().isInWorld() ? "WorldScene" : "MenuScene";
}

void FightResultBasePanel::onFailedJump(FailedJumpType type) {
    const Way way = getWay(type);
    if (!way.open)
        return g_scene->showTipByKey(type == FailedJumpType::shengxing ? "Stage_noHeroToStar" : "Stage_noHeroToRise");
    const auto show = [open = way.open] {
        open();
        return g_scene->getTopDialog();
    };
    // PopDialogManager opens the suggested screen when the target scene is running.
    const PopDialogManager::Entry screen{
        .func = show, .level = DialogLevel::kTopLevel, .scenes = {getJumpToTargetScene()}, .isWanted = true};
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
