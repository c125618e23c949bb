/*
 * Lets the player distribute soldiers among a formation's heroes, start the refill, and then speed
 * it up or cancel it. m_plan holds the chosen numbers, and getMax() limits them by free room,
 * silver and the city's store. Each refresh() fits the plan to these limits again, since they can
 * change while the dialog is open. In the state kAddHp the same widgets show the running refill
 * instead of the plan, and the left and right buttons change their meaning. Requests go to
 * legionWar(), and onAddBianDuiRes() clears the plan once a refill has begun.
 */
#include "LegionWar/LegionTroopsAddHpPanel.h"

#include <algorithm>
#include <numeric>

#include "Hero/HeroManager.h"
#include "LegionWar/LegionTroopsAddHpItemView.h"
#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "Troops/Soilder.h"
#include "UI/ConfirmPanel.h"
#include "Util/TimeText.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"
#include "shared/war/LegionWarCosts.h"

REGISTER_DIALOG(LegionTroopsAddHpPanel, "Map.LegionTroopsAddHpPanel");

void LegionTroopsAddHpItemView::init() {
    StageHeroItemView::init();
    // Read after the base class has run its init(), so that the frame covers the finished item.
    const Size size = getContentSize();
    m_frame = std::make_shared<ThemeBox>(Look::SelectedFrame, size);
    m_frame->setPosition(size.width / 2, size.height / 2);
    m_frame->setAnchorPoint({0.5f, 0.5f});
    m_frame->setVisible(false);
    addChild(m_frame);
}

void LegionTroopsAddHpItemView::showLoad(int heroId, int64_t now, int64_t planned, int64_t max) {
    // A maximum of 0 gives an empty bar instead of a division by zero.
    const auto percent = [max](int64_t amount) {
        return max > 0 ? static_cast<float>(amount) / static_cast<float>(max) * 100 : 0;
    };
    // The model gets the sum, while the bar gets both parts. With 300 soldiers, 200 planned and a
    // maximum of 1000, the bar stands at 30 percent and its planned part reaches 50.
    setModel(heroId, {now + planned, max});
    auto& bar = need<ProgressBar>("hpbar");
    bar.setPercent(percent(now));
    bar.setPlanned(percent(now + planned));
}

void LegionTroopsAddHpItemView::setIsSelect(bool selected) { m_frame->setVisible(selected); }

// ---------------------------------------------------------------- the numbers of soldiers

LegionTroopsAddHpPanel::LegionTroopsAddHpPanel(Args args) : LegionCityDialog(args.city), m_biandui(args.biandui) {
    fileName = "LegionScene/NodeUI/LegionTroopsAddHp";
}

LegionTroopsAddHpPanel::Load LegionTroopsAddHpPanel::getLoad(const LegionCard& card) const {
    return {card.getHp(), card.getMaxHp()};
}
int64_t LegionTroopsAddHpPanel::getStore() const { return getCity() ? getCity()->getHp() : 0; }
int64_t LegionTroopsAddHpPanel::getTaken(int64_t amount) const { return LegionWarCosts::refillRecruits(amount); }
int64_t LegionTroopsAddHpPanel::getPrice(int64_t amount, int heroId) const {
    return legionWar().getAddHpCostCoin(amount, heroId);
}

bool LegionTroopsAddHpPanel::isAddingHp() const {
    return getTeam() && getTeam()->getState() == LegionTroopState::kAddHp;
}
// Places count from 0 and the formation's cards from 1. The result is null if there is no
// formation.
const LegionCard* LegionTroopsAddHpPanel::getCard(size_t place) const {
    return getTeam() ? getTeam()->getCard(static_cast<int>(place) + 1) : nullptr;
}

// The start value is an int64_t because accumulate() adds in the type of its start value; a plain
// 0 would add in int.
int64_t LegionTroopsAddHpPanel::getPlanned() const { return std::accumulate(m_plan.begin(), m_plan.end(), int64_t{0}); }
// Returns how many soldiers the player has chosen for the hero in this place. During a refill, returns how many the
// hero is getting.
int64_t LegionTroopsAddHpPanel::getAmount(size_t place) const {
    const LegionCard* card = getCard(place);
    return card && isAddingHp() ? card->getTransHp() : m_plan[place];
}
// Uses getAmount(), so during a refill this is the price of the soldiers on their way and not of
// the plan.
int64_t LegionTroopsAddHpPanel::getPlannedPrice() const {
    int64_t sum = 0;
    for (size_t place = 0; place < kPlaces; ++place) {
        if (const LegionCard* card = getCard(place)) sum += getPrice(getAmount(place), card->getHeroId());
    }
    return sum;
}

