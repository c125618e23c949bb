#include "Treasures/FabaoCultivateUpgradeLevelView.h"

#include <algorithm>

#include "Item/ItemUtil.h"
#include "Player/GamePlayer.h"
#include "Util/TableAdd.h"
#include "platform/Audio.h"
#include "platform/Widgets.h"

void FabaoCultivateUpgradeLevelView::initNode() {
    need<CheckBox>("ten").setHandler([this](bool) { refresh(); });
    need("ascendbotton").onTap([this] { upgrade(); });
}

int FabaoCultivateUpgradeLevelView::getStep() const { return need<CheckBox>("ten").isSelected() ? 10 : 1; }

int FabaoCultivateUpgradeLevelView::getTarget(const Fabao& fabao) const {
    const int last = std::min(fabao.getLevel() + getStep(), FabaoUtil::getFabaoMaxLevel(fabao.getItemId()));
    // The tab shows the next level even if the lord's level is too low for it. Further levels are added only if the
    // lord's level allows them.
    int target = std::min(fabao.getLevel() + 1, last);
    while (target < last &&
           MagicWeaponLevelConfig::of(fabao.getItemId(), target)->need_level <= GamePlayer::instance().getLevel())
        ++target;
    return target;
}

RewardList FabaoCultivateUpgradeLevelView::getCostItems(const Fabao& fabao) const {
    std::map<int, int64_t> costs;
    for (int level = fabao.getLevel(); level < getTarget(fabao); ++level)
        tableAdd(costs, MagicWeaponLevelConfig::of(fabao.getItemId(), level)->cost);
    return listOf(costs);
}

FabaoTabNode::Figure FabaoCultivateUpgradeLevelView::setFabao(const Fabao& fabao) {
    const int level = fabao.getLevel(), target = getTarget(fabao);
    const bool isTop = target <= level;
    const auto textsOf = [&fabao](int at) {
        return getAttrTexts(FabaoUtil::getLevelAttributeList(fabao.getItemId(), at, fabao.getStarLevel()));
    };
    const auto row = MagicWeaponLevelConfig::of(fabao.getItemId(), level);
    const Step step{.quality = ItemUtil::getQuality(fabao.getItemId()),
                    .level = level,
                    .next = isTop ? 0 : target,
                    .isLordBelow = row && GamePlayer::instance().getLevel() < row->need_level,
                    .now = textsOf(level),
                    .then = isTop ? std::vector<AttrText>() : textsOf(target)};
    showStep(step);
    showCosts(need("itemtipslist"), getCostItems(fabao));
    return {level, step.now.size()};
}

// If the player has chosen ten levels, requests ten even if the lord's level allows fewer. The server then raises the
// treasure as far as the lord's level allows.
void FabaoCultivateUpgradeLevelView::upgrade() {
    const Fabao* fabao = getFabao();
    const auto row = fabao ? MagicWeaponLevelConfig::of(fabao->getItemId(), fabao->getLevel()) : nullptr;
    if (!row || !canGrow(getTarget(*fabao) <= fabao->getLevel(), "fabao_level_top", row->need_level) ||
        !canPay(getCostItems(*fabao)))
        return;
    Audio::playEffect("Recruit_Change.mp3");
    FabaoManager::instance().onUpgradeFabaoLevelRequest(fabao->getUid(), getStep());
}
