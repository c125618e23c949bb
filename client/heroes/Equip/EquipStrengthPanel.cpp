/*
 * Connects the general CultivatePanel to equipment: it supplies the tabs, the heroes, the bag and
 * the rules for what may be opened or strengthened. The arguments are turned into a first choice
 * in initNode(), and onOpen() offers a piece if that choice is an empty slot. Wearing and taking
 * off are sent through HeroManager. Later changes come back as observer calls from both managers,
 * which refresh the lists and the tab.
 */
#include "Equip/EquipStrengthPanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Bag/ItemModel.h"
#include "Equip/EquipAscendNode.h"
#include "Equip/EquipChoosePanel.h"
#include "Equip/EquipClearNode.h"
#include "Equip/EquipStrengthItemView.h"
#include "Equip/EquipStrengthNode.h"
#include "Equip/EquipUpLevelNode.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(EquipStrengthPanel, "Equip.EquipStrengthPanel");

namespace {
constexpr const char* kSubTabs[] = {"Strength", "Ascend", "Clear", "UpLevel"};  // in the order of EquipSubTabType

bool isClearOpen() { return GamePlayer::instance().getLevel() >= HeroUtil::ClearOpenLevel; }

// Slots are compared with a strict less-than, so the first one wins a tie: levels 5, 3 and 3 give
// the piece in the second slot. Returns null if the hero wears nothing.
const Equip* getLeastStrengthened(const Hero& hero) {
    const Equip* min = nullptr;
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        const Equip* equip = EquipManager::instance().getEquip(hero.getEquipUid(pos));
        if (equip && (!min || equip->getStrengthLv() < min->getStrengthLv())) min = equip;
    }
    return min;
}
}  // namespace

void from_json(const nlohmann::json& json, EquipStrengthPanel::Args& args) {
    if (json.value("tab", "") == "backpack") args.tab = EquipStrengthPanel::EquipTabType::backpack;
    const auto subTab = std::ranges::find(kSubTabs, json.value("subTab", ""));
    // The enum starts at 1 and the array at 0: "Clear" is found at index 2 and becomes 3. An
    // unknown or missing name keeps the default tab.
    if (subTab != std::end(kSubTabs))
        args.subTab = static_cast<EquipStrengthPanel::EquipSubTabType>(subTab - kSubTabs + 1);
    args.equipUid = json.value("equipUid", int64_t{0});
    args.equipType = json.value("equipType", 0);
    args.heroId = json.value("heroId", 0);
}

// The tabs must stay in the order of EquipSubTabType, because its numbers are used as page
// numbers.
EquipStrengthPanel::EquipStrengthPanel(Args args)
    : CultivatePanel("GameScene/NodeUI/EquipStrengthen",
                     {{"EquipStrengthNode", "equip_tab_strength", make<EquipStrengthNode>},
                      {"EquipAscendNode", "equip_tab_ascend", make<EquipAscendNode>},
                      {"EquipClearNode", "equip_tab_clear", make<EquipClearNode>},
                      {"EquipUpLevelNode", "equip_tab_level", make<EquipUpLevelNode>}},
                     "equip_choose_hint", args.tab, static_cast<int>(args.subTab)),
      m_args(args) {}

void EquipStrengthPanel::openFor(int heroId) {
    const Hero* hero = HeroManager::instance().getHero(heroId);
    const Equip* equip = hero ? getLeastStrengthened(*hero) : nullptr;
    if (!equip) return void(g_scene->openDialog("Hero.HeroPanel", {{"heroId", heroId}}));
    g_scene->openDialog<EquipStrengthPanel>(
        {.subTab = EquipSubTabType::Strength, .equipUid = equip->getUid(), .heroId = heroId});
}

bool EquipStrengthPanel::canStrengthen(const Hero& hero) {
    const Equip* equip = getLeastStrengthened(hero);
    // The order matters: the config row is dereferenced without a check, so this counts on an
    // empty refusal meaning that the row exists. The items are compared with the cost of the low
    // way only, whatever way the player would select.
    return equip && equip->getStrengthenRefusal().empty() &&
           DepotManager::instance().getItemOrResEnought(
               rewardsOf(equip->getStrengthUpConfig()->way(StrengthenType::kLow).cost));
}

