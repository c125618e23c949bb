/*
 * Measures how far the strongest heroes have come in each way of gaining fight power, and turns
 * the result into bars, colours and one highlighted button. reachedBy gives the value and maximum
 * of one hero, progressOf sums them over the group, and both refresh and improve start from that
 * sum. lastOf picks the hero to work on, for the highlight as well as for the dialog that improve
 * opens. The group isn't stored between calls, so each refresh and each tap reads it again from
 * HeroManager.
 */
#include "Saint/SaintStrongNode.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Equip/EquipStrengthPanel.h"
#include "Hero/HeroCardNode.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroSteps.h"
#include "Looks/PlayerPictures.h"
#include "Serialize.h"
#include "Skills/PsvSkillSolt.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

namespace {

// A hero's progress: the current value, and the value that counts as 100 %.
struct Reached {
    double value = 0, max = 0;
};

Reached strengthOf(const Hero& hero) {
    // A hero at 15 has reached 15 of 30, which is 50 %.
    constexpr int kMaxOfAll = 30;
    return {double(EquipManager::instance().getStrengthLvOf(hero)), kMaxOfAll};
}

// A slot that is open or can be opened raises the maximum by 1, so a slot that the hero can't open
// yet doesn't lower the percentage. Example: three such slots, one with a high-level skill, one
// with a common skill and one not opened yet, give 1.8 of 3, which is 60 %.
Reached skillsOf(const Hero& hero) {
    constexpr int kCounted = 4;
    constexpr double kCommon = 0.8;  // value of a common skill; a better one counts 1
    Reached reached;
    for (int pos = 1; pos <= kCounted; ++pos) {
        const PsvSkillSolt& solt = mustExist(hero.getSoltByPos(pos));
        if (solt.isUnlock() || solt.isCanUnlock()) ++reached.max;
        const HeroPsvSkill* skill = solt.isUnlock() ? solt.getPsvSkill() : nullptr;
        if (skill) reached.value += skill->isHighLevel() ? 1 : kCommon;
    }
    return reached;
}

// Only the open troop type with the highest phase counts, and the maximum comes from that same
// type. The comparison is strict, so the first type wins a tie. A hero without an open troop above
// phase 0 returns 0 of 0 and changes neither sum in progressOf.
Reached troopsOf(const Hero& hero) {
    Reached reached;
    for (int type = SoilderType::kShield; type <= SoilderType::kSapperCar; ++type) {
        const Soilder& troop = hero.getSoilder(type);
        if (troop.isUnlock() && troop.getPhase() > reached.value)
            reached = {double(troop.getPhase()), double(troop.getCouldUpgradeMaxPhase())};
    }
    return reached;
}

Reached reachedBy(const Hero& hero, SaintPowerAction action) {
    constexpr int kMaxStars = HeroUtil::kMaxStarLv * HeroUtil::kPhases;
    switch (action) {
        // The maximum is the player's own level, so this percentage falls when the player gains a
        // level and the hero doesn't.
        case SaintPowerAction::kLevel: return {double(hero.getLevel()), double(GamePlayer::instance().getLevel())};
        case SaintPowerAction::kStar: return {double(hero.getTotalPhase()), kMaxStars};
        case SaintPowerAction::kStrenghtLev: return strengthOf(hero);
        case SaintPowerAction::kSkill: return skillsOf(hero);
        case SaintPowerAction::kSoilder: return troopsOf(hero);
    }
    return {};
}

// Returns the condition that opens the feature, or "" if it is open.
std::string lockOf(SaintPowerAction action) {
    if (action != SaintPowerAction::kSoilder || HeroManager::instance().isSoilderFuncOpen()) return "";
    return getOpenStr(HeroUtil::kSoilderFuncOpenDay, HeroUtil::kSoilderFuncOpenRank);
}

bool canImprove(const Hero& hero, SaintPowerAction action) {
    switch (action) {
        case SaintPowerAction::kLevel: return HeroSteps::canTake(hero, HeroStep::kLevel);
        case SaintPowerAction::kStar: return HeroSteps::canTake(hero, HeroStep::kStar);
        case SaintPowerAction::kStrenghtLev: return EquipStrengthPanel::canStrengthen(hero);
        case SaintPowerAction::kSkill: return HeroSteps::canTake(hero, HeroStep::kSkill);
        case SaintPowerAction::kSoilder: return HeroSteps::canTake(hero, HeroStep::kTroop);
    }
    return false;
}

// Returns the hero with the lowest value in `progress.each`.
const Hero& lastOf(const std::vector<const Hero*>& group, const SaintStrongNode::Progress& progress) {
    // The tuple settles ties: among equal values the hero with more fight power wins, then the one
    // with the lower id. Values 3, 3 and 5 with powers 900, 1200 and 800 give the second hero. The
    // group must not be empty, because the iterator is dereferenced, and each hero needs an entry
    // in `each`, because at() throws without one.
    return **std::ranges::min_element(group, {}, [&progress](const Hero* hero) {
        return std::tuple(progress.each.at(hero->getId()), -hero->getFightPower(), hero->getId());
    });
}

// The number of the enum value is part of the node's name in the layout, such as cond1 for 1, so
// renumbering the enum breaks the lookup.
std::string nameOf(SaintPowerAction action) { return "cond" + std::to_string(static_cast<int>(action)); }

}  // namespace

