/*
 * Keeps a list of heroes or bag items and the open tab in step with one choice, m_choice. A tap on
 * a filled slot or an item goes through choose(), which draws the visible list and the tab again.
 * The lists are drawn from m_heroIds and m_bag: loadHeroes() has to be called for the first, while
 * refreshLists() fetches the second itself. Changes of worn items and growth enter through
 * onEquipChanged() and onGrown().
 */
#include "Equip/CultivatePanel.h"

#include <algorithm>
#include <ranges>

#include "Bag/DepotItemView.h"
#include "Bag/ItemModel.h"
#include "Equip/CultivateTab.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

// Returns the place of a search result in its list, counting from 1. Returns 0 if nothing was found.
template <class List>
static int placeOf(const List& list, typename List::const_iterator found) {
    // For example, 7 in {5, 7, 9} gives 2.
    return found == list.end() ? 0 : static_cast<int>(found - list.begin()) + 1;
}

CultivatePanel::CultivatePanel(const char* layout, std::vector<Page> pages, const char* hint, List list, int page)
    : m_list(list), m_page(page), m_pages(std::move(pages)), m_hint(hint) {
    fileName = layout;
}

// ---------------------------------------------------------------- the lists

void CultivatePanel::initNode() {
    for (const auto list : {List::hero, List::backpack})
        need(list == List::hero ? "hero" : "backpack").onTap([this, list] {
            if (list == m_list) return;
            // The page comes first, because canGrow() in getFirst() refers to the open page.
            // showList() then sets m_list and loads the bag, on which getFirst() depends.
            m_page = getPageOfNewList();
            loadHeroes();
            showList(list);
            choose(getFirst());
            refreshLists().scrollTo(placeOfChoice());
        });
    need<CheckBox>("see").setHandler([this](bool) {
        // The choice stays as it is, even if its hero drops out of the list.
        loadHeroes();
        showHeroes();
    });
    for (int page = 1; page <= static_cast<int>(m_pages.size()); ++page)
        need("tep" + std::to_string(page)).onTap([this, page] {
            if (page == m_page || !mayOpen(page)) return;
            m_page = page;
            refreshTab();
        });
    loadHeroes();
    // A choice set by a derived class is dropped if its hero isn't listed. An empty slot of a
    // listed hero stays chosen, since the test below looks at heroId too.
    if (m_choice.heroId > 0 && std::ranges::count(m_heroIds, m_choice.heroId) == 0) m_choice = {};
    // The choice must be set before showList(), which scrolls to the chosen item.
    if (m_choice.heroId == 0 && m_choice.uid == 0) m_choice = getFirst();
    showList(m_list);
}

void CultivatePanel::showList(List list) {
    m_list = list;
    const bool isHeroes = list == List::hero;
    setButtonSelected(need("hero"), isHeroes);
    setButtonSelected(need("backpack"), !isHeroes);
    need("see").setVisible(isHeroes);
    // Each list is in a tray of its own, which is hidden with the list.
    need("heroScrollView").getParent()->setVisible(isHeroes);
    need("bagScrollView").getParent()->setVisible(!isHeroes);
    refreshLists();
    refreshTab();
}

void CultivatePanel::loadHeroes() { m_heroIds = getHeroIds(need<CheckBox>("see").isSelected()); }

int CultivatePanel::placeOfChoice() const {
    if (m_list == List::hero) return placeOf(m_heroIds, std::ranges::find(m_heroIds, m_choice.heroId));
    return placeOf(m_bag, std::ranges::find(m_bag, m_choice.uid, &BaseItemModel::getUid));
}

RankPageListLayer& CultivatePanel::showHeroes() {
    const auto infoOf = [this](int heroId) {
        return WearerView::Info{heroId, heroId == m_choice.heroId ? m_choice.pos : 0};
    };
    auto& list = showRows(need("heroScrollView"), m_heroIds | std::views::transform(infoOf), [this] {
        return createHeroRow({
            .tap = [this](int heroId, int pos) { tapSlot(heroId, pos); },
            .takeOff =
                [this](int heroId, int pos) {
                    if (slotOf(heroId, pos).uid > 0) takeOff(heroId, pos);
                },
        });
    });
    list.openAt(placeOfChoice());
    return list;
}

