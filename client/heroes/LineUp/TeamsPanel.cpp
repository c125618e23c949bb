/*
 * Lets the player edit a draft of several line-ups and holds helpers that check line-ups before
 * use. initNode() builds the tabs, loads the draft through getTroopSource() and shows it. Taps
 * change m_troopList and m_cardTroopList together and end in refresh(), which redraws the buttons,
 * the selected line-up, the hero list and the tabs. Nothing reaches saveTroops() before onSave().
 * Line-ups are numbered from 1, while the vectors that hold them count from 0.
 */
#include "LineUp/TeamsPanel.h"

#include <algorithm>

#include "AudioEngineEx.h"
#include "Hero/Fighters.h"
#include "Hero/HeroManager.h"
#include "LineUp/PeakContestTeamRow.h"
#include "LineUp/TeamFlag.h"
#include "LineUp/TeamTab.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

namespace {
// Number of the last country button, which turns the filter off. The loops over the buttons use it
// as their upper bound, too.
constexpr int kAllCountries = 5;

// A hero in the list, with his level and fight power.
class HeroCell : public Node {
public:
    HeroCell(const TeamOwner& owner, PeakContestTeamItemView::Handler handler)
        : m_view(create<PeakContestTeamItemView>(&owner)) {
        setContentSize({95, 104});
        m_view->setName("hero");
        m_view->setAnchorPoint({});
        m_view->setScale(72 / m_view->getContentSize().width);
        m_view->setPosition(11, 24);
        m_view->setSelectHandler(std::move(handler));
        addChild(m_view);
        m_level->setAnchorPoint({1, 0.5f});
        m_level->setPosition(82, 40);  // above the hero's name
        // A child of `item`, so the level is scaled together with the portrait, and its position
        // is in the coordinates of `item`.
        m_view->need("item").addChild(m_level, 1);
        m_power->setName("power");
        m_power->setPosition(47, 12);
        addChild(m_power);
    }
    void setModel(const ArenaHeroView::Info& info) {
        m_view->setModel(info);
        m_level->setString(std::to_string(info.level));
        // The power comes from the player's own hero and not from `info`. It stays blank if the
        // uid isn't found.
        const Hero* hero = HeroManager::instance().getHeroByUid(info.id);
        m_power->setString(hero ? std::to_string(hero->getFightPower()) : "");
    }

private:
    const std::shared_ptr<PeakContestTeamItemView> m_view;
    const std::shared_ptr<Label> m_level =
        std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 18, .color = "lit", .outline = 2});
    const std::shared_ptr<Label> m_power =
        std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 14, .color = "gold"});
};
}  // namespace

std::string countOf(const std::vector<int64_t>& troop) {
    return "(" + std::to_string(troop.size()) + "/" + std::to_string(kLineUpSize) + ")";
}

int64_t powerOf(const std::vector<int64_t>& troop) {
    int64_t power = 0;
    for (const int64_t uid : troop) {
        // Uids without a hero add nothing.
        if (const Hero* hero = HeroManager::instance().getHeroByUid(uid)) power += hero->getFightPower();
    }
    return power;
}

int findShortTroop(const TroopList& troops) {
    const auto isShort = [](const auto& troop) { return troop.size() < kLineUpSize; };
    // Line-ups with 6, 4 and 6 heroes give iterator index 1, so the result is 2. The + 1 keeps 0
    // free for "none".
    const auto found = std::ranges::find_if(troops, isShort);
    return found == troops.end() ? 0 : static_cast<int>(found - troops.begin()) + 1;
}

std::string getEmptyRefusal(const TroopList& troops) {
    const bool isAnyEmpty = std::ranges::any_of(troops, &std::vector<int64_t>::empty);
    return isAnyEmpty ? Serialize::text("PeakContest_noTroop") : "";
}

// The refusal is worked out now and copied into the button's condition. Call this again after the
// line-ups change, or the buttons keep the old state.
void showNextStep(const TroopList& troops, Button& change, Button& use, std::function<void()> act) {
    const std::string refusal = getEmptyRefusal(troops);
    change.setKind(refusal.empty() ? Button::Kind::Secondary : Button::Kind::Primary);
    onTapIf(use, [refusal] { return refusal; }, std::move(act));
}

void confirmShortTroops(DialogOwner& owner, const TroopList& troops, std::function<void()> onConfirm) {
    const int troop = findShortTroop(troops);
    // Calls onConfirm before this function returns. With a short line-up the call comes later,
    // from the dialog, so what the callback captures must live until then.
    if (troop == 0) return onConfirm();
    owner.openDialog<ConfirmPanel>(
        {.text = Serialize::format("PeakContest_short", troop), .okHandler = std::move(onConfirm)});
}