// The percentage is the sum of the values divided by the sum of the maxima, not the average of the
// heroes' own percentages.
SaintStrongNode::Progress SaintStrongNode::progressOf(SaintPowerAction action, const std::vector<const Hero*>& heroes) {
    Progress progress;
    double sum = 0, max = 0;
    for (const Hero* hero : heroes) {
        const Reached reached = reachedBy(*hero, action);
        progress.each[hero->getId()] = reached.value;
        sum += reached.value;
        max += reached.max;
    }
    // Levels, stars and equipment are compared with the maximum of six heroes, even if the player has fewer.
    const bool isOfGroup = action != SaintPowerAction::kSkill && action != SaintPowerAction::kSoilder;
    // Example: three heroes at level 40 with a player at level 50 give 120 of 150. Multiplied by 6
    // / 3, the maximum becomes 300, so the bar shows 40 % and not 80 %.
    if (isOfGroup && !heroes.empty()) max *= double(kSaintStrongGroupNum) / double(heroes.size());
    // A maximum of 0 means that the group is empty or that nothing of its heroes counts yet. Such
    // a way is treated as closed at 0 %, which also avoids a division by zero.
    progress.isOpen = max > 0 && lockOf(action).empty();
    progress.percent = max > 0 ? sum / max * 100 : 0;
    return progress;
}

void SaintStrongNode::initNode() {
    setName("");  // without a name, paths lead directly to its children
    for (const SaintPowerAction action : kSaintPowerActions) {
        Node& node = need(nameOf(action));
        node.need<Button>("button").setString(getSaintPowerActionName(action));
        node.need("button").onTap([this, action] { improve(action); });
    }
    Node& tips = need("tips");
    // The pulse is based on the scale from the layout, so a size set there is kept.
    const float scale = tips.getScale();
    tips.runAction(repeatForever(sequence(scaleTo(1, scale * 1.2f), scaleTo(1, scale))));
}

void SaintStrongNode::refreshNode() {
    setPlacement({});
    for (const EventKey event : HeroSteps::events()) listen(event, [this] { refresh(); });
    refresh();
}

