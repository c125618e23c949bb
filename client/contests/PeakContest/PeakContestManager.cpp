/*
 * Tells whether the player's level opens the arena, and sends purchases from its two shops as
 * locked requests that carry the slot and the goods or item to buy.
 */
#include "PeakContest/PeakContestManager.h"

#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "proto/SuperCompete.pb.h"

bool PeakContestManager::isOpen() const {
    // Level 55 itself already opens it.
    constexpr int kLevel = 55;
    return GamePlayer::instance().getLevel() >= kLevel;
}

void PeakContestManager::reqBuyPeakShop(int slot, int goodsId) {
    Socket::instance().sendAndLock<msg::msgc13209>([&](auto& request) {
        request.set_trench(slot);
        request.set_config_id(goodsId);
    });
}

void PeakContestManager::reqBuyHonorShop(int slot, int itemId) {
    Socket::instance().sendAndLock<msg::msgc13207>([&](auto& request) {
        request.set_trench(slot);
        request.set_item_id(itemId);
    });
}
