/*
 * Keeps the levels of the legion's sciences up to date and turns them into hero bonuses and red
 * dots. A science has two levels: the legion's, paid from its funds, and the player's own, paid
 * from his items. Requests change nothing locally; the replies write the new levels into
 * FamilyModel and then tell observers and red dots. The bonuses are cached by troop type in
 * m_scienceAttr, from which scienceSource answers.
 */
#include <algorithm>

#include "Bag/DepotManager.h"
#include "Grades/FamilyRatingManager.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "Util/FindIn.h"
#include "proto/Group1.pb.h"

// The id of the hero's troops is cast directly to FamilyScienceTab, so the enum must keep the same
// numbers as the troop ids.
static const HeroSource scienceSource({
    .give =
        [](const Hero& hero) {
            return FamilyRatingManager::instance().getScienceAttr(
                static_cast<FamilyScienceTab>(hero.getCurSoilder()->getId()));
        },
    .isForTroops = true,
});

void FamilyRatingManager::listenToScience() {
    listenReply<msg::msgs12154>([](const auto& reply) {
        // Both lists are applied within one changeFamily call, so the levels of legion and player
        // change together.
        FamilyManager::instance().changeFamily([&](FamilyModel& family) {
            GameScienceData& sciences = family.getScienceData();
            for (const auto& info : reply.group_technology()) sciences.updateChapterLevel(info.id(), info.level());
            for (const auto& info : reply.role_group_technology()) sciences.updateStageLevel(info.id(), info.level());
        });
        EventDispatcher::instance().dispatcher(science_change);
    });
    listenReply<msg::msgs12155>([this](const auto& reply) {
        FamilyManager::instance().changeFamily([&](FamilyModel& family) {
            const GameResearchChapter* chapter = family.getScienceData().getChapter(reply.id());
            // Leaves just the callback: for an unknown science neither funds nor level change, but
            // the notices below are still sent.
            if (!chapter) return;
            // The cost must be read before the level is updated. Afterwards getNextCost would name
            // the price of the following step instead of the one just paid.
            family.costFunds(chapter->getNextCost());
            family.getScienceData().updateChapterLevel(reply.id(), reply.level());
        });
        notifyObservers(&FamilyRatingObserver::onScienceResearch, reply.id());
        EventDispatcher::instance().dispatcher(science_change);
    });
    listenReply<msg::msgs12156>([this](const auto& reply) {
        FamilyManager::instance().changeFamily(
            [&](FamilyModel& family) { family.getScienceData().updateStageLevel(reply.id(), reply.level()); });
        notifyObservers(&FamilyRatingObserver::onScienceUp, reply.id());
        EventDispatcher::instance().dispatcher(science_change);
    });
}

void FamilyRatingManager::onScienceRequest() {
    if (FamilyManager::instance().hasFamily()) Socket::instance().send(msg::msgc12154());
}
void FamilyRatingManager::onScienceResearchRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc12155>([&](auto& request) { request.set_id(id); });
}
void FamilyRatingManager::onScienceUpRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc12156>([&](auto& request) { request.set_id(id); });
}

const GameScienceData* FamilyRatingManager::getScienceData() const {
    // The pointer leads into FamilyModel and is valid no longer than that model.
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    return family ? &family->getScienceData() : nullptr;
}

AttributeMap FamilyRatingManager::getScienceAttr(FamilyScienceTab troops) const {
    return valueIn(m_scienceAttr, troops);
}

void FamilyRatingManager::updateAllHeroScienceAttr() {
    std::map<FamilyScienceTab, AttributeMap> attr;
    // Without a legion the map stays empty, which removes the bonuses of the legion that the
    // player has left.
    if (const GameScienceData* data = getScienceData()) {
        for (const FamilyScienceTab troops : kFamilyScienceTabs) attr[troops] = data->getScienceAttr(troops);
    }
    // The new values are stored before the heroes are updated, because scienceSource reads them
    // from m_scienceAttr. If nothing differs, the heroes aren't touched.
    if (std::exchange(m_scienceAttr, attr) != attr) HeroManager::instance().update(scienceSource);
}

// ---------------------------------------------------------------- red dots

bool FamilyRatingManager::scienceResearchRed(FamilyScienceTab troops) const {
    const FamilyManager& families = FamilyManager::instance();
    if (!families.checkMySelfTitlePower(FamilyPower::kLegionTechnologyLevelUp)) return false;
    // One affordable science is enough. The price is compared with the legion's funds, and funds
    // equal to the cost suffice.
    return std::ranges::any_of(GameScienceData::getScienceIds(troops), [&](int id) {
        const GameResearchChapter& chapter = mustExist(getScienceData()->getChapter(id));
        return chapter.canResearch() && families.getMyFamilyFunds() >= chapter.getNextCost();
    });
}

bool FamilyRatingManager::scienceUpRed(FamilyScienceTab troops) const {
    const GameScienceData* data = getScienceData();
    // Unlike the legion's research, this needs no title power, and the price is compared with what
    // the player himself owns of the stage's cost type.
    return data && std::ranges::any_of(GameScienceData::getScienceIds(troops), [data](int id) {
               const GameResearchStage& stage = mustExist(data->getStage(id));
               return data->canUpgrade(id) &&
                      DepotManager::instance().getItemOrResCount(stage.getCostType()) >= stage.getNextCost();
           });
}

bool FamilyRatingManager::scienceHaveReward() const {
    return std::ranges::any_of(kFamilyScienceTabs, [this](FamilyScienceTab troops) {
        return scienceResearchRed(troops) || scienceUpRed(troops);
    });
}
