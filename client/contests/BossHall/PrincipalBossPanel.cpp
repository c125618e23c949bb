/*
 * Runs the window of the boss hall: a tab for each kind of boss, the list of that kind and a page
 * about the chosen boss. Taps and new lists from the server lead to refresh(), which builds list
 * and page again from PrincipalBossManager, while everySecond() only updates the times, the fight
 * button and the existing rows. m_chosen remembers one boss for each kind, and m_isChosen tells
 * which of them were picked on purpose and must not be replaced by a default. A fight goes through
 * the line-up dialog, whose handler sends the request.
 */
#include "BossHall/PrincipalBossPanel.h"

#include <algorithm>

#include "BossHall/KingBossListItem.h"
#include "BossHall/PrincipalBossDialogs.h"
#include "Campaign/GameStage.h"
#include "Elements/Marks.h"
#include "Figures/Warlord.h"
#include "Item/Balance.h"
#include "Item/ItemRow.h"
#include "Metadatas/ArgConfig.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(PrincipalBossPanel, "Boss.PrincipalBossPanel");

namespace {

PrincipalBossManager& bosses() { return PrincipalBossManager::instance(); }

// Returns the first boss whom the player can challenge now. If there is none, returns the first boss whose required
// level is reached, or else the first boss.
int firstOf(BossKind kind) {
    const auto rows = PrincipalBossManager::getBosses(kind);
    // Returns 0 if no row fits. This can't be mistaken for a boss, because the ids start with 1.
    const auto find = [&](auto&& fits) {
        const auto row = std::ranges::find_if(rows, [&](const BossRow* boss) { return fits(BossKey{kind, boss->id}); });
        return row == rows.end() ? 0 : (*row)->id;
    };
    // If boss 1 is dead, boss 2 can be fought and boss 3 is locked, this finds 2. Once the player
    // has used up his attempts, every national boss is refused and the next line picks 1.
    if (const int id = find([](const BossKey& boss) { return bosses().getRefusal(boss).empty(); })) return id;
    if (const int id = find([](const BossKey& boss) { return bosses().getMissingLevel(boss) == 0; })) return id;
    return rows.empty() ? 0 : rows.front()->id;
}

// Returns the id of the lord who owns an exclusive boss; 0: nobody, or a national boss.
int64_t holderOf(const BossKey& boss) {
    const auto* state = boss.kind == BossKind::kExclusiveBoss ? bosses().getExclusiveBoss(boss.id) : nullptr;
    return state ? state->roleinfo().role_id() : 0;
}

void buyTry() {
    // Attempts are sold only to a player who has none left.
    if (bosses().getChallengeTime() > 0) {
        g_scene->showTipByKey("Boss_hasTries");
        return;
    }
    GamePlayer::instance().costDiamond(
        {.cost = static_cast<int64_t>(ArgConfig::getNumber("whole_nation_boss_times_cost")),
         .okHandler = [] { bosses().onBuyFightTimeRequest(); },
         .desc = Serialize::text("Boss_buyTry"),
         .check = [] { return bosses().getChallengeTime() == 0; }});
}

}  // namespace

void PrincipalBossPanel::initNode() {
    const BossKey last = bosses().getLastState();
    m_kind = last.kind;
    // After a fight, the window returns to that boss. This must precede chooseFirst(), which would
    // otherwise select a default for his kind. An id of 0 means that the player hasn't fought
    // since the client started.
    if (last.id > 0) setChosen(last);
    chooseFirst();
    observe(bosses());

    const auto addTab = [this](const char* name, const char* node, BossKind kind) {
        addTabButton(name, need(node), [this, kind] {
            m_kind = kind;
            // Comes before the scrolling because it sets m_list and fills it with the bosses of
            // the new kind.
            refresh();
            const auto rows = PrincipalBossManager::getBosses(kind);
            const auto place = std::ranges::find(rows, chosen().id, &BossRow::id) - rows.begin();
            // The place counts from 0, whereas scrollTo() gets a number that counts from 1.
            m_list->scrollTo(static_cast<int>(place) + 1);
            return true;
        });
    };
    addTab("kAllBoss", "tab1", BossKind::kAllBoss);
    addTab("kExclusiveBoss", "tab2", BossKind::kExclusiveBoss);
    need("help").onTap([this] {
        const char* rules = m_kind == BossKind::kAllBoss ? "Boss_wholeRules" : "Boss_exclusiveRules";
        openDialog<HelpTips>({.text = Serialize::text(rules), .node = need("help").weak_from_this()});
    });
    // Reads chosen() at the time of the tap, so the ranking belongs to the boss on the page at
    // that moment.
    need("page.whole.rank").onTap([this] { openDialog<PrincipalBossRankPanel>({.id = chosen().id}); });
    need("page.whole.box").onTap([this] { openDialog<PrincipalRewardPanel>(); });
    need("page.whole.buy").onTap(buyTry);
    need("page.exclusive.buy").onTap([this] { openDialog<ItemBuyPanel>(); });
    need("page.fight").onTap([this] { fight(); });
    // Needs both tabs to exist. The tab's handler fills the window for the first time, with what
    // the manager already knows.
    selectTabButton(m_kind == BossKind::kAllBoss ? "kAllBoss" : "kExclusiveBoss");
    // The window doesn't wait for these replies. When the list arrives, onGetWholeBossListInfo()
    // draws everything again.
    bosses().onGetBossListRequest();
    bosses().onGetSelfBossInfoRequest();
    listen(day_passed, [] { bosses().onGetSelfBossInfoRequest(); });  // a new day resets the price of crusade orders
}

