/*
 * Ranks computer-controlled lords and players together by values read afresh on each call, and at
 * the week's end mails the rewards by rank.
 */
#include "WeekRanking.h"

#include <algorithm>

#include "RepeatedFields.h"
#include "social/Mail.h"

WeekRanking::WeekRanking(Info info) : m_info(std::move(info)) {
    // The rule captures this, so the object must stay at its address as long as the rule can run.
    WorldRule(weekEnd, [this] { endWeek(); });
}

google::protobuf::RepeatedPtrField<msg::msgdrumrank> WeekRanking::now() const {
    google::protobuf::RepeatedPtrField<msg::msgdrumrank> places;
    const auto add = [&places](const Lord& lord, int64_t value) {
        if (value <= 0) return;
        auto& place = *places.Add();
        place.set_roleid(lord.id);
        place.set_name(lord.name);
        place.set_value(value);
    };
    for (const Lord& lord : lords()) add(lord, m_info.ofLord(lord));
    asEachPlayer([&](Peer& player) { add(lordOf(player), m_info.ofPlayer(player)); });
    // With equal values, the computer lords stay ahead of the players, because they were added
    // first.
    std::ranges::stable_sort(places, std::greater(), &msg::msgdrumrank::value);
    for (int i = 0; i < places.size(); ++i) places[i].set_rank(i + 1);
    const auto isUnseen = [this](const auto& place) {
        return findComputerLord(place.roleid()) && m_info.reward(place.rank()).empty();
    };
    // The ranks are already set and keep their gaps: if a computer lord at 4 is erased, the player
    // behind him stays 5.
    eraseIf(places, isUnseen);
    return places;
}

void WeekRanking::endWeek() const {
    for (const auto& place : now()) {
        const ItemCounts reward = m_info.reward(place.rank());
        if (reward.empty()) continue;
        sendMail(place.roleid(), m_info.name + "奖励",
                 "上周" + m_info.name + "第" + std::to_string(place.rank()) + "名", reward);
    }
    // This must come last, because now() reads the values that it resets.
    asEachPlayer(m_info.beginAnew);
}
