/*
 * Edits a formation as a draft, made of the heroes in m_heroes and the text of the name label.
 * Choosing a tab loads the saved formation into the draft, taps on heroes add or remove them, and
 * each such change redraws everything through refresh(). save() only sends the draft; when the map
 * reports the update, the draft becomes m_saved, the state that leave() compares with to find
 * unsaved changes.
 */
#include "WarMap/LegionBianDuiEditPanel.h"

#include <algorithm>

#include "Hero/Fighters.h"
#include "Hero/HeroManager.h"
#include "Queues/QueueRenamePanel.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/LegionBianDuiEditItemView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(LegionBianDuiEditPanel, "Map.LegionBianDuiEditPanel");

namespace {

constexpr int kTabs = 3;
constexpr float kCell = 68, kSlot = 84;

std::string defaultName(int pos) { return Serialize::text("LegionTroops_team" + std::to_string(pos)); }
std::string tabName(int pos) { return "tab" + std::to_string(pos); }

}  // namespace

LegionBianDuiEditPanel::LegionBianDuiEditPanel(Args args) : m_args(args) {
    fileName = "LegionScene/NodeUI/LegionTroopsEdit";
}

const LegionBianDui* LegionBianDuiEditPanel::getSaved(int pos) const { return warMap(m_args.map).getBianDui(pos); }
// Needs both a formation at this position and a high enough limit: with a limit of 2, the third
// tab stays locked even if the map holds a formation there.
bool LegionBianDuiEditPanel::isOpen(int pos) const {
    return getSaved(pos) && pos <= warMap(m_args.map).getMaxBianDuiCount();
}
// Judges the saved formation, not the draft, so taking heroes out of the editor doesn't make a
// marching formation idle. A formation saved without heroes is never busy.
bool LegionBianDuiEditPanel::isBusy() const {
    const LegionBianDui* saved = getSaved(m_pos);
    return saved && !saved->isEmpty() && saved->getState() != LegionTroopState::kIdle;
}

void LegionBianDuiEditPanel::initNode() {
    const auto weary = [this](int heroId) { return warMap(m_args.map).getDebuffCount(heroId); };
    // The cells in the slots report only weariness, so they get no shade, tick or badge. Their tap
    // handler ignores the hero and removes by slot number.
    for (size_t slot = 0; slot < m_places.size(); ++slot) {
        Node& holder = need("place" + std::to_string(slot + 1));
        auto place = create<LegionBianDuiEditItemView>(LegionBianDuiEditItemView::Hooks{
            .getMarks = [weary](int heroId) { return LegionBianDuiEditItemView::Marks{.weary = weary(heroId)}; },
            .select = [this, slot](int) { remove(slot); }});
        place->setCellSize(kSlot);
        place->setPosition(kSlot / 2, holder.getContentSize().height - kSlot / 2);
        // The holder owns the cell; m_places keeps a plain pointer to it for refresh().
        m_places[slot] = &holder.add(std::move(place));
    }
    for (int pos = 1; pos <= kTabs; ++pos) {
        const LegionBianDui* saved = getSaved(pos);
        auto& tab = need<TabButton>(tabName(pos));
        tab.setString(saved && !saved->isEmpty() ? saved->getName() : defaultName(pos));
        m_tabs.addTabNode(pos, tab);
    }
    // Refuses a locked tab before the change happens. selectBianDui() depends on this, as it uses
    // the saved formation without a check for null.
    m_tabs.setTabChangeGuardian([this](const std::optional<int>&, int pos) {
        if (!isOpen(pos)) g_scene->showTipByKey("LegionTroops_noTeam");
        return isOpen(pos);
    });
    m_tabs.setOnCurrentTabChangedListener([this](int pos) { selectBianDui(pos); });
    refreshLocks();
    refresh();
    // The draft before any tab is chosen also needs a saved state. If the wanted formation is
    // locked, no tab gets selected here, m_pos stays 0, and leave() can close without a question.
    m_saved = getDraft();
    if (isOpen(m_args.pos)) m_tabs.selectTab(m_args.pos);
    need("close").onTap([this] { leave(); });
    need("rename").onTap([this] { rename(); });
    observe(warMap(m_args.map));
}

