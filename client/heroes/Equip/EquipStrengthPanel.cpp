#include "Equip/EquipStrengthPanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <ranges>

#include "Bag/DepotItemView.h"
#include "Depot/ItemModel.h"
#include "Equip/EquipAscendNode.h"
#include "Equip/EquipChoosePanel.h"
#include "Equip/EquipClearNode.h"
#include "Equip/EquipStrengthItemView.h"
#include "Equip/EquipStrengthNode.h"
#include "Equip/EquipUpLevelNode.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/CostConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(EquipStrengthPanel, "Equip.EquipStrengthPanel");

namespace {
constexpr const char* kSubTabs[] = {"Strength", "Ascend", "Clear", "UpLevel"};  // by EquipSubTabType
constexpr const char* kPages[] = {"EquipStrengthNode", "EquipAscendNode", "EquipClearNode", "EquipUpLevelNode"};
constexpr const char* kVerbs[] = {"equip_tab_strength", "equip_tab_ascend", "equip_tab_clear", "equip_tab_level"};

template <class T>
int indexOf(const std::vector<T>& list, const T& entry) {
    const auto found = std::ranges::find(list, entry);
    return found == list.end() ? 0 : static_cast<int>(found - list.begin()) + 1;
}
}  // namespace

void from_json(const nlohmann::json& json, EquipStrengthPanel::Args& args) {
    if (json.value("tab", "") == "backpack") args.tab = EquipStrengthPanel::EquipTabType::backpack;
    const auto subTab = std::ranges::find(kSubTabs, json.value("subTab", ""));
    if (subTab != std::end(kSubTabs))
        args.subTab = static_cast<EquipStrengthPanel::EquipSubTabType>(subTab - kSubTabs + 1);
    args.equipUid = json.value("equipUid", int64_t{0});
    args.equipType = json.value("equipType", 0);
    args.heroId = json.value("heroId", 0);
}

EquipStrengthPanel::EquipStrengthPanel(Args args) : m_args(args), m_curType(args.tab), m_curSubType(args.subTab) {
    fileName = "GameScene/NodeUI/EquipStrengthen";
}

// ---------------------------------------------------------------- the lists

void EquipStrengthPanel::initNode() {
    for (const auto list : {EquipTabType::hero, EquipTabType::backpack})
        need(list == EquipTabType::hero ? "hero" : "backpack").onTap([this, list] {
            if (list == m_curType) return;
            m_curSubType = EquipSubTabType::Strength;
            showList(list);
            chooseFirst();
        });
    need<CheckBox>("see").setHandler([this](bool) {
        loadHeroes();
        showHeroes();
    });
    const bool isClearOpen = GamePlayer::instance().getLevel() >= HeroUtil::ClearOpenLevel;
    for (int i = 1; i <= 4; ++i) {
        Node& button = need("tep" + std::to_string(i));
        button.need("suo").setVisible(i == static_cast<int>(EquipSubTabType::Clear) && !isClearOpen);
        button.onTap([this, i] { selectSubTab(static_cast<EquipSubTabType>(i)); });
    }
    // Before the tabs, so that they show their effects on what has been redrawn.
    observe(EquipManager::instance());
    observe(HeroManager::instance());
    if (m_curType == EquipTabType::backpack) {
        m_choice.uid = m_args.equipUid;
    } else if (m_args.heroId > 0) {
        int pos = m_args.equipType;
        const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
        for (int at = EquipPos::kWeapons; hero && m_args.equipUid > 0 && at <= EquipPos::kMax; ++at) {
            if (hero->getEquipUid(at) == m_args.equipUid) pos = at;
        }
        m_choice = slotOf(m_args.heroId, pos > 0 ? pos : EquipPos::kWeapons);
    }
    loadHeroes();
    if (m_choice.heroId > 0 && indexOf(m_heroIds, m_choice.heroId) == 0) m_choice = {};
    showList(m_curType);
}

void EquipStrengthPanel::onOpen() {
    Dialog::onOpen();
    if (m_choice.heroId > 0 && m_choice.uid == 0) openChooser(m_choice.heroId, m_choice.pos);
}

void EquipStrengthPanel::loadHeroes() {
    const bool wearersOnly = need<CheckBox>("see").isSelected();
    m_heroIds = HeroManager::instance().getHeroList();
    if (wearersOnly)
        std::erase_if(m_heroIds, [](int id) { return !HeroManager::instance().getHero(id)->hasWearEquip(); });
}

void EquipStrengthPanel::loadBag() { m_bag = EquipManager::instance().getEquipUnWeared(); }

void EquipStrengthPanel::showList(EquipTabType list) {
    m_curType = list;
    const bool isHeroes = list == EquipTabType::hero;
    lightButton(need("hero"), isHeroes);
    lightButton(need("backpack"), !isHeroes);
    need("see").setVisible(isHeroes);
    // Each in its tray.
    need("heroScrollView").getParent()->setVisible(isHeroes);
    need("bagScrollView").getParent()->setVisible(!isHeroes);
    if (isHeroes) loadHeroes();
    refreshLists();
    refreshTab();
}

void EquipStrengthPanel::showHeroes() {
    const auto infoOf = [this](int heroId) {
        return EquipStrengthItemView::Info{heroId, heroId == m_choice.heroId ? m_choice.pos : 0};
    };
    showRows<EquipStrengthItemView>(
        need("heroScrollView"), m_heroIds | std::views::transform(infoOf),
        EquipStrengthItemView::Handlers{.tap = [this](int heroId, int pos) { tapSlot(heroId, pos); },
                                        .takeOff = [this](int heroId, int pos) { takeOff(heroId, pos); }})
        .openAt(indexOf(m_heroIds, m_choice.heroId));
}