void PrincipalBossPanel::choose(const BossKey& boss) {
    // Only a missing level prevents the choice. A boss who is dead or occupied can still be looked
    // at, although he can't be fought.
    if (PrincipalBossManager::getMissingLevel(boss) > 0) return;
    setChosen(boss);
    refresh();
}

void PrincipalBossPanel::setChosen(const BossKey& boss) {
    m_chosen[boss.kind] = boss.id;
    // From now on, chooseFirst() leaves this kind alone, even if the boss dies.
    m_isChosen.insert(boss.kind);
}

// Selects a boss for each kind that isn't in m_isChosen.
void PrincipalBossPanel::chooseFirst() {
    for (const BossKind kind : {BossKind::kAllBoss, BossKind::kExclusiveBoss})
        if (!m_isChosen.contains(kind)) m_chosen[kind] = firstOf(kind);
}

void PrincipalBossPanel::onGetWholeBossListInfo() {
    // The default depends on the state of the bosses. Before the first list arrives none of them
    // is known to be dead, so the choice made in initNode() may no longer be the best.
    chooseFirst();
    refresh();
}

void PrincipalBossPanel::refresh() {
    std::vector<KingBossListItem::Entry> entries;
    // Only the entry of the chosen boss is highlighted. A new choice therefore needs a full
    // refresh(), as rows that merely update themselves keep their old background.
    for (const BossRow* row : PrincipalBossManager::getBosses(m_kind))
        entries.push_back({{m_kind, row->id}, row->id == chosen().id});
    m_list =
        &showRows<KingBossListItem>(need("list"), std::move(entries), [this](const BossKey& boss) { choose(boss); });
    refreshPage();
}

void PrincipalBossPanel::refreshPage() {
    constexpr int kFiles = 12;
    const auto boss = PrincipalBossManager::getBoss(chosen());
    need("page").setVisible(boss != nullptr);
    if (!boss) return;
    // The icon serves as the id of a hero. Without such a hero, the figure on the page isn't set.
    if (const auto hero = HeroConfig::find(boss->icon)) need<Warlord>("page.boss").show(*hero, kFiles);
    need<Label>("page.name").setString(boss->name);
    need<Label>("page.level").setString(Serialize::format("Boss_level", boss->boss_level));
    need<ItemRow>("page.reward").show(PrincipalBossManager::getReward(chosen()));
    const bool isWhole = m_kind == BossKind::kAllBoss;
    need("page.whole").setVisible(isWhole);
    need("page.exclusive").setVisible(!isWhole);
    if (isWhole)
        showWholePage();
    else
        showExclusivePage();
    refreshTimes();
}