void LegionBianDuiEditPanel::refreshLocks() {
    for (int pos = 1; pos <= kTabs; ++pos) need(tabName(pos) + ".lock").setVisible(!isOpen(pos));
}

void LegionBianDuiEditPanel::showHeroes() {
    // The hero is used without a null check because the cell asks for marks only after it has
    // found the hero itself.
    const auto marksOf = [this](int heroId) {
        const int team = getTeamOf(heroId);
        return LegionBianDuiEditItemView::Marks{.weary = warMap(m_args.map).getDebuffCount(heroId),
                                                .team = showsTeamNumbers() ? team : 0,
                                                .isInTeam = team > 0,
                                                .isInThisTeam = team == m_pos,
                                                .power = HeroManager::instance().getHero(heroId)->getFightPower()};
    };
    showRows(need("list"), getFighterIds(), [this, marksOf] {
        auto cell = create<LegionBianDuiEditItemView>(
            LegionBianDuiEditItemView::Hooks{.getMarks = marksOf, .select = [this](int heroId) { add(heroId); }});
        cell->setCellSize(kCell);
        return cell;
    });
}

void LegionBianDuiEditPanel::selectBianDui(int pos) {
    m_pos = pos;
    // Clears all slots first, since the saved formation may fill only some of them.
    m_heroes = {};
    const LegionBianDui& saved = *getSaved(pos);
    for (const LegionCard& card : saved.getCardList()) {
        // Card positions start at 1, so position 3 goes to slot 2. Position 0 wraps round to a
        // huge unsigned number and fails the range check below, like a position above 6.
        const auto slot = static_cast<size_t>(card.getPos() - 1);
        if (slot < m_heroes.size()) m_heroes[slot] = card.getHeroId();
    }
    need<Label>("name").setString(saved.isEmpty() ? defaultName(pos) : saved.getName());
    // Must follow the change of the name label, because the label's text is part of the draft.
    m_saved = getDraft();
    refresh();
}

int LegionBianDuiEditPanel::getTeamOf(int heroId) const {
    // The draft speaks for the formation on screen and the saved cards for the others. A hero just
    // taken out here is thus free at once, even though his formation still has him until it is
    // saved.
    if (std::ranges::count(m_heroes, heroId) > 0) return m_pos;
    // Stops at the first position without a formation, so the map must number formations from 1
    // without gaps.
    for (int pos = 1; const LegionBianDui* team = getSaved(pos); ++pos) {
        if (pos != m_pos && std::ranges::count(team->getCardList(), heroId, &LegionCard::getHeroId) > 0) return pos;
    }
    return 0;
}

void LegionBianDuiEditPanel::refresh() {
    int64_t power = 0;
    for (size_t slot = 0; slot < m_heroes.size(); ++slot) {
        const int heroId = m_heroes[slot];
        m_places[slot]->setModel(heroId);
        if (heroId > 0) m_places[slot]->showName();
        need("place" + std::to_string(slot + 1) + ".cancel").setVisible(heroId > 0);
        const Hero* hero = heroId > 0 ? HeroManager::instance().getHero(heroId) : nullptr;
        // Adds up the draft, so the total changes with each tap and not only after saving.
        if (hero) power += hero->getFightPower();
    }
    need<Label>("power").setString(std::to_string(power));
    onTapIf(need<Button>("save"), [this] { return getRefusal(); }, [this] { save(); });
    // The list is redrawn too, because its shades and ticks depend on the draft.
    showHeroes();
}