void EquipStrengthPanel::showBag() {
    const auto infoOf = [this](int64_t uid) {
        return DepotItemView::Info{.item = EquipManager::instance().getEquip(uid)->getItem(),
                                   .isSelected = m_choice.heroId == 0 && uid == m_choice.uid};
    };
    showRows(need("bagScrollView"), m_bag | std::views::transform(infoOf), [this] {
        auto cell = create<DepotItemView>([this](DepotItemView& view) { choose({.uid = view.getItem()->getUid()}); });
        cell->setScale(0.81f);
        return cell;
    }).openAt(indexOf(m_bag, m_choice.uid));
}

void EquipStrengthPanel::refreshLists() {
    if (m_curType == EquipTabType::hero) return showHeroes();
    loadBag();
    showBag();
}

// ---------------------------------------------------------------- the choice

int EquipStrengthPanel::getEquipHeroId() const {
    const Equip* equip = EquipManager::instance().getEquip(m_choice.uid);
    return equip ? equip->getHeroId() : 0;
}

EquipStrengthPanel::Choice EquipStrengthPanel::slotOf(int heroId, int pos) const {
    const Hero* hero = HeroManager::instance().getHero(heroId);
    return {heroId, pos, hero ? hero->getEquipUid(pos) : 0};
}

void EquipStrengthPanel::choose(Choice choice) {
    m_choice = choice;
    refreshLists();
    refreshTab();
}

void EquipStrengthPanel::chooseFirst() {
    if (m_curType == EquipTabType::backpack) return choose({.uid = m_bag.empty() ? 0 : m_bag.front()});
    for (const int heroId : m_heroIds) {
        for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
            if (const Choice slot = slotOf(heroId, pos); slot.uid > 0) return choose(slot);
        }
    }
    choose({});
}

void EquipStrengthPanel::tapSlot(int heroId, int pos) {
    const Choice slot = slotOf(heroId, pos);
    if (slot.uid > 0)
        choose(slot);
    else
        openChooser(heroId, pos);
}

void EquipStrengthPanel::openChooser(int heroId, int pos) {
    openDialog<EquipChoosePanel>({.pos = pos, .selectHandler = [this, heroId, pos](int64_t uid) {
                                      choose(slotOf(heroId, pos));  // follows what he wears
                                      HeroManager::instance().onUpdateEquipRequest(heroId, pos, uid);
                                  }});
}

void EquipStrengthPanel::takeOff(int heroId, int pos) {
    if (slotOf(heroId, pos).uid == 0) return;
    openDialog<CostConfirmPanel>(
        {.simple = Serialize::text("equip_takeOff"), .notips = "EquipUnload", .okHandler = [heroId, pos] {
             HeroManager::instance().onUpdateEquipRequest(heroId, pos, 0);
         }});
}

void EquipStrengthPanel::onEquipChanged(int heroId) {
    if (heroId == m_choice.heroId) m_choice = slotOf(heroId, m_choice.pos);
    refreshLists();
    refreshTab();
}

void EquipStrengthPanel::onUpdateEquip(int64_t uid) {
    if (m_curType == EquipTabType::hero)
        showHeroes();
    else if (indexOf(m_bag, uid) > 0)
        showBag();
    if (uid == m_choice.uid) refreshTab();
}

void EquipStrengthPanel::onAddEquip(int64_t) {
    if (m_curType == EquipTabType::backpack) refreshLists();
}

void EquipStrengthPanel::onRemoveEquip(int64_t uid) {
    if (uid == m_choice.uid) m_choice.uid = 0;
    if (m_curType == EquipTabType::backpack) refreshLists();
    refreshTab();
}

// ---------------------------------------------------------------- the tabs

void EquipStrengthPanel::selectSubTab(EquipSubTabType tab) {
    if (tab == m_curSubType) return;
    if (tab == EquipSubTabType::Clear && GamePlayer::instance().getLevel() < HeroUtil::ClearOpenLevel) {
        g_scene->showTips(Serialize::format("equip_levelLock", HeroUtil::ClearOpenLevel));
        return;
    }
    m_curSubType = tab;
    refreshTab();
}

void EquipStrengthPanel::refreshTab() {
    const size_t current = static_cast<size_t>(m_curSubType) - 1;
    for (size_t i = 0; i < std::size(kPages); ++i) lightButton(need("tep" + std::to_string(i + 1)), i == current);
    if (!m_tab || getTabNode(kPages[current]) != m_tab)
        m_tab = static_cast<EquipTabNode*>(openTabNode(kPages[current]));
    const std::string hint = Serialize::format("equip_choose_hint", Serialize::text(kVerbs[current]));
    need<Label>("tips").setString(hint);
    auto& nothing = need<Label>("nothing");
    nothing.setString(hint);
    nothing.setVisible(!EquipManager::instance().getEquip(m_choice.uid));
    HelpTips::explainOnTap(need("help"), Serialize::text(m_tab->getHelpKey()));
    m_tab->refresh();
}

std::shared_ptr<Node> EquipStrengthPanel::createTabNode(const std::string&) {
    switch (m_curSubType) {
        case EquipSubTabType::Strength: return create<EquipStrengthNode>(*this);
        case EquipSubTabType::Ascend: return create<EquipAscendNode>(*this);
        case EquipSubTabType::Clear: return create<EquipClearNode>(*this);
        case EquipSubTabType::UpLevel: return create<EquipUpLevelNode>(*this);
    }
    return nullptr;
}

void EquipStrengthPanel::onAddTabNode(Node& node, const std::string& name) {
    node.setName(name);
    node.setPlacement({.right = 16, .bottom = 10});
}
