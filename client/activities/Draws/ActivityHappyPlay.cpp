/*
 * Keeps the client's state of a slot roulette and exchanges it with the server. Requests go out
 * for the info, for spins and for boxes; the replies overwrite the spin count or the list of taken
 * boxes, and each then calls refreshBoxes(), which recomputes the box states and announces the
 * change. Reel contents, exhibited prizes and ticket prices are read from the config tables on
 * demand.
 */
#include "Draws/ActivityHappyPlay.h"

#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Activity/NewActivityManager.h"
#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/HappyPlayTables.h"

REGISTER_TABLE(OneArmItemConfig);
REGISTER_TABLE(OneArmBoxConfig);

static const TimedActivity<ActivityHappyPlay> roulettes({NewActivityType::kLuckyRoulette,
                                                         NewActivityType::kBingFaRoulette});

ActivityHappyPlay::ActivityHappyPlay(int id) : ActivityBase(id) {
    for (const OneArmBoxConfig& row : OneArmBoxConfig::rows())
        m_boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.times});
    listenReply<msg::msgs12038>([this](const msg::msgs12038& reply) {
        // Both roulettes use the same messages, so each object drops the replies that carry the
        // other's id.
        if (reply.activity_id() != getId()) return;
        m_playCount = Number::toCount(reply.times());
        m_taken.assign(reply.reward_list().begin(), reply.reward_list().end());
        m_notices.clear();
        for (const std::string& line : reply.msg_list()) m_notices.append(line).append("\n");
        refreshBoxes();
    });
    listenReply<msg::msgs12039>([this](const msg::msgs12039& reply) {
        if (reply.activity_id() != getId()) return;
        m_playCount = Number::toCount(reply.draw_times());
        refreshBoxes();
        // Comes after refreshBoxes(), so an observer that reads the boxes here already sees the
        // ones these spins have opened.
        m_spins.notifyObservers(&HappyPlayObserver::onGetTurnPlay, rewardsOf(reply.item_list()));
    });
    listenReply<msg::msgs12040>([this](const msg::msgs12040& reply) {
        if (reply.activity_id() != getId()) return;
        // An unknown box id shows no reward, but the list of taken boxes is still updated.
        if (const RewardBox* box = findIn(m_boxes, reply.box_id(), &RewardBox::id)) g_scene->showReward(box->reward);
        m_taken.assign(reply.reward_list().begin(), reply.reward_list().end());
        refreshBoxes();
        boxes().notifyObservers(&RewardBoxObserver::onGetTurnBox);
    });
}

void ActivityHappyPlay::refreshBoxes() {
    // Needs m_playCount and m_taken to be up to date, so the handlers set them first.
    m_hasOpenBox = refreshRewardList(m_boxes, m_playCount, m_taken).hasOpen;
    changed();
}

// The result points into m_boxes, so callers should use it at once and not keep it.
const RewardBox* ActivityHappyPlay::getNextBox() const {
    const auto isLeft = [](const RewardBox& box) { return box.state != RewardBox::State::kClose; };
    const auto next = std::ranges::find_if(m_boxes, isLeft);
    return next == m_boxes.end() ? nullptr : &*next;
}

std::array<RewardList, ActivityHappyPlay::kReels> ActivityHappyPlay::getTurnDatas() const {
    std::array<RewardList, kReels> reels;
    for (const OneArmItemConfig& row : OneArmItemConfig::rows()) {
        // The table counts reels from 1, the array from 0. Rows outside 1 to 3 are skipped,
        // because at() would throw for them.
        if (row.activity_id == getId() && row.reel >= 1 && row.reel <= kReels)
            reels.at(static_cast<size_t>(row.reel) - 1).emplace_back(row.item);
    }
    return reels;
}

RewardList ActivityHappyPlay::getZhenBaoList() const {
    RewardList best;
    for (const OneArmItemConfig& row : OneArmItemConfig::rows()) {
        if (row.activity_id == getId() && row.isExhibited) best.emplace_back(row.item);
    }
    return best;
}

TicketCost ActivityHappyPlay::getTickets(int spins) const {
    // For an activity with id 7 the keys are "activity_7_item_id" and "activity_7_item_worth".
    const std::string constant = "activity_" + std::to_string(getId());
    return {.ticket = static_cast<int>(ArgConfig::getNumber(constant + "_item_id")),
            .price = static_cast<int>(ArgConfig::getNumber(constant + "_item_worth")),
            .draws = spins};
}

void ActivityHappyPlay::onGetActivityInfoRequest(int) { Socket::instance().send<msg::msgc12038>(ownId()); }
void ActivityHappyPlay::onGetTurnPlayRequest(int spins) {
    Socket::instance().sendAndLock<msg::msgc12039>([&](auto& request) {
        request.set_activity_id(getId());
        request.set_draw_times(spins);
    });
}
void ActivityHappyPlay::onGetTurnBoxRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc12040>([&](auto& request) {
        request.set_activity_id(getId());
        request.set_box_id(boxId);
    });
}