void EquipStrengthPanel::initNode() {
    for (int i = 1; i <= 4; ++i)
        need("tep" + std::to_string(i))
            .need("suo")
            .setVisible(i == static_cast<int>(EquipSubTabType::Clear) && !isClearOpen());
    observe(EquipManager::instance());
    observe(HeroManager::instance());
    // The choice is made before CultivatePanel::initNode() runs, so the base class finds it set.
    // In the bag a uid is enough, while a hero's piece is chosen by its slot.
    if (m_list == List::backpack) {
        m_choice.uid = m_args.equipUid;
    } else if (m_args.heroId > 0) {
        int pos = m_args.equipType;
        const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
        // The slot in which the hero wears the given piece takes precedence over `equipType`. If
        // he doesn't wear it, `equipType` stays, and without that the weapon slot is chosen.
        for (int at = EquipPos::kWeapons; hero && m_args.equipUid > 0 && at <= EquipPos::kMax; ++at) {
            if (hero->getEquipUid(at) == m_args.equipUid) pos = at;
        }
        m_choice = slotOf(m_args.heroId, pos > 0 ? pos : EquipPos::kWeapons);
    }
    // The list first shows only the heroes who wear equipment. If there are none, it shows all heroes.
    if (getHeroIds(true).empty()) need<CheckBox>("see").setSelected(false);
    CultivatePanel::initNode();
}

bool EquipStrengthPanel::canGrow(int64_t uid) const {
    const Equip* equip = EquipManager::instance().getEquip(uid);
    // Only the strengthening tab has a condition here. On the other pages the answer is true for
    // any uid.
    return m_page != static_cast<int>(EquipSubTabType::Strength) || (equip && equip->getStrengthenRefusal().empty());
}

void EquipStrengthPanel::onOpen() {
    Dialog::onOpen();
    // Uid 0 with a hero means that the chosen slot is empty, so the player is asked for a piece at
    // once.
    if (m_choice.heroId > 0 && m_choice.uid == 0) openChooser(m_choice.heroId, m_choice.pos);
}

std::vector<int> EquipStrengthPanel::getHeroIds(bool wearersOnly) const {
    std::vector<int> ids = HeroManager::instance().getHeroList();
    if (wearersOnly) std::erase_if(ids, [](int id) { return !HeroManager::instance().getHero(id)->hasWearEquip(); });
    return ids;
}

std::vector<std::shared_ptr<BaseItemModel>> EquipStrengthPanel::getBag() const {
    // EquipManager::getEquipItemList() can't be returned directly, because a vector of derived
    // pointers doesn't convert to a vector of base pointers.
    std::vector<std::shared_ptr<BaseItemModel>> items;
    for (const int64_t uid : EquipManager::instance().getEquipUnWeared())
        items.push_back(EquipManager::instance().getEquip(uid)->getItem());
    return items;
}

std::shared_ptr<WearerView> EquipStrengthPanel::createHeroRow(WearerView::Handlers handlers) const {
    return create<EquipStrengthItemView>(std::move(handlers));
}

void EquipStrengthPanel::openChooser(int heroId, int pos) {
    openDialog<EquipChoosePanel>({
        .pos = pos,
        .selectHandler =
            [this, heroId, pos](int64_t uid) {
                // Noted before the request is sent, so the panel already knows the slot and the
                // piece when the answer arrives.
                m_given = {heroId, pos, uid};
                HeroManager::instance().onUpdateEquipRequest(heroId, pos, uid);
            },
        .heroId = heroId,
    });
}

void EquipStrengthPanel::takeOff(int heroId, int pos) {
    openDialog<CostConfirmPanel>(
        {.simple = Serialize::text("equip_takeOff"), .notips = "EquipUnload", .okHandler = [heroId, pos] {
             // Uid 0 empties the slot.
             HeroManager::instance().onUpdateEquipRequest(heroId, pos, 0);
         }});
}

bool EquipStrengthPanel::mayOpen(int page) {
    if (page != static_cast<int>(EquipSubTabType::Clear) || isClearOpen()) return true;
    g_scene->showTips(Serialize::format("equip_levelLock", HeroUtil::ClearOpenLevel));
    return false;
}

void EquipStrengthPanel::onAddEquip(int64_t) {
    // The hero lists don't show unworn pieces, so only the bag has to be rebuilt.
    if (m_list == List::backpack) refreshLists();
    refreshTab();
}

void EquipStrengthPanel::onRemoveEquip(int64_t uid) {
    // EquipManager has already erased the piece. The uid is cleared before the refresh, so nothing
    // is looked up by it again, while the hero and the slot stay chosen.
    if (uid == m_choice.uid) m_choice.uid = 0;
    if (m_list == List::backpack) refreshLists();
    refreshTab();
}