TeamsPanel::TeamsPanel(Setup setup) : m_setup(std::move(setup)) { fileName = "MenuScene/NodeUI/PeakContestArray"; }

TeamsPanel::~TeamsPanel() = default;

void TeamsPanel::initNode() {
    need<Label>("title").setString(Serialize::text(m_setup.title));
    need("close").onTap([this] { leave(); });
    need("next").onTap([this] { selectTroop(m_selectTroop + 1); });
    need("save").setCareful(false);
    for (int country = 1; country <= kAllCountries; ++country)
        need("country" + std::to_string(country)).onTap([this, country] { selectCountry(country); });
    need<PeakContestTeamRow>("team").setRemoveHandler([this](const auto& hero) { delTroopList(hero.id); });
    makeTabs();
    setTroops(getTroopSource());
    // Has to be last: it calls refresh(), which needs the tabs and the draft. The tabs must match
    // the draft in number, because updateTroopNum() uses the same index for both.
    selectCountry(kAllCountries);
}

// Shows up to five line-ups in one column, and more in two columns.
void TeamsPanel::makeTabs() {
    constexpr float kGap = 8;
    Node& place = need("teams");
    // The division rounds up: 7 line-ups give 2 columns and (7 + 1) / 2 = 4 rows, and 5 line-ups
    // give 1 column and 5 rows.
    const int columns = m_setup.troops > 5 ? 2 : 1, rows = (m_setup.troops + columns - 1) / columns;
    const Size room = place.getContentSize();
    const Size size{(room.width - kGap * static_cast<float>(columns - 1)) / static_cast<float>(columns),
                    (room.height - kGap * static_cast<float>(rows - 1)) / static_cast<float>(rows)};
    for (int troop = 1; troop <= m_setup.troops; ++troop) {
        const auto tab = create<TeamTab>(troop, size);
        tab->setName("team" + std::to_string(troop));
        tab->setTitle(getTroopMark(troop), getTroopName(troop), !getTroopLock(troop).empty());
        // Fills the rows from left to right. In two columns, line-up 4 has column 1 and row 1, the
        // second place in the second row. Since y grows upwards, the rows are counted down from
        // the top of the room.
        const auto column = static_cast<float>((troop - 1) % columns), row = static_cast<float>((troop - 1) / columns);
        tab->setPosition(column * (size.width + kGap), room.height - size.height - row * (size.height + kGap));
        tab->onTap([this, troop] { selectTroop(troop); });
        place.addChild(tab);
        m_tabs.push_back(tab);
    }
}

// --- the draft

TroopList TeamsPanel::withoutMissing(TroopList troops) const {
    // Makes the number of line-ups equal to the setup: missing ones are added empty, and extra
    // ones are dropped. getTroopCount() and the tabs rely on this.
    troops.resize(static_cast<size_t>(m_setup.troops));
    if (!m_setup.keepsDeputies) return withoutUnavailable(std::move(troops));
    // Deputies stay here; only uids for which the manager has no hero are removed.
    for (auto& troop : troops)
        std::erase_if(troop, [](int64_t uid) { return !HeroManager::instance().getHeroByUid(uid); });
    return troops;
}

void TeamsPanel::setTroops(TroopList troops) {
    m_troopList = withoutMissing(std::move(troops));
    // Rebuilt from the filtered draft, so that heroes who were removed from it don't count as
    // taken.
    m_cardTroopList.clear();
    for (int troop = 1; troop <= getTroopCount(); ++troop) {
        for (const int64_t uid : getTroop(troop)) m_cardTroopList[uid] = troop;
    }
}

// A hero in no line-up isn't in the map; callers take a result above 0 as "taken".
int TeamsPanel::getCardTroop(int64_t uid) const { return valueIn(m_cardTroopList, uid); }

void TeamsPanel::addTroopList(const Hero& hero) {
    // Keeps a hero from being in two line-ups, or twice in the same one.
    if (getCardTroop(hero.getUid()) > 0) {
        g_scene->showTipByKey(m_setup.taken);
        return;
    }
    AudioEngineEx::playEffect("PickHero.mp3");
    // The size isn't checked here. The tap handler in updateHeroList() refuses a seventh hero, and
    // other callers have to check it themselves.
    m_troopList.at(static_cast<size_t>(m_selectTroop - 1)).push_back(hero.getUid());
    m_cardTroopList[hero.getUid()] = m_selectTroop;
    refresh();
}

