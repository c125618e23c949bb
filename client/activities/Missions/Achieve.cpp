/*
 * Turns progress records from the server into missions and answers questions about the stored
 * ones. readAchieves() finds the table function for the type of the list, drops records that have
 * no row or aren't offered now, and then sets the states. AchieveStore holds such maps by type,
 * and its lookups give null or an empty map for what it doesn't have. A table must be registered
 * in missionTables() before a list of its type is read, or the result is empty.
 */
#include "Missions/Achieve.h"

#include <algorithm>

#include "Util/FindIn.h"
#include "proto/Achievement.pb.h"

// Keeps a pointer to the row, which copies of the mission share, so the row must outlive them all.
Achieve::Achieve(AchieveType type, const msg::msgprogress& record, const MissionRow& row)
    : m_id(record.id()), m_type(type), m_row(&row) {
    updateInfo(record);
}

void Achieve::updateInfo(const msg::msgprogress& record) {
    // The cast does no check, so the numbers of AchieveState must match those in the message.
    m_state = static_cast<AchieveState>(record.state());
    m_progress = record.num();
}

int Achieve::getProgress() const {
    switch (m_type) {
        case AchieveType::kMainLine:
        case AchieveType::kGongXun:
        case AchieveType::kWeiWang:
        case AchieveType::kLimitedTimePreferential:
        case AchieveType::kDayGift:
        case AchieveType::kWeekGift:
        case AchieveType::kGrowGift: return m_progress;
        // With a progress of 12 and a target of 10, this returns 10, while the types above return
        // 12.
        default: return std::min(m_progress, getMaxProgress());
    }
}

float Achieve::getPercent() const {
    // A target of 0 counts as 1, which avoids a division by zero. For example, 5 of 20 gives 25,
    // and 30 of 20 stays at 100.
    const auto target = static_cast<float>(std::max(getMaxProgress(), 1));
    return std::clamp(static_cast<float>(m_progress) / target, 0.f, 1.f) * 100;
}

std::map<AchieveType, FindMission>& missionTables() {
    // Created on first use, because MissionTable objects in other source files can register before
    // the globals of this one are initialized.
    static std::map<AchieveType, FindMission> tables;
    return tables;
}

const Achieves& AchieveStore::getAllAchieves(AchieveType type) const {
    static const Achieves none;
    const Achieves* all = findIn(m_achieves, type);
    return all ? *all : none;
}

const Achieve* AchieveStore::getAchieve(AchieveType type, int id) const { return findIn(getAllAchieves(type), id); }

Achieve* AchieveStore::findAchieve(AchieveType type, int id) {
    Achieves* all = findIn(m_achieves, type);
    return all ? findIn(*all, id) : nullptr;
}

bool AchieveStore::hasAchieveFinish(AchieveType type) const {
    return std::ranges::any_of(getAllAchieves(type), [](const auto& entry) { return entry.second.isFinished(); });
}

static const google::protobuf::RepeatedField<int32_t>* offeredIn(const msg::msgachievement& list) {
    switch (static_cast<AchieveType>(list.type())) {
        case AchieveType::kWeekly: return &list.week_arg().mission_list();
        case AchieveType::kJunTuanDaShi: return &list.group_arg().map_mission_list();
        case AchieveType::kWeiWang: return &list.role_arg().map_mission_list();
        case AchieveType::kZhengJi: return &list.zhengji_arg().mission_list();
        case AchieveType::kDayGift:
        case AchieveType::kWeekGift: return &list.recharge_arg().mission_list();
        // Null means that the type has no restriction. An empty list is different: it makes
        // readAchieves() skip every record.
        default: return nullptr;
    }
}

Achieves readAchieves(const msg::msgachievement& list) {
    Achieves achieves;
    const auto type = static_cast<AchieveType>(list.type());
    const FindMission* findRow = findIn(missionTables(), type);
    if (!findRow) return achieves;
    const bool isVitality = type == AchieveType::kWeekly || type == AchieveType::kFamilyActive;
    const auto* offered = offeredIn(list);
    for (const msg::msgprogress& record : list.progress_list()) {
        const auto row = (*findRow)(record.id());
        if (!row || (offered && std::ranges::find(*offered, record.id()) == offered->end())) continue;
        Achieve& achieve = achieves.insert_or_assign(record.id(), Achieve(type, record, *row)).first->second;
        // Vitality missions get their other states from complete_list and reward_list below.
        if (isVitality) achieve.setState(AchieveState::kUpdating);
    }
    const auto mark = [&achieves](const auto& ids, AchieveState state) {
        for (const int id : ids) {
            if (Achieve* achieve = findIn(achieves, id)) achieve->setState(state);
        }
    };
    mark(list.complete_list(), AchieveState::kHaseFinish);
    // Runs after complete_list, so a mission in both lists ends up as claimed.
    mark(list.reward_list(), AchieveState::kHaseReward);
    return achieves;
}
