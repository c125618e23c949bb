/*
 * Checks and carries out the stratagems that players use on marches and towns. checkPlan() refuses
 * a use while the plan rests or if the target doesn't fit; usePlan() doesn't repeat these checks,
 * so they have to come first. Plans with a waiting time leave their last use in planUses, from
 * which planPause() derives the remaining wait and sendPlanUse() informs the player.
 */
#include <algorithm>

#include "Tables.h"
#include "Util/FindIn.h"
#include "shared/items/PlanTables.h"
#include "war/Realm.h"

// Stratagems (计策) on the world map.

void Realm::checkPlan(const RealmPlayer& self, JiCeType plan, int64_t target) const {
    if (planPause(self, plan) > 0) refuse(kPlanRests);
    using enum JiCeType;
    if (plan == kCaiYuanGunGun || plan == kWuGuFengDeng) return;
    if (plan == kXingJunJiaSu) {
        // Here, the target is the id of a march, not of a town. The march must be the player's
        // own; an ally's is refused.
        const auto march = m_marches.find(target);
        if (march == m_marches.end() || march->second.owner_id() != self.id ||
            march->second.speed_up_time() >= WorldRules::kMaxSpeedUpTime)
            refuse(kPlanMisses);
        return;
    }
    const auto found = m_towns.find(static_cast<int>(target));
    if (found == m_towns.end()) refuse(kPlanMisses);
    const Town& at = found->second;
    const bool isOwn = at.owner_id() == self.id;
    switch (plan) {
        case kZhaoBinMaima: return isOwn ? void() : refuse(kPlanMisses);
        case kNengGongQiaoJiang:
        case kLuBanZaiShi:
            return isOwn && std::ranges::any_of(at.building_list(), isWorkedOn) ? void() : refuse(kPlanMisses);
        case kQianDuLing: return isOwn && lord(self.id)->main_city() != at.city_id() ? void() : refuse(kPlanMisses);
        // Neutral towns and those of allies are accepted, too; the next plan refuses neutral ones.
        case kQiMenBaGua: return isOwn ? refuse(kPlanMisses) : void();
        case kDongRuoGuanHuo: return isOwn || at.owner_id() == 0 ? refuse(kPlanMisses) : void();
        case kKongChengJi: return isOwn ? void() : refuse(kPlanMisses);
        default: return;
    }
}

void Realm::usePlan(RealmPlayer& self, JiCeType plan, int count, int64_t target) {
    constexpr double kSoldiers = 3000;
    using enum JiCeType;
    const double stores = static_cast<double>(PlanShopConfig::find(static_cast<int>(plan))->value) * count;
    const auto hold = [&](JiCeState state) {
        msg::msgcitystate& entry = *town(target).add_state_list();
        entry.set_state(static_cast<int>(state));
        entry.set_start_time(now());
        entry.set_end_time(now() + argOf("match_plan_hold"));
        entry.add_user_list(self.id);
    };
    // Divides the remaining time of the construction work by `part`; 0 finishes the work.
    const auto hurry = [&](int64_t part) {
        for (msg::msgbuilding& building : *town(target).mutable_building_list()) {
            const auto next = nextOf(building);
            if (!isWorkedOn(building) || !next) continue;
            // Only the start time is stored, so the work gets shorter by moving its start back.
            // Started at 1000 with a duration of 600, it has 400 left at 1200. Part 2 moves the
            // start to 800, which leaves 200; part 0 moves it to 600, so that endWorks() finds the
            // work finished.
            const int64_t left = building.level_up_start_time() + next->time - now();
            building.set_level_up_start_time(building.level_up_start_time() - left + (part > 0 ? left / part : 0));
        }
    };
    switch (plan) {
        case kCaiYuanGunGun: self.copper += stores; break;
        case kWuGuFengDeng: self.food += stores; break;
        case kZhaoBinMaima: m_reserves.at(static_cast<int>(target)) += kSoldiers * count; break;
        case kXingJunJiaSu: {
            March& march = m_marches.at(target);
            // Takes away half of the remaining time, rounded down: of 101 seconds, 50 go and 51
            // stay. `count` has no influence here.
            march.set_end_time(march.end_time() - (march.end_time() - now()) / 2);
            march.set_speed_up_time(march.speed_up_time() + 1);
            msg::msgs11129 push;
            *push.mutable_object() = march;
            sendToAll(push);
            break;
        }
        case kNengGongQiaoJiang: hurry(2); break;
        case kLuBanZaiShi: hurry(0); break;
        case kQianDuLing:
            lord(self.id)->set_main_city(static_cast<int>(target));
            m_newLords.insert(self.id);
            m_newTowns.insert(static_cast<int>(target));
            break;
        case kQiMenBaGua: hold(JiCeState::kQMBG); break;
        case kDongRuoGuanHuo:
            hold(JiCeState::kDRGH);
            m_newLords.insert(town(target).owner_id());
            break;
        case kKongChengJi: hold(JiCeState::kKCJ); break;
        case kHanDiShouYu: hold(JiCeState::kHDSY); break;
    }
    self.hasResourcesChanged = true;
    // Stratagems for food, copper and marches have no waiting time.
    if (plan != kCaiYuanGunGun && plan != kWuGuFengDeng && plan != kXingJunJiaSu) self.planUses[plan] = now();
    // Has to follow the update of planUses, because the push reads the time of the last use from
    // there.
    sendPlanUse(self, plan, count);
}

void Realm::sendPlanUse(const RealmPlayer& self, JiCeType plan, int count) {
    msg::msgs11128 push;
    msg::msgmapitemuse& use = *push.add_item_use_list();
    use.set_item_id(PlanShopConfig::find(static_cast<int>(plan))->itemId);
    use.set_use_num(count);
    use.set_last_use_time(valueIn(self.planUses, plan));
    self.send(push);
}

int64_t Realm::planPause(const RealmPlayer& self, JiCeType plan) {
    const auto used = self.planUses.find(plan);
    // A plan without an entry can be used at once. With a pause of 300 seconds and a use at 1000,
    // the result is 200 at 1100, and 0 from 1300 on.
    return used == self.planUses.end() ? 0 : std::max<int64_t>(0, used->second + WorldRules::planPause() - now());
}

void Realm::endPlanPause(RealmPlayer& self, JiCeType plan) {
    // Without the entry, planPause() returns 0, and the push shows the player the change.
    self.planUses.erase(plan);
    sendPlanUse(self, plan);
}