RankPageListLayer& CultivatePanel::showBag() {
    const auto infoOf = [this](const std::shared_ptr<BaseItemModel>& item) {
        const bool isChosen = m_choice.heroId == 0 && item->getUid() == m_choice.uid;
        return DepotItemView::Info{.item = item, .isSelected = isChosen};
    };
    auto& list = showRows(need("bagScrollView"), m_bag | std::views::transform(infoOf), [this] {
        auto cell = create<DepotItemView>([this](DepotItemView& view) { choose({.uid = view.getItem()->getUid()}); });
        cell->setScale(0.81f);
        return cell;
    });
    list.openAt(placeOfChoice());
    return list;
}

RankPageListLayer& CultivatePanel::refreshLists() {
    if (m_list == List::hero) return showHeroes();
    // The bag is fetched anew, but the heroes keep the order of the last loadHeroes().
    m_bag = getBag();
    return showBag();
}

// ---------------------------------------------------------------- the choice

CultivatePanel::Choice CultivatePanel::slotOf(int heroId, int pos) const {
    const Hero* hero = HeroManager::instance().getHero(heroId);
    return {heroId, pos, hero ? getWorn(*hero, pos) : 0};
}

void CultivatePanel::choose(Choice choice) {
    m_choice = choice;
    refreshLists();
    refreshTab();
}

CultivatePanel::Choice CultivatePanel::getFirst() const {
    if (m_list == List::backpack) return {.uid = m_bag.empty() ? 0 : m_bag.front()->getUid()};
    Choice first;
    for (const int heroId : m_heroIds) {
        for (int pos = 1; pos <= getSlotCount(); ++pos) {
            const Choice slot = slotOf(heroId, pos);
            // The first item that can grow ends the search; the first worn item is kept in case
            // none can. If uid 11 can't grow and uid 12 can, the result is 12.
            if (slot.uid > 0 && canGrow(slot.uid)) return slot;
            if (slot.uid > 0 && first.uid == 0) first = slot;
        }
    }
    return first;
}

void CultivatePanel::tapSlot(int heroId, int pos) {
    const Choice slot = slotOf(heroId, pos);
    if (slot.uid > 0)
        choose(slot);
    else
        openChooser(heroId, pos);
}

void CultivatePanel::onEquipChanged(int heroId) {
    // m_given becomes the choice only when the hero really wears that item in that slot, and is
    // then cleared so that it counts once. Otherwise a change of the chosen hero goes through
    // followed().
    if (heroId == m_given.heroId && slotOf(heroId, m_given.pos).uid == m_given.uid)
        m_choice = std::exchange(m_given, {});
    else if (heroId == m_choice.heroId)
        m_choice = followed(slotOf(heroId, m_choice.pos));
    refreshLists();
    refreshTab();
}

void CultivatePanel::onGrown(int64_t) {
    // refreshLists() would fetch the bag again and could move the item to another place. Here the
    // order is kept, and the rows are only redrawn.
    if (m_list == List::hero)
        showHeroes();
    else
        showBag();
    refreshTab();  // the item may be the chosen one, or a material in the tab
}

// ---------------------------------------------------------------- the tabs

void CultivatePanel::refreshTab() {
    for (int page = 1; page <= static_cast<int>(m_pages.size()); ++page)
        setButtonSelected(need("tep" + std::to_string(page)), page == m_page);
    // Pages count from 1 and indices from 0, so m_page must lie between 1 and the number of pages.
    const Page& page = m_pages[static_cast<size_t>(m_page) - 1];
    Node* node = getTabNode(page.name);
    // The tab is opened only if it doesn't exist yet or isn't the current one. The cast requires
    // that each Page::make creates a CultivateTab.
    if (!node || node != m_tab) m_tab = static_cast<CultivateTab*>(openTabNode(page.name));
    const std::string hint = Serialize::format(m_hint, Serialize::text(page.verb));
    if (auto* tips = find<Label>("tips")) tips->setString(hint);
    auto& nothing = need<Label>("nothing");
    nothing.setString(hint);
    nothing.setVisible(m_choice.uid == 0);
    HelpTips::explainOnTap(need("help"), Serialize::text(m_tab->getHelpKey()));
    m_tab->refresh();
}

std::shared_ptr<Node> CultivatePanel::createTabNode(const std::string& name) {
    // `name` must be the name of a page, because the search result is used directly.
    return std::ranges::find(m_pages, name, &Page::name)->make(*this);
}

void CultivatePanel::onAddTabNode(Node& node, const std::string& name) {
    node.setName(name);
    node.setPlacement({.right = 16, .bottom = 10});
}