// Returns the maximum that the player can choose for this hero, after subtracting what he has chosen for the others.
int64_t LegionTroopsAddHpPanel::getMax(size_t place) const {
    const LegionCard* card = getCard(place);
    if (!card || isAddingHp()) return 0;
    // The hero's own share is given back before the search, since his number is about to be
    // replaced. With 1000 silver, a plan for 700 and 300 of that for him, he can spend 1000 - 700
    // + 300 = 600.
    const int64_t own = m_plan[place];
    const int64_t silver =
        legionWar().getRes(LegionMapResType::kCopper) - getPlannedPrice() + getPrice(own, card->getHeroId());
    const Load load = getLoad(*card);
    const int64_t others = getPlanned() - own;
    // Not below 0, even if the hero has more soldiers than his maximum.
    int64_t least = 0, most = std::max<int64_t>(0, load.max - load.now);
    // Halves the range until one number is left. This requires that price and recruits never fall
    // as the amount grows. least is the largest amount found to fit so far, or 0, and everything
    // above most is ruled out.
    while (least < most) {
        // Rounds up, because with least 4 and most 5 a middle of 4 would leave the range unchanged
        // forever. With room for 10 and silver for 6, the middles are 5, 8, 6 and 7, and the
        // result is 6.
        const int64_t middle = least + (most - least + 1) / 2;
        if (getPrice(middle, card->getHeroId()) <= silver && getTaken(others + middle) <= getStore())
            least = middle;
        else
            most = middle - 1;
    }
    return least;
}

// Sets the chosen numbers to the wanted ones, as far as the limits allow. The first heroes get their soldiers first.
void LegionTroopsAddHpPanel::fit(const Amounts& wanted) {
    // Cleared first, so that getMax() subtracts just the heroes already served and not old numbers
    // of later ones. The argument must therefore not refer to m_plan itself.
    m_plan = {};
    // If two heroes want 500 each and the limits allow 700 in total at equal prices, they get 500
    // and 200.
    for (size_t place = 0; place < kPlaces; ++place) m_plan[place] = std::min(wanted[place], getMax(place));
}

void LegionTroopsAddHpPanel::fillAll() {
    Amounts all;
    // Stands for as many as possible; fit() cuts it down to the limit of each hero.
    all.fill(std::numeric_limits<int64_t>::max());
    fit(all);
    if (getCity()) refresh();
}

void LegionTroopsAddHpPanel::plan(int64_t amount) {
    // Accepts numbers outside the range: the plus button passes the largest int64_t, and the
    // slider can yield a negative number. The upper bound is at least 0, as clamp() requires.
    m_plan[m_selected] = std::clamp<int64_t>(amount, 0, getMax(m_selected));
    if (getCity()) refresh();
}

// ---------------------------------------------------------------- the content

void LegionTroopsAddHpPanel::initNode() {
    for (size_t place = 0; place < kPlaces; ++place) {
        Node& holder = need("card" + std::to_string(place + 1));
        m_cards[place] = &holder.add(create<LegionTroopsAddHpItemView>());
        m_cards[place]->setAnchorPoint({0, 0});
        m_cards[place]->setSelectHandler([this, place](int) { select(place); });
    }
    need<Slider>("slider").setHandler([this](float value) {
        if (const LegionCard* card = getCard(m_selected); card && !isAddingHp()) {
            const Load load = getLoad(*card);
            // The slider stands for the hero's total, so his present soldiers are subtracted. At
            // 0.75 with a maximum of 1000 and 600 present, 750 - 600 = 150 are planned.
            plan(std::llround(static_cast<double>(value) * static_cast<double>(load.max)) - load.now);
        }
        // Read again after plan(), whose refresh() may have set the slider back to what the limits
        // allow.
        return need<Slider>("slider").getValue();
    });
    need("plus").onTap([this] { plan(std::numeric_limits<int64_t>::max()); });
    need("minus").onTap([this] { plan(0); });
    need("fill").onTap([this] { fillAll(); });
    need("left").onTap([this] {
        // The guard covers just this button, whose meaning changes from cancelling to dismissing
        // when a refill ends.
        if (!m_isGuarded && getCity()) onLeftButton();
    });
    need("right").onTap([this] {
        if (getCity()) onRightButton();
    });
    setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
    // Comes last, because it uses m_cards and triggers the first refresh.
    select(0);
}

