/*
 * Keeps the army arrays in step with the server and passes their effect on to the heroes. The
 * arrays are built once from the table; after that only replies change them. A reply updates the
 * array first, then the heroes through arraysSource, then the observers. Requests only send, so
 * the arrays stay as they are until the answer arrives. canGrow decides about the red dot, for a
 * single card as well as for the tab.
 */
#include "ArmyArrays/ArmyTacticalManager.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/Fighters.h"
#include "LineUp/LineUp.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/InitData.h"
#include "Player/LevelReached.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/FindIn.h"
#include "Util/TableAdd.h"
#include "proto/Armytactical.pb.h"

// Ignores the hero, since the arrays give every hero the same sum.
static const HeroSource arraysSource({.give = [](const Hero&) { return ArmyTacticalManager::instance().getAttr(); }});

// The red dot listens to saint_change, which HeroManager::update() sends after each change of an array.
static bool canGrow() {
    return ArmyTacticalManager::checkOpen() &&
           std::ranges::any_of(ArmyTacticalManager::instance().getAllArmyTactical(),
                               [](const auto& entry) { return ArmyTacticalManager::instance().canGrow(entry.second); });
}
static const RedDot tabDot({.node = "LordPanel.tep4",
                            .events = {saint_change, bag_changed, player_attr_changed},
                            .check = canGrow});
static const FeatureUpgrade arrayStep(FunctionOpenId::kArmyArrays, canGrow);

ArmyTacticalManager::ArmyTacticalManager() {
    for (const auto& row : ArmyTacticalConfig::rows()) m_ats.emplace(row.id, row);
    listen(init_data_finish, &ArmyTacticalManager::onArmyTactInfoRequest);
    // Below the opening level, the request at init_data_finish sends nothing, so it is repeated
    // when the lord reaches that level.
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        if (hasReached(change, getOpenLevel())) onArmyTactInfoRequest();
    });
    listenReply<msg::msgs14400>([this](const auto& reply) {
        for (const auto& info : reply.armytactical_list()) {
            // An id without an array in the table is skipped. An array that the reply doesn't
            // mention keeps its values.
            if (ArmyTactical* array = findIn(m_ats, info.armytactical_id())) array->setModel(info);
        }
        // Runs once after the loop, because arraysSource adds up all arrays, and before the
        // observers, so that they find the arrays and heroes already updated.
        HeroManager::instance().update(arraysSource);
        notifyObservers(&ArmyTacticalObserver::onArmyTactInfoReply);
    });
    listenToChange<msg::msgs14401>(&ArmyTacticalObserver::onArmyTactAdjustReply);
    listenToChange<msg::msgs14402>(&ArmyTacticalObserver::onArmyTactUpStageReply);
    listenToChange<msg::msgs14403>(&ArmyTacticalObserver::onArmyTactUpLevelReply);
}

// Shared by the three replies about a single array, which differ in their type and in the observer
// method to call. setModel takes from each type just the fields that it has.
template <class Reply>
void ArmyTacticalManager::listenToChange(void (ArmyTacticalObserver::*notice)(const ArmyTactical&)) {
    listenReply<Reply>([this, notice](const Reply& reply) {
        ArmyTactical* array = findIn(m_ats, reply.armytactical_id());
        if (!array) return;
        array->setModel(reply);
        HeroManager::instance().update(arraysSource);
        notifyObservers(notice, *array);
    });
}

int ArmyTacticalManager::getOpenLevel() { return static_cast<int>(ArgConfig::getNumber("armytactical_openlevel")); }
bool ArmyTacticalManager::checkOpen() { return GamePlayer::instance().getLevel() >= getOpenLevel(); }
std::string ArmyTacticalManager::getOpenTips() { return Serialize::format("Function_lordLevel", getOpenLevel()); }

AttributeMap ArmyTacticalManager::getAttr() const {
    AttributeMap sum;
    if (!checkOpen()) return sum;
    // Locked arrays add nothing, since their getTotalAttr() is empty.
    for (const auto& [id, array] : m_ats) tableAdd(sum, array.getTotalAttr());
    return sum;
}

bool ArmyTacticalManager::canGrow(const ArmyTactical& array) const {
    if (array.isLock()) return false;
    const bool isMultiplied = array.getLevel() > 0;  // at level 0, a higher stage has no effect
    if (array.isCanUpLevel() || (isMultiplied && array.isCanUpStage())) return true;
    // At the highest level more fight power brings nothing, so the idle heroes needn't be
    // searched.
    if (array.isMaxLevel()) return false;
    // Idle means in no array at all, this one and locked ones included.
    const auto isIdle = [this](const Hero& hero) {
        return std::ranges::none_of(m_ats, [&hero](const auto& entry) {
            return std::ranges::count(entry.second.getHeroUidList(), hero.getUid()) > 0;
        });
    };
    // Example: the next level takes 1000 and the array has 700. With two free places and idle
    // heroes of 200 and 150, the sum is 1050, so the dot appears although the level can't be
    // raised yet.
    int64_t power = array.getCurFightPower();
    const size_t freePlaces = kLineUpSize - array.getHeroList().size();
    for (const Hero* hero : getFighters(isIdle, freePlaces)) power += hero->getFightPower();
    return power >= array.getMaxFightPower();
}

// ---------------------------------------------------------------- requests

void ArmyTacticalManager::onArmyTactInfoRequest() {
    if (checkOpen()) Socket::instance().send(msg::msgc14400());
}

static void sendHeroes(int id, const std::vector<int64_t>& heroUids) {
    Socket::instance().sendAndLock<msg::msgc14401>([&](auto& request) {
        request.set_armytactical_id(id);
        request.mutable_card_id_list()->Add(heroUids.begin(), heroUids.end());
    });
}

void ArmyTacticalManager::onArmyTactAdjustRequest(int id, const std::vector<int64_t>& heroUids) {
    // The other arrays are sent first, so that no message puts a hero into a second array while he
    // is still in the old one. Moving hero 7 from array 2 to array 1 sends array 2 without him,
    // then array 1 with him.
    for (const auto& [otherId, other] : m_ats) {
        if (otherId == id) continue;
        // A copy, because the array itself changes only with the server's reply.
        std::vector<int64_t> staying = other.getHeroUidList();
        if (std::erase_if(staying, [&](int64_t uid) { return std::ranges::count(heroUids, uid) > 0; }) > 0)
            sendHeroes(otherId, staying);
    }
    sendHeroes(id, heroUids);
}

void ArmyTacticalManager::onArmyTactUpStageRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc14402>([id](auto& request) { request.set_armytactical_id(id); });
}

void ArmyTacticalManager::onArmyTactUpLevelRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc14403>([id](auto& request) { request.set_armytactical_id(id); });
}
