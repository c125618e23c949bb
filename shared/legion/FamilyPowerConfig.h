#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/legion/FamilyTypes.h"

// The posts of a legion and their rights.
struct FamilyPowerConfig : Table<FamilyPowerConfig> {
    int id = 0;                // the post; 1 is the leader
    std::string title;         // name of the post
    int sequence = 0;          // position in lists
    std::vector<int> appoint;  // the posts that this post can give to others
    int agree = 0, out = 0, dissolution = 0, change_name = 0, change_declaration = 0, level_up = 0, open_shop = 0,
        open_stage = 0, lock_building = 0, up_building = 0, sendmail = 0, relieve = 0, successor = 0, research = 0,
        cd_time = 0, receiptor = 0, bidders = 0, enroll = 0, declare_war = 0, promotion = 0, appoint_military = 0,
        select = 0;
    FIELDS(named("level", id), title, sequence, appoint, agree, out, dissolution, change_name, change_declaration,
           level_up, open_shop, open_stage, lock_building, up_building, sendmail, relieve, successor, research, cd_time,
           receiptor, bidders, enroll, declare_war, promotion, appoint_military, select);

    // Returns false for kAppoint and for the rights in LegionWarPowerConfig. For these, use
    // FamilyMemberModel::hasPower().
    bool allows(FamilyPower power) const;
};

// Rights that FamilyPowerConfig doesn't contain: one for the legion war, and one for raising the legion's sciences.
struct LegionWarPowerConfig : Table<LegionWarPowerConfig, std::string> {
    std::string id;
    std::vector<int> power_list;  // the posts that have the right
    FIELDS(named("name", id), power_list);

    std::string getPosts() const;  // names of these posts, for example "军团长、副团长"
};