void LegionTroopsAddHpPanel::select(size_t place) {
    m_selected = place;
    for (size_t i = 0; i < kPlaces; ++i) m_cards[i]->setIsSelect(i == place);
    if (getCity()) refresh();
}

void LegionTroopsAddHpPanel::refresh() {
    const bool isAdding = isAddingHp();
    // When a refill ends, the button for cancelling it becomes the button that dismisses all soldiers. This button is
    // blocked for a second, because the player may have tapped too late.
    if (std::exchange(m_wasAdding, isAdding) && !isAdding) {
        // Reached once per refill: the exchange has already stored the new state, so the next
        // refresh doesn't start the guard again.
        m_isGuarded = true;
        setTimer(1, [this] { m_isGuarded = false; }, "guard");
    }
    // Passes a copy, because fit() clears m_plan before reading the wanted numbers. During a
    // refill getMax() is 0, so the plan becomes empty here.
    fit(Amounts(m_plan));
    for (size_t place = 0; place < kPlaces; ++place) {
        const LegionCard* card = getCard(place);
        m_cards[place]->setVisible(card != nullptr);
        if (!card) continue;
        const Load load = getLoad(*card);
        m_cards[place]->showLoad(card->getHeroId(), load.now, getAmount(place), load.max);
    }
    need<Label>("team").setString(getTeam() ? getTeam()->getName() : "");
    need<Label>("store").setString(std::to_string(getStore()));
    need<Label>("silver").setString(std::to_string(legionWar().getRes(LegionMapResType::kCopper)));
    need<Label>("price").setString(std::to_string(getPlannedPrice()));
    // The button "fill" is highlighted while the player can add soldiers, but hasn't chosen any.
    const bool isPlanned = getPlanned() > 0;
    bool canPlan = false;
    // Must follow fit(), since it compares the current plan with the limits.
    for (size_t place = 0; place < kPlaces; ++place) canPlan |= getMax(place) > m_plan[place];
    need("fill").setVisible(!isAdding);
    need<Button>("fill").setKind(canPlan && !isPlanned ? Button::Kind::Primary : Button::Kind::Secondary);
    need<Button>("right").setEnabledLook(isAdding || isPlanned);
    if (const LegionCard* card = getCard(m_selected)) {
        const Load load = getLoad(*card);
        const int64_t planned = getAmount(m_selected);
        // At least 1, as it is the divisor for the slider's positions.
        const auto most = static_cast<float>(std::max<int64_t>(load.max, 1));
        auto& slider = need<Slider>("slider");
        // The slider can't go below the soldiers already present: with 300 of 1000 it begins at
        // 0.3.
        slider.setMin(static_cast<float>(load.now) / most);
        slider.setValue(static_cast<float>(load.now + planned) / most);
        const Hero* hero = HeroManager::instance().getHero(card->getHeroId());
        const Soilder* soldier = hero ? hero->getCurSoilder() : nullptr;
        need<Label>("kind").setString(soldier ? soldier->getName() : "-");
        need<Label>("amount").setString(std::to_string(load.now + planned) + "/" + std::to_string(load.max));
        need<Label>("cardprice").setString(std::to_string(getPrice(planned, card->getHeroId())));
        // The time for the selected hero alone; refreshTime() shows the one for the whole
        // formation.
        need<Label>("cardtimes.cardtime")
            .setString(formatTime("H:M:S", legionWar().getAddHpCostTime(planned, m_cityId)));
    }
    refreshTexts();
    refreshTime();
}

void LegionTroopsAddHpPanel::refreshTexts() {
    const bool isAdding = isAddingHp();
    const LegionBianDui* team = getTeam();
    const LegionTroop* troop = team ? team->getTroop() : nullptr;
    int64_t total = getPlanned();
    // During a refill the plan is 0 after fit(), so the soldiers on their way are added from the
    // troop. With 2000 present and 500 coming, the total is 2500.
    if (troop) total += troop->getTotalHp() + (isAdding ? troop->getTotalTransNum() : 0);
    need<Label>("total").setString(std::to_string(total));
    need<Label>("times.text").setString(Serialize::text(isAdding ? "LegionTroops_cardTime" : "LegionTroops_time"));
    auto& left = need<Button>("left");
    left.setString(Serialize::text(isAdding ? "LegionTroops_undo" : "LegionTroops_disband"));
    // Dismissing needs the state kDefensive, the same condition that onLeftButton() tests on a
    // tap.
    left.setEnabledLook(isAdding || (team && team->getState() == LegionTroopState::kDefensive));
    const int most = LegionTroop::getMaxAddHpSpeedTime();
    auto& right = need<Button>("right");
    // Shows the remaining speed-ups and the maximum: after 2 of 5, the numbers are 3 and 5.
    right.setString(isAdding && troop
                        ? Serialize::format("LegionTroops_faster", most - troop->getAddHpSpeedTime(), most)
                        : Serialize::text("LegionTroops_start"));
    right.setKind(isAdding ? Button::Kind::Secondary : Button::Kind::Primary);
}

