/*
 * Sends rune requests to the server and passes the replies on to the observers. The request
 * methods change no local data; that is left to the reply handlers registered in the constructor.
 * Where a handler updates local state, such as the fight power, the melting value or an unlocked
 * slot, it does so before it notifies, so that observers read current values. Runes are looked up
 * in DepotManager, and the melting value is an attribute of the player.
 */
#include "Rune/RuneManager.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "Skills/PsvSkillSolt.h"
#include "proto/Runestone.pb.h"
#include "shared/heroes/RuneTables.h"
#include "shared/lord/PlayerAttr.h"

REGISTER_TABLE(RuneSkillConfig);
REGISTER_TABLE(RuneSynthesisConfig);
REGISTER_TABLE(RuneProbabilityConfig);
REGISTER_TABLE(SkillLibraryConfig);

namespace {
// Changes the local copy of the value by a difference and never lets it fall below 0: 30 with -50
// added becomes 0.
void addMeltingValue(int64_t added) {
    GamePlayer::instance().mofifyPlayerAttr(PlayerAttr::runnestone_composite_return,
                                            std::max<int64_t>(0, RuneManager::getMeltingValue() + added));
}
}  // namespace

RuneManager::RuneManager() {
    // The server sends the changed hero and the bag before these replies.
    listenReply<msg::msgs10461>([this](const msg::msgs10461&) {
        // The power must be recalculated before observers redraw, or they would show the old
        // number.
        HeroManager::instance().calcSaintFightPower();
        notifyObservers(&RuneObserver::onRuneModify);
    });
    listenReply<msg::msgs10462>([this](const msg::msgs10462& reply) {
        // The reply carries the increase, not the new total.
        addMeltingValue(reply.add_value());
        notifyObservers(&RuneObserver::onRuneMake, reply);
    });
    listenReply<msg::msgs10463>([this](const msg::msgs10463& reply) {
        // The preview is a separate model built from the reply. The rune in the bag isn't touched
        // here, so observers can compare both.
        notifyObservers(&RuneObserver::onRuneReset, std::make_shared<RuneItemModel>(reply.item_preview()));
    });
    listenReply<msg::msgs10464>([this](const msg::msgs10464& reply) {
        HeroManager::instance().calcSaintFightPower();
        notifyObservers(&RuneObserver::onRuneSave, reply.item_uid());
    });
    listenReply<msg::msgs10465>([this](const msg::msgs10465& reply) {
        const Hero* hero = HeroManager::instance().getHeroByUid(reply.card_id());
        PsvSkillSolt* solt = hero ? hero->getRuneByPos(reply.pos()) : nullptr;
        // If the hero or the slot isn't found, nothing is unlocked and no observer is told.
        if (!solt) return;
        solt->setIsUnlock(true);
        notifyObservers(&RuneObserver::onUnlockRuneSolt, *solt);
    });
    listenReply<msg::msgs10466>([this](const msg::msgs10466& reply) {
        // The reward shown comes from the same table entry that RuneMakePanel displays, because
        // only the cost is read from the reply.
        g_scene->showReward(rewardsOf(ArgConfig::getPairs("rune_melting_max_return_item")));
        // Subtracts the cost instead of setting 0, so that any value above it carries over: 230
        // with a cost of 200 leaves 30.
        addMeltingValue(-reply.cost_value());
        notifyObservers(&RuneObserver::onGetRuneMakeValueReward);
    });
}

std::shared_ptr<RuneItemModel> RuneManager::getRune(int64_t uid) const {
    // The cast also gives null if the uid belongs to an item that isn't a rune.
    return std::dynamic_pointer_cast<RuneItemModel>(DepotManager::instance().getItemByUid(uid));
}

std::vector<std::shared_ptr<RuneItemModel>> RuneManager::getAllHaveBagRunesWithSort(bool sort) const {
    std::vector<std::shared_ptr<RuneItemModel>> runes;
    for (const auto& item : DepotManager::instance().getItemListByType(ItemCommonType::kRune)) {
        // The cast is unchecked and relies on each item of type kRune being a RuneItemModel.
        if (!item->isEquipped()) runes.push_back(std::static_pointer_cast<RuneItemModel>(item));
    }
    if (sort) {
        // Stable, so runes of equal quality keep the order in which DepotManager lists them.
        std::ranges::stable_sort(runes, std::greater(), [](const auto& rune) { return rune->getQuality(); });
    }
    return runes;
}

int64_t RuneManager::getMeltingValue() {
    return GamePlayer::instance().getPlayerAttrWithType(PlayerAttr::runnestone_composite_return);
}

int64_t RuneManager::getMeltingCap() { return static_cast<int64_t>(ArgConfig::getNumber("rune_melting_max_integral")); }

void RuneManager::runeSell(const RuneItemModel& rune, std::function<void()> closeFun) {
    const auto row = ItemReturnConfig::find(rune.getId());
    // A rune without a return can't be sold here: no dialog opens, and closeFun isn't called.
    if (!row || row->returns.empty()) return;
    const auto& [item, count] = row->returns.front();
    // The dialog outlives this call, so the handler keeps the uid and its own closeFun instead of
    // the reference to the rune. On confirmation closeFun runs right after the request, without
    // waiting for the reply.
    g_scene->openDialog<CostConfirmPanel>({
        .title = Serialize::format("rune_sell_title", rune.getName()),
        .simple = Serialize::format("rune_sell", count, ItemUtil::getName(item)),
        .okHandler =
            [uid = rune.getUid(), closeFun = std::move(closeFun)] {
                DepotManager::instance().onSellItemNewRequest({{uid, 1}}, ItemOperation::kSell);
                if (closeFun) closeFun();
            },
    });
}

// The hero's uid and the slot's index together identify the slot.
void RuneManager::onRuneModifyRequest(int64_t runeUid, const PsvSkillSolt& solt) {
    Socket::instance().sendAndLock<msg::msgc10461>([&](auto& request) {
        request.set_item_uid(runeUid);
        request.set_card_id(solt.getHero().getUid());
        request.set_pos(solt.getIndex());
    });
}

void RuneManager::onRuneMakeRequest(const std::vector<int64_t>& uids) {
    Socket::instance().sendAndLock<msg::msgc10462>(
        [&](auto& request) { request.mutable_material_list()->Assign(uids.begin(), uids.end()); });
}

void RuneManager::onRuneResetRequest(int64_t uid, bool usesRareItem) {
    Socket::instance().sendAndLock<msg::msgc10463>([&](auto& request) {
        request.set_item_uid(uid);
        request.set_is_use_specialitem(usesRareItem);
    });
}

// Confirms the new version from a reset. Observers hear of it through onRuneSave() when the reply
// arrives.
void RuneManager::onRuneSaveRequest(int64_t uid) {
    Socket::instance().sendAndLock<msg::msgc10464>([&](auto& request) {
        request.set_item_uid(uid);
        request.set_choose(1);
    });
}

// The reply repeats the hero and the position, by which its handler finds the slot again.
void RuneManager::onUnlockRuneSoltRequest(const PsvSkillSolt& solt) {
    Socket::instance().sendAndLock<msg::msgc10465>([&](auto& request) {
        request.set_card_id(solt.getHero().getUid());
        request.set_pos(solt.getIndex());
    });
}

void RuneManager::onGetRuneMakeValueRewardRequest() { Socket::instance().sendAndLock(msg::msgc10466()); }