void TeamsPanel::delTroopList(int64_t uid) {
    auto& troop = m_troopList.at(static_cast<size_t>(m_selectTroop - 1));
    const auto hero = std::ranges::find(troop, uid);
    // A hero who isn't in the selected line-up is left alone, even if another line-up has him.
    if (hero == troop.end()) return;
    troop.erase(hero);
    m_cardTroopList.erase(uid);
    refresh();
}

// --- the views

void TeamsPanel::selectTroop(int troop) {
    // The `next` button asks for the number after the selected one, which doesn't exist after the
    // last line-up.
    if (troop > getTroopCount()) return;
    // A locked line-up shows its reason and leaves the selection as it was.
    if (const std::string lock = getTroopLock(troop); !lock.empty()) {
        g_scene->showTips(lock);
        return;
    }
    m_selectTroop = troop;
    refresh();
}

void TeamsPanel::selectCountry(int country) {
    // Stores the new country and compares the old one with it in one step. The first call from
    // initNode() passes the initial value 5, so it doesn't scroll.
    const bool isOther = std::exchange(m_selectCountry, country) != country;
    for (int i = 1; i <= kAllCountries; ++i)
        need<TabButton>("country" + std::to_string(i)).setLight(i == m_selectCountry);
    m_heroList.clear();
    // The list is read again here and not in refresh(), so adding or removing a hero doesn't
    // change its entries or their order.
    for (const Hero* hero : getHeroSource()) {
        if (country == kAllCountries || hero->getCountry() == country)
            m_heroList.push_back(ArenaHeroView::infoOf(hero));
    }
    refresh();
    // After refresh(), so that it scrolls the rows of the new country. Selecting the same country
    // again keeps the position.
    if (isOther) need<ScrollView>("heroList").scrollToTop();
}

void TeamsPanel::refresh() {
    need("save").setVisible(canSaveHere());
    // Set on each refresh, so that the button follows the current draft. The taps go through
    // virtual functions, so a derived class can change the condition and the action.
    onTapIf(need<Button>("save"), [this] { return getRefusal(); }, [this] { onSave(); });
    need("next").setVisible(!canSaveHere());
    updateTroopList();
    updateHeroList();
    updateTroopNum();
}

void TeamsPanel::updateTroopList() {
    need<Label>("name").setString(getTroopName(m_selectTroop));
    need<TeamFlag>("flag").show(m_selectTroop, getTroopMark(m_selectTroop));
    need<PeakContestTeamRow>("team").showOwn(getTroop(m_selectTroop));
    need<Label>("power").setString(std::to_string(powerOf(getTroop(m_selectTroop))));
}

// The existing cells are updated, so that the list keeps its scroll position.
void TeamsPanel::updateHeroList() {
    showRows(need("heroList"), m_heroList, [this] {
        return create<HeroCell>(*this, [this](const ArenaHeroView::Info& info) {
            // The line-up is looked up at the time of the tap, so cells that are used again work
            // for whichever line-up is selected then.
            if (getTroop(m_selectTroop).size() >= kLineUpSize)
                g_scene->showTipByKey("PeakContest_troopFull");
            else if (const Hero* hero = HeroManager::instance().getHeroByUid(info.id))
                addTroopList(*hero);
        });
    });
}

void TeamsPanel::updateTroopNum() {
    for (int troop = 1; troop <= getTroopCount(); ++troop)
        m_tabs[static_cast<size_t>(troop - 1)]->show(getTroop(troop), troop == m_selectTroop);
}

std::string TeamsPanel::getTroopName(int troop) const {
    return Serialize::format("PeakContest_troop", teamNumeral(troop));
}

// --- loading and saving

std::vector<Hero*> TeamsPanel::getHeroSource() const { return getFighters(); }

std::string TeamsPanel::getRefusal() const { return getEmptyRefusal(m_troopList); }

void TeamsPanel::leave() {
    // The saved line-ups pass through the same filter as the draft. Otherwise a hero who has
    // become unavailable would look like a change by the player.
    if (m_troopList == withoutMissing(getTroopSource())) return onLeave();
    openDialog<ConfirmPanel>({.text = Serialize::text("PeakContest_askLeave"), .okHandler = [this] { onLeave(); }});
}

void TeamsPanel::onSave() {
    // Saves the draft as it is when the callback runs, then closes. If the player declines, the
    // dialog stays open with the draft unchanged.
    confirmShortTroops(*this, m_troopList, [this] {
        AudioEngineEx::playEffect("TopArenaSave.mp3");
        saveTroops(m_troopList);
        close();
    });
}