void SaintStrongNode::refresh() {
    const std::vector<const Hero*> group = HeroManager::instance().getSaintInfo().getStrongestGroup();
    int64_t power = 0;
    for (const Hero* hero : group) power += hero->getFightPower();
    need<Label>("numberzhanli").setString(std::to_string(power));
    need<Label>("name").setString(GamePlayer::instance().getRoleName());
    auto& lord = need<Sprite>("renwutu");
    setPlayerFeltNodeResource(lord, GamePlayer::instance().getIcon(), GamePlayer::instance().getRoleName());
    for (size_t i = 0; i < kSaintStrongGroupNum; ++i) {
        auto& card = need<HeroCardNode>("hero" + std::to_string(i + 1));
        card.show(i < group.size() ? group[i] : nullptr);
        // The handler keeps the id and not the pointer, so a later tap doesn't depend on this hero
        // object.
        if (i < group.size())
            card.onTap([id = group[i]->getId()] { g_scene->openDialog("Hero.HeroPanel", {{"heroId", id}}); });
    }
    std::map<SaintPowerAction, Progress> all;
    for (const SaintPowerAction action : kSaintPowerActions) all[action] = progressOf(action, group);
    // Highlights the way with the lowest percentage among those in which the hero with the lowest value can improve
    // now. If there is none, highlights the open way with the lowest percentage.
    const auto next = std::ranges::min_element(all, {}, [&group](const auto& one) {
        const auto& [action, progress] = one;
        // The order of the conditions matters. isOpen is only true if the maximum is above 0,
        // which takes at least one hero, so lastOf doesn't get an empty group here.
        const bool isPossible =
            progress.isOpen && progress.percent < 100 && canImprove(lastOf(group, progress), action);
        // false sorts before true, so ways that are possible now come first, then open ones, then
        // closed ones. A possible way at 70 % therefore beats an open one at 40 % in which the
        // hero can't improve.
        return std::tuple(!isPossible, !progress.isOpen, progress.percent);
    });
    for (const auto& [action, progress] : all) {
        const Node& node = need(nameOf(action));
        // A value above its maximum, such as 33 of 30, would give 110 %, so the display is limited
        // to 100.
        const double share = std::min(progress.percent, 100.0);
        // If all ways are full, `next` still points at one of them; the last condition keeps it
        // from being highlighted.
        const bool isFull = share >= 100, isNext = action == next->first && !isFull;
        node.need<ProgressBar>("bar").setPercent(static_cast<float>(share));
        node.need<ProgressBar>("bar").setKind(isFull ? ProgressBar::Kind::Time : ProgressBar::Kind::Jade);
        node.need<Label>("percent").setString(fmt::format("{:.2f}%", share));
        node.need<Label>("percent").setColorId(isFull ? "A2" : isNext ? "New11" : "A0");
        auto& button = node.need<Button>("button");
        button.setKind(isNext ? Button::Kind::Primary : Button::Kind::Secondary);
        button.setEnabledLook(!isFull && (progress.isOpen || group.empty()));
    }
}

// Computes the progress again, because the heroes may have changed since the bars were drawn. A
// full way is reported before a locked one, and lastOf is only reached with a group that isn't
// empty.
void SaintStrongNode::improve(SaintPowerAction action) {
    const std::vector<const Hero*> group = HeroManager::instance().getSaintInfo().getStrongestGroup();
    if (group.empty()) return;
    const Progress progress = progressOf(action, group);
    if (progress.percent >= 100) {
        g_scene->showTips(Serialize::text("Hero_saintLimit" + std::to_string(static_cast<int>(action))));
        return;
    }
    if (const std::string lock = lockOf(action); !lock.empty()) {
        g_scene->showTips(lock);
        return;
    }
    const int heroId = lastOf(group, progress).getId();
    if (action == SaintPowerAction::kStrenghtLev) return EquipStrengthPanel::openFor(heroId);
    // Levels and stars share the tab "equip".
    const char* tab = action == SaintPowerAction::kSkill     ? "skill"
                      : action == SaintPowerAction::kSoilder ? "armType"
                                                             : "equip";
    g_scene->openDialog("Hero.HeroPanel", {{"heroId", heroId}, {"tab", tab}});
}