void LegionBianDuiEditPanel::add(int heroId) {
    // Keeps a hero from being in two formations, or twice in this one.
    if (getTeamOf(heroId) > 0) return g_scene->showTipByKey("LegionTroops_inTeam");
    // Finds the first empty slot: with heroes 5, 0, 7, 0, 0, 0 the new one lands between 5 and 7.
    // A full formation or no chosen tab leaves the draft as it is.
    const auto free = std::ranges::find(m_heroes, 0);
    if (m_pos == 0 || free == m_heroes.end()) return;
    *free = heroId;
    refresh();
}

void LegionBianDuiEditPanel::remove(size_t slot) {
    if (isBusy()) return g_scene->showTipByKey("LegionTroops_busyTeam");
    m_heroes[slot] = 0;
    refresh();
}

LegionBianDuiEditPanel::Draft LegionBianDuiEditPanel::getDraft() const {
    return {m_heroes, need<Label>("name").getString()};
}

void LegionBianDuiEditPanel::leave() {
    // Compares slot by slot, so the same heroes in another order count as a change. Removing a
    // hero and putting him back into the same slot doesn't.
    if (getDraft() == m_saved) return close();
    openDialog<ConfirmPanel>({.text = Serialize::text("PeakContest_askLeave"), .okHandler = [this] { close(); }});
}

void LegionBianDuiEditPanel::rename() {
    constexpr int kLongest = 5;
    if (m_pos == 0) return;
    openDialog<QueueRenamePanel>({
        .maxLength = kLongest,
        .renameHandler =
            [this](const std::string& name) {
                // Changes only the labels. The name goes out with save(), and until then leave()
                // treats it as an unsaved change.
                need<TabButton>(tabName(m_pos)).setString(name);
                need<Label>("name").setString(name);
            },
    });
}

std::string LegionBianDuiEditPanel::getRefusal() const {
    const auto free = std::ranges::count(m_heroes, 0);
    const bool isEmpty = free == std::ssize(m_heroes);
    const LegionBianDui* saved = getSaved(m_pos);
    // The test for a missing formation must stay first, because later ones use the pointer. A
    // formation has to be full or empty: four heroes leave 2 free slots and are refused. Six free
    // slots pass if the saved formation has heroes and the name isn't empty.
    const char* refusal = !saved     ? "LegionTroops_noTeam"
                          : isBusy() ? "LegionTroops_busySave"
                          // Saving an empty formation dissolves it.
                          : isEmpty && saved->isEmpty()             ? "add_embattle_hero"
                          : !isEmpty && free > 0                    ? "LegionTroops_tooFew"
                          : need<Label>("name").getString().empty() ? "LegionTroops_noName"
                                                                    : nullptr;
    return refusal ? Serialize::text(refusal) : "";
}

void LegionBianDuiEditPanel::save() const {
    // The request carries the heroes' uids, not the ids used in the editor. Empty slots are left
    // out, so only the order of the heroes is sent; getRefusal() has already turned down
    // half-filled formations, and nothing is checked again here.
    std::vector<int64_t> uids;
    for (const int heroId : m_heroes) {
        const Hero* hero = heroId > 0 ? HeroManager::instance().getHero(heroId) : nullptr;
        if (hero) uids.push_back(hero->getUid());
    }
    warMap(m_args.map).onUpdateBianDuiRequest(m_pos, uids, need<Label>("name").getString());
}

void LegionBianDuiEditPanel::onUpdateBianDuiTroop(int) {
    // Makes the draft the new saved state, so leave() no longer asks.
    m_saved = getDraft();
    g_scene->showTipByKey("LegionTroops_saved");
    refresh();
}

void LegionBianDuiEditPanel::onUpdateTroop(int64_t id) {
    const LegionTroop* troop = warMap(m_args.map).getTroop(id);
    // A change of the player's own troop can alter what the editor shows, such as weariness.
    // Troops of others, and ids the map doesn't know, are ignored.
    if (troop && troop->isMy()) refresh();
}