void PrincipalBossPanel::showWholePage() {
    Node& page = need("page.whole");
    const int id = chosen().id;
    page.need<ItemRow>("first").show(dropsOf(WholeNationBossConfig::find(id)->first_drop));
    const int rank = bosses().getSelfRank(id);
    page.need<Label>("rank.text")
        .setString(rank > 0 ? Serialize::format("Boss_rank", rank) : Serialize::text("Boss_noRank"));
    const auto boxes = bosses().getBoxList();
    // kOpen marks a box that is ready to be taken. One is enough to change the chest and the
    // colour of the count.
    const bool isReady = std::ranges::count(boxes, RewardBox::State::kOpen, &RewardBox::state) > 0;
    page.need<Chest>("box.chest").setState(isReady ? Chest::State::Ready : Chest::State::Closed);
    auto& count = page.need<Label>("box.count");
    count.setString(std::to_string(bosses().getWholeBossChallegeTime()));
    count.setColorId(isReady ? "A2" : "A0");
    // With 7 attempts made and the next box at 10, the two labels read "7" and "/10".
    page.need<Label>("box.goal").setString("/" + std::to_string(bosses().getLestReceiveTimes()));
    page.need<Label>("tries").setString(
        Serialize::format("Boss_tries", bosses().getChallengeTime(), BossHall::kMaxTries));
    const auto* state = bosses().getWholeBoss(id);
    // These are the tries left at this boss, unlike the label above, which shows the player's
    // attempts for all national bosses. If the server hasn't sent the boss, none count as used.
    const int left = std::max(0, BossHall::kTriesPerLife - (state ? state->role_challenge_times() : 0));
    page.need<Label>("left").setString(std::to_string(left) + "/" + std::to_string(BossHall::kTriesPerLife));
}

void PrincipalBossPanel::showExclusivePage() {
    Node& page = need("page.exclusive");
    const auto* state = bosses().getExclusiveBoss(chosen().id);
    const int life = state ? state->hp() : 0;
    page.need<Label>("life").setString(Serialize::format("Boss_life", life));
    // The life goes into the bar unscaled, so hp() has to be a percentage.
    page.need<ProgressBar>("bar").setPercent(static_cast<float>(life));
    // An end above 0 also proves that the state exists, which is why the owner's name below can be
    // read without a check for null.
    const bool isOwned = bosses().getOwnedUntil(chosen().id) > 0;
    page.need<Label>("owner").setString(
        Serialize::format("Boss_owner", isOwned ? state->roleinfo().role_name() : Serialize::text("Boss_nobody")));
    page.need<Cost>("cost").show(ExclusiveBossConfig::find(chosen().id)->item_num);
}

void PrincipalBossPanel::refreshTimes() {
    // Changes the look of the button according to the same test that fight() makes, and fight()
    // then tells the player the reason.
    need<Button>("page.fight").setEnabledLook(bosses().getRefusal(chosen()).empty());
    if (m_kind == BossKind::kAllBoss) {
        // With all attempts in stock no further one is due, so a text replaces the countdown.
        const bool isFull = bosses().getChallengeTime() >= BossHall::kMaxTries;
        need<Label>("page.whole.time")
            .setString(isFull ? Serialize::text("Boss_full") : timeUntil("Boss_nextTry", bosses().getNextTryTime()));
    } else {
        // For a boss who is dead or hasn't been sent, the escape time is 0 and the countdown shows
        // zero.
        need<Label>("page.exclusive.time").setString(timeUntil("Boss_escape", bosses().getEscapeTime(chosen().id)));
        const int64_t ownedUntil = bosses().getOwnedUntil(chosen().id);
        need<Label>("page.exclusive.ownedTime")
            .setString(ownedUntil > 0 ? timeUntil("Boss_ownedTime", ownedUntil) : Serialize::text("Boss_hold"));
    }
}

void PrincipalBossPanel::everySecond() {
    // The list exists only after the first refresh(), but the timer may start earlier.
    if (!m_list) return;
    bosses().askForWhatHasEnded();
    refreshTimes();
    // The rows update themselves in place, so the list isn't built again every second.
    for (auto* row : m_list->getAllViews<KingBossListItem>()) row->refresh();
}

void PrincipalBossPanel::fight() {
    // A copy, because the choice may change while the line-up dialog is open, and the attack must
    // go to the boss for whom it was opened.
    const BossKey boss = chosen();
    if (const std::string refusal = bosses().getRefusal(boss); !refusal.empty()) {
        g_scene->showTips(refusal);
        return;
    }
    // Turns a default into a deliberate choice, so that a new list can't switch the page to
    // another boss in the meantime.
    setChosen(boss);
    // Another lord may take the boss while the player chooses his heroes.
    const auto attack = [boss, before = holderOf(boss)](const LineUp& lineUp) {
        // Compares the owner at the tap with the present one. If the boss was free or belonged to
        // lord 7 and now belongs to lord 9, the attack stops. If lord 7 still has him, or he has
        // become free, it goes ahead.
        if (holderOf(boss) != 0 && holderOf(boss) != before) return g_scene->showTipByKey("12255");
        bosses().onFightBossRequest(boss, lineUp);
    };
    openDialog<PrincipalBossEmbattlePanel>(
        {.stage = {.name = PrincipalBossManager::getBoss(boss)->name}, .battleHandler = attack});
}
