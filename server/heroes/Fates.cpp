/*
 * Raises a fate of a hero by one level when what the lord owns meets the conditions for it. The
 * rule reads the fate's current level from the hero's record, 0 if there is none, and
 * FateWorth::canRise decides with the help of HeroHoldings, which looks up heroes, troops and
 * items. Nothing is paid here. The reply carries just the changed fate, not the whole hero.
 */
#include <algorithm>
#include <optional>
#include <vector>

#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Fatalism.pb.h"
#include "proto/type2.pb.h"
#include "shared/heroes/FateWorth.h"
#include "shared/heroes/HeroAwak.h"
#include "shared/heroes/HeroUtil.h"
#include "territory/Buildings.h"

// The fates of heroes (宿命).

namespace {

const LevelRequirement opening([] { return HeroUtil::kFateFuncOpenLevel; }, {13101});

class HeroHoldings final : public FateWorth::Holdings {
public:
    HeroHoldings(Peer& peer, const msg::msghero& owner) : m_peer(peer), m_owner(owner) {}

    std::optional<FateWorth::Growth> ofHero(int heroId) const override {
        const msg::msghero* hero = findIn(heroesOf(m_peer), heroId, &msg::msghero::type_id);
        if (!hero) return std::nullopt;
        return {{hero->starlv(), hero->level(), awakeOf(hero->awake()).getAwakeLevel()}};
    }
    std::optional<FateWorth::Growth> ofTroop(int type) const override {
        const msg::msgforcetype* troop = findIn(m_owner.force_type_list(), type, &msg::msgforcetype::type);
        const int barracks = buildingLevel(m_peer, TerrBuildType::kBingYing, type);
        const bool isUnlocked = barracks >= ArmConfig::of(type, 1)->barracks_level;
        // A locked troop counts as level 0. An unlocked one without an entry in the hero's list
        // counts as level 1, so that it doesn't look like a locked troop.
        return {{!isUnlocked ? 0 : troop ? troop->level() : 1, troop ? troop->awake_level() : 0}};
    }
    std::optional<FateWorth::Growth> ofItem(int itemId) const override {
        // Only items that this hero wears count, not the rest of the bag. The treasure is stored
        // apart from the equipment, so it joins the list here.
        std::vector<int64_t> worn(m_owner.equips_id().begin(), m_owner.equips_id().end());
        worn.push_back(m_owner.magic_weapon_id());
        for (const int64_t uid : worn) {
            const msg::msgbagitem* item = findItem(m_peer, uid);
            if (!item || item->type_id() != itemId) continue;
            const auto& treasure = item->msg_magic_weapon_info();
            // A treasure keeps its levels in its own record and adds stars; equipment uses the
            // levels of the item itself.
            if (uid != m_owner.magic_weapon_id()) return {{item->level(), item->strength_level()}};
            return {{treasure.level(), treasure.refine_level(), treasure.star()}};
        }
        return std::nullopt;
    }

private:
    Peer& m_peer;
    const msg::msghero& m_owner;
};

const Rule fate([](Peer& peer, const msg::msgc13101& request, msg::msgs13101& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    const auto row = FatalismNewConfig::find(request.fatalism_id());
    const auto& own = HeroConfig::find(hero.type_id())->fatalism;
    if (!row || std::ranges::count(own, row->id) == 0) refuse(kConditionNotMet);
    auto& fates = *hero.mutable_fatalism_list();
    const auto known = std::ranges::find(fates, row->id, &msg::msgfatalism::id);
    const int level = known == fates.end() ? 0 : static_cast<int>(known->level());
    if (!FateWorth::canRise(*row, level, HeroHoldings(peer, hero))) refuse(kConditionNotMet);
    msg::msgfatalism& record = known == fates.end() ? *fates.Add() : *known;
    record.set_id(row->id);
    record.set_level(level + 1);
    countMission(peer, ProgressType::kFateLit);
    *reply.mutable_fatalism() = record;
});

}  // namespace