void LegionTroopsAddHpPanel::refreshTime() {
    const LegionTroop* troop = getTeam() ? getTeam()->getTroop() : nullptr;
    // The timer calls this method directly, without the test for the city that precedes the calls
    // of refresh().
    if (!getCity()) return;
    // Counts down to the end of a running refill. Before the start, it estimates the time that the
    // plan would take.
    const int64_t seconds = isAddingHp() && troop ? secondsUntil(troop->getAddHpEndTime())
                                                  : legionWar().getRefillTime(getPlanned(), m_cityId);
    need<Label>("times.time").setString(formatTime("H:M:S", seconds));
}

// ---------------------------------------------------------------- the buttons

void LegionTroopsAddHpPanel::onLeftButton() {
    // Outside of a refill the button dismisses the soldiers, which is refused unless the formation
    // is stationed.
    if (!isAddingHp()) {
        if (!getTeam() || getTeam()->getState() != LegionTroopState::kDefensive)
            return g_scene->showTipByKey("LegionTroops_notStationed");
        return legionWar().onClearBianDuiHpRequest(m_biandui);
    }
    // Captures the number of the formation and not the dialog, which may be gone when the player
    // confirms. The state is tested again, because the refill can end while the question is open.
    const auto undo = [biandui = m_biandui] {
        const LegionBianDui* team = legionWar().getBianDui(biandui);
        if (team && team->getState() == LegionTroopState::kAddHp) legionWar().onUndoAddTroopHpRequest(biandui);
    };
    openDialog<ConfirmPanel>({.text = Serialize::text("LegionTroops_askUndo"), .okHandler = undo});
}

void LegionTroopsAddHpPanel::onRightButton() {
    if (isAddingHp()) {
        if (getTeam()->getTroop()->getAddHpSpeedTime() >= LegionTroop::getMaxAddHpSpeedTime())
            return g_scene->showTipByKey("LegionTroops_fastest");
        // Tests the state on confirmation too, so that a refill that has ended meanwhile gets no
        // request.
        const auto speedUp = [biandui = m_biandui] {
            const LegionBianDui* team = legionWar().getBianDui(biandui);
            if (team && team->getState() == LegionTroopState::kAddHp) legionWar().onAddHpSpeedTroopRequest(biandui);
        };
        return GamePlayer::instance().costDiamond({.cost = LegionTroop::getAddHpSpeedCost(),
                                                   .okHandler = speedUp,
                                                   .desc = Serialize::text("LegionTroops_speedUp")});
    }
    // Tested before the plan, because a lack of silver can be the reason why the plan is empty.
    if (legionWar().getRes(LegionMapResType::kCopper) <= 0) return g_scene->showTipByKey("LegionTroops_noSilver");
    if (!getTeam() || getPlanned() <= 0) return g_scene->showTipByKey("LegionTroops_refillFirst");
    std::vector<int64_t> soldiers;  // in the order of the troop's cards
    // The numbers follow the order of the card list, which needn't be that of the places. Cards at
    // positions 3 and 1 send m_plan[2] and then m_plan[0].
    for (const LegionCard& card : getTeam()->getCardList())
        soldiers.push_back(m_plan.at(static_cast<size_t>(card.getPos() - 1)));
    legionWar().onAddBianDuiResRequest(m_biandui, soldiers, m_cityId);
}

// The refill has begun. The push with the new state of the troop can arrive later.
void LegionTroopsAddHpPanel::onAddBianDuiRes(int biandui) {
    // The answer can belong to another formation, whose refill doesn't affect this plan.
    if (biandui != m_biandui) return;
    // Until the push arrives, the formation doesn't count as refilling. If the plan stayed, the
    // right button could send the same soldiers a second time.
    m_plan = {};
    if (getCity()) refresh();
}
