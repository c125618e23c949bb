/*
 * Keeps the set of activated achievements, works out which ones the heroes now qualify for, and
 * passes the resulting bonuses on to the heroes. Once the initial data is there, it requests the
 * state from the server. Both replies go through take(), which replaces the data, updates the
 * heroes and raises array_change. Observers are told after that, so they already see the new
 * state. The red dots and the feature step use the same hasArrayActivation checks as the panels.
 */
#include "CountryArrays/ArrayManager.h"

#include <algorithm>

#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "Player/InitData.h"
#include "RedDot/RedDotManager.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "proto/CampsHalo.pb.h"

// The bonus is read from the manager at the moment of the call, by the hero's country. HeroManager
// therefore has to be told when the data changes, which take() does.
static const HeroSource arraysSource({.give = [](const Hero& hero) {
    return ArrayManager::instance().getArrayData().getArrayAttr(hero.getCountry());
}});

static bool canActivate() { return ArrayManager::instance().hasArrayActivation(); }
// The player's attributes matter as well as the arrays, because getSoulItemList leaves out
// achievements above the player's level.
static const RedDot doorDot({.node = "sceneUI.panel_btns.zhenfa",
                             .events = {array_change, player_attr_changed},
                             .check = canActivate});
static const FeatureUpgrade arrayStep(FunctionOpenId::kCountryArrays, canActivate);
// The variable exists so that the loop runs once at program start and creates a dot for each
// country. The check captures the country by value, so each dot keeps its own number after the
// loop has ended.
static const bool countryDots = [] {
    for (int country = 1; country <= GameArrayData::kCountries; ++country)
        RedDot({.node = "CountryArrayPanel.troop" + std::to_string(country), .events = {array_change}, .check = [=] {
                    return ArrayManager::instance().hasArrayActivation(country);
                }});
    return true;
}();

ArrayManager::ArrayManager() {
    listen(init_data_finish, &ArrayManager::onGetArrayInfoRequest);
    listen(&ArrayManager::onArrayInfoReply);
    listenReply(&ArrayManager::onActivationReply);
}

// ---------------------------------------------------------------- what can be activated

ArrayManager::Condition ArrayManager::getConditionState(const GameArrayData::Achievement& achievement) {
    int count = 0;
    for (const auto& [id, hero] : HeroManager::instance().getAllHero()) {
        const GameArrayData::Growth growth{hero->getCountry(), hero->getLevel(), hero->getTotalPhase(),
                                           hero->getAwakeLevel()};
        // The condition adds 1 or 0. A hero that the player doesn't own adds nothing, whatever its
        // level.
        count += hero->isGot() && GameArrayData::isReached(achievement, growth);
    }
    // The count isn't capped at the goal: with 5 heroes wanted, 4 give {false, 4} and 7 give
    // {true, 7}.
    return {count >= achievement.parameter.first, count};
}

std::vector<const GameArrayData::Achievement*> ArrayManager::getSoulItemList(int country) const {
    std::vector<const GameArrayData::Achievement*> offered;
    for (int type = 1; type <= GameArrayData::kTypes; ++type) {
        const auto* next = m_data.getDataByType(country, type);
        if (next && GamePlayer::instance().getLevel() >= next->display_level) offered.push_back(next);
    }
    return offered;
}

bool ArrayManager::canActivate(const GameArrayData::Achievement& achievement) const {
    // The first test matters for a finished line: getSoulItemList still returns its last
    // achievement, whose goal may well be met, and it would otherwise be reported as available for
    // ever.
    return !m_data.getTroopsIdList().contains(achievement.id) && getConditionState(achievement).isMet;
}

bool ArrayManager::hasArrayActivation(int country) const {
    return std::ranges::any_of(getSoulItemList(country), [this](const auto* one) { return canActivate(*one); });
}

bool ArrayManager::hasArrayActivation() const {
    for (int country = 1; country <= GameArrayData::kCountries; ++country) {
        if (hasArrayActivation(country)) return true;
    }
    return false;
}

// ---------------------------------------------------------------- requests and replies

void ArrayManager::onGetArrayInfoRequest() { Socket::instance().send(msg::msgc13600()); }

void ArrayManager::onActivationRequest(int id) {
    msg::msgc13601 request;
    request.set_id(static_cast<uint32_t>(id));
    Socket::instance().sendAndLock(request);
}

void ArrayManager::onArrayInfoReply(const msg::msgs13600& reply) {
    // The reply holds the complete list, so it replaces the old state instead of being merged into
    // it.
    take(GameArrayData({reply.id().begin(), reply.id().end()}));
    notifyObservers(&ArrayObserver::onGetArrayInfo);
}

void ArrayManager::onActivationReply(const msg::msgs13601& reply) {
    const int id = static_cast<int>(reply.id());
    // GameArrayData receives its ids only in the constructor, so a new object is built from an
    // extended copy of the set. An id that is already in it changes nothing.
    std::set<int> activated = m_data.getTroopsIdList();
    activated.insert(id);
    take(GameArrayData(std::move(activated)));
    notifyObservers(&ArrayObserver::onActivationArray, id);
}

// The new data must be in place before the other two steps, since arraysSource and the checks of
// the dots read it back through getArrayData().
void ArrayManager::take(GameArrayData data) {
    m_data = std::move(data);
    HeroManager::instance().update(arraysSource);
    EventDispatcher::instance().dispatcher(array_change);
}
