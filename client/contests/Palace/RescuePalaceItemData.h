#pragma once

#include <map>
#include <set>
#include <string>

#include "Palace/PalaceTables.h"
#include "proto/Activity1.pb.h"

// The rankings of the rescue war.
enum class RescueRankType {
    kShaDi = 4,     // troops killed
    kTuLu = 5,      // enemies killed
    kLianZhan = 6,  // one after the other
};

enum class RescueBoxState {
    kOtherServer = -1,  // its leader isn't ours
    kLocked = 0,        // too few hearts
    kReady = 1,
    kTaken = 2
};

// The leader of a ranking, how much he is liked, and what that brings.
class RescuePalaceItemData {
public:
    struct Box {
        const CompetitionAreaBoxConfig* config = nullptr;
        RescueBoxState state = RescueBoxState::kLocked;
    };

    RescuePalaceItemData() = default;
    explicit RescuePalaceItemData(const msg::emperor_top_role_info& entry) : m_entry(entry) {}

    RescueRankType getRankType() const { return static_cast<RescueRankType>(m_entry.type()); }
    const msg::group_war_role_rank_info& getRole() const { return m_entry.top_role(); }
    bool isMyServer() const;
    int getServerIndexInGroup() const;  // its number, which the server list tells; else its id
    std::string getServerName() const;

    int getLikes() const { return m_entry.support_value(); }
    void setLikes(int likes) { m_entry.set_support_value(likes); }
    int getRemainLikes() const { return m_entry.left_support_times(); }  // the player's own, today
    void setRemainLikes(int likes) { m_entry.set_left_support_times(likes > 0 ? likes : 0); }

    void setGotRewardList(std::set<int> ids) { m_taken = std::move(ids); }
    void setGotRewardId(int id) { m_taken.insert(id); }
    std::map<int, Box> getBoxs() const;  // by id
    RescueBoxState getBoxState(int id) const;
    bool isLingQuEnabled() const;  // one can be claimed
    bool isLingQuFinish() const;   // all were
    std::string getGiftBagName() const;

private:
    msg::emperor_top_role_info m_entry;
    std::set<int> m_taken;
};
