/*
 * Turns a player's cards or a computer-controlled lord into a FightSide. For a player, the
 * factory's heroOf() starts with the values from the tables and adds points, fates, equipment,
 * deputies, troops and skills, then the bonuses that features have registered. sideOf() gives
 * these heroes their positions, and addTeamBonuses() adds what depends on the complete line-up.
 * The heroes of a computer-controlled lord get no attributes of their own. Their power() therefore
 * comes from the tables, and a common factor brings it to the fight power of the lord.
 */
#include <algorithm>
#include <climits>
#include <cmath>

#include "ServerTables.h"
#include "Tables.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "lord/Drum.h"
#include "proto/type2.pb.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/EquipWorth.h"
#include "shared/heroes/FabaoUtil.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/HeroWorth.h"
#include "shared/items/ItemTables.h"

// Puts together the sides of a fight. This file adds what the heroes' own data contains. Other features add their
// bonuses with HeroBonus, ArmyBonus and SideBonus.

namespace {

constexpr int kMaxHeroes = 6;

// The registries are local statics because global objects in other source files fill them from
// their constructors. C++ doesn't define the order of initialization between source files, so each
// list must come into being at its first use.
std::vector<HeroBonus::Give>& heroGifts() {
    static std::vector<HeroBonus::Give> all;
    return all;
}
std::vector<ArmyBonus::Give>& armyGifts() {
    static std::vector<ArmyBonus::Give> all;
    return all;
}
std::vector<SideBonus::Give>& sideGifts() {
    static std::vector<SideBonus::Give> all;
    return all;
}

// Copies up to four numbers and leaves the rest 0, so {5, 7} becomes {5, 7, 0, 0}. The list's
// size() must return an int, as that of a protobuf field does, or std::min() doesn't compile.
template <class List>
std::array<int, 4> fourOf(const List& list) {
    std::array<int, 4> four{};
    for (int i = 0; i < std::min(list.size(), 4); ++i) four[static_cast<size_t>(i)] = static_cast<int>(list[i]);
    return four;
}

// Adds the pieces of equipment one by one, then the bonus for the whole set, then the treasure.
// The treasure's skill only goes into `skills` here. Its attributes follow in addSkills(), which
// therefore has to run later.
void addEquipment(Peer& peer, const msg::msghero& card, FightHero& hero) {
    int strength = INT_MAX, stars = 0;
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        // equips_pos and equips_id are parallel lists: the index at which the position is found is
        // also the index of the item's id.
        const auto place = std::ranges::find(card.equips_pos(), pos);
        const msg::msgbagitem* piece =
            place == card.equips_pos().end()
                ? nullptr
                : findItem(peer, card.equips_id(static_cast<int>(place - card.equips_pos().begin())));
        // The lowest level of all positions counts, and an empty position counts as 0. Levels 10,
        // 12 and 8 with one empty position give 0, not 8. This line must therefore stay before the
        // `continue`.
        strength = std::min(strength, piece ? static_cast<int>(piece->strength_level()) : 0);
        if (!piece) continue;
        const WashList washed = washListOf(piece->wash_attribute());
        stars += EquipWorth::starsOf(washed);
        for (const auto& [attrId, value] :
             EquipWorth::ofPiece(static_cast<int>(piece->type_id()), static_cast<int>(piece->strength_level()),
                                 static_cast<int>(piece->level()), washed))
            hero.add({{attrId, value}});
    }
    if (attrOf(peer, PlayerAttr::level) >= HeroUtil::MasterOpenLevel) hero.add(HeroWorth::ofMasters(strength, stars));
    if (const msg::msgbagitem* treasure = findItem(peer, card.magic_weapon_id())) {
        const auto& grown = treasure->msg_magic_weapon_info();
        hero.add(FabaoUtil::getAllAttributes(static_cast<int>(treasure->type_id()), static_cast<int>(grown.level()),
                                             static_cast<int>(grown.refine_level()), static_cast<int>(grown.star())));
        const int skill =
            FabaoUtil::getFabaoSkillId(static_cast<int>(treasure->type_id()), static_cast<int>(grown.star()));
        if (skill > 0) hero.skills.push_back(skill);
    }
}

// Each deputy adds a share of his own growth to the base attributes of the hero. The growth
// depends on the deputy's level, quality and stars, the share on the hero's row and the deputy's
// id. Deputies who can't be found are skipped.
void addDeputies(Peer& peer, const msg::msghero& card, const HeroConfig& row, FightHero& hero) {
    for (const int64_t uid : card.deputy_id()) {
        const msg::msghero* deputy = findHero(peer, uid);
        const auto other = deputy ? HeroConfig::find(deputy->type_id()) : nullptr;
        if (!other) continue;
        const double factor =
            HeroWorth::growFactorOf(static_cast<int>(deputy->quality()), static_cast<int>(deputy->starlv()));
        for (const int stat : AttrType::kBaseStats)
            hero.add({{stat, HeroWorth::growthOf(*other, stat, static_cast<int>(deputy->level()), factor) *
                                 HeroWorth::deputyShareOf(row, other->id)}});
    }
}

// Adds the attributes of the hero's troops and sets their level.
void addTroops(const msg::msghero& card, FightHero& hero) {
    // Without a valid type of troops there is nothing to add, and forceLv keeps its default of 1.
    if (hero.forceType < SoilderType::kShield || hero.forceType > SoilderType::kSapperCar) return;
    std::array<int, 4> points{};
    for (const msg::msgforcetype& troop : card.force_type_list()) {
        // The card can list several types of troops, but only the type that the hero leads counts.
        if (troop.type() != hero.forceType) continue;
        hero.forceLv = std::max(troop.level(), 1);
        points = fourOf(troop.point_list());
        const int country = HeroConfig::find(hero.heroId)->country;
        if (const auto row = ArmAwakePromoteConfig::of(country, hero.forceType, troop.awake_level()))
            hero.add({row->num.begin(), row->num.end()});
    }
    // This also runs if the card has no entry for the type. The hero then leads troops of level 1
    // without points.
    if (const auto troop = ArmConfig::of(hero.forceType, hero.forceLv)) hero.add(HeroWorth::ofTroop(*troop, points));
    if (const auto arm = armOf(card)) hero.arm = knownIds<ArmEffectConfig>(arm->arm_skill_effect);
}

// Collects the skills of the card and of its runestones behind the treasure's skill, which is
// already in the list. Runestones also give attributes directly.
void addSkills(Peer& peer, const msg::msghero& card, FightHero& hero) {
    hero.skills.insert(hero.skills.end(), card.skill_id_list().begin(), card.skill_id_list().end());
    for (const int64_t uid : card.runestone_id_list()) {
        const msg::msgbagitem* rune = findItem(peer, uid);
        if (!rune) continue;
        for (const int64_t id : rune->msgrunestone_info().atr_id_list()) {
            if (const auto row = AttributeLibraryConfig::find(id)) hero.add({row->attribute});
        }
        const auto& skills = rune->msgrunestone_info().skill_list();
        hero.skills.insert(hero.skills.end(), skills.begin(), skills.end());
    }
    // Has to come last, because it derives the attributes from the complete list of skills.
    hero.add(HeroWorth::ofSkills(hero.skills, hero.level).attributes);
}

// Adds the bonds (羁绊) that this line-up completes.
void addBonds(std::vector<FightHero>& heroes) {
    const auto isThere = [&](int heroId) { return std::ranges::count(heroes, heroId, &FightHero::heroId) > 0; };
    for (FightHero& hero : heroes) {
        // This copy is taken before the first bond is added. Each bond is calculated from it, so a
        // second bond doesn't build on the first, and the order of the ids doesn't matter.
        const AttributeHelper alone = hero.values;
        for (const int id : HeroConfig::find(hero.heroId)->fetter) {
            const auto bond = FetterConfig::find(id);
            // An id is looked up here only if FetterConfig doesn't know it. At most one of the two
            // pointers is set.
            const auto others = bond ? nullptr : RedFetterConfig::find(id);
            if (bond && std::ranges::all_of(bond->heros, isThere))
                hero.add({{bond->attr_id, HeroWorth::ofBond(*bond, alone)}});
            // Dereferences `others`, so it may only be called after the check for null below. The
            // hero himself is counted too.
            const auto counts = [others](const FightHero& one) {
                return std::ranges::count(others->country, HeroConfig::find(one.heroId)->country) > 0 &&
                       std::ranges::count(others->quality, one.quality) > 0;
            };
            if (others && std::ranges::count_if(heroes, counts) >= others->num)
                hero.add({others->attribute.begin(), others->attribute.end()});
        }
    }
}

FightSide withoutHeroes(const Lord& lord) {
    FightSide side{.id = lord.id, .name = lord.name, .level = lord.level, .icon = lord.icon};
    if (const LegionState* legion = legionOf(lord.id)) side.notes["group_name"] = legion->name;
    return side;
}

}  // namespace

HeroBonus::HeroBonus(Give give) { heroGifts().push_back(std::move(give)); }
ArmyBonus::ArmyBonus(Give give) { armyGifts().push_back(std::move(give)); }
SideBonus::SideBonus(Give give) { sideGifts().push_back(std::move(give)); }

// Calls each registered function once and keeps the sum, which heroOf() then adds to every hero.
// The factory stores a reference to the peer, so the peer has to outlive it.
FightHeroFactory::FightHeroFactory(Peer& peer) : m_peer(peer) {
    ArmyBonusSum all;
    for (const auto& give : armyGifts()) give(peer, all);
    m_alike = std::move(all.sum);
}

FightHero heroOf(Peer& peer, const msg::msghero& card) { return FightHeroFactory(peer).heroOf(card); }

FightHero FightHeroFactory::heroOf(const msg::msghero& card) const {
    FightHero hero{.heroId = static_cast<int>(card.type_id()),
                   .level = static_cast<int>(card.level()),
                   .star = static_cast<int>(card.starlv()),
                   .quality = static_cast<int>(card.quality()),
                   .forceType = static_cast<int>(card.force_type())};
    // The hero's id must exist in HeroConfig, because the result is dereferenced without a check.
    const HeroConfig& row = *HeroConfig::find(hero.heroId);
    hero.values = HeroWorth::valuesOf(row, hero.level, hero.quality, hero.star);
    const std::array<int, 4> points = fourOf(card.point_list());
    // The points are stored in the order of kBaseStats.
    for (size_t i = 0; i < points.size(); ++i) hero.add({{AttrType::kBaseStats[i], points[i]}});
    if (row.is_awaken && card.awake().awake()) hero.skill = row.awaken_skill_id;
    std::map<int, int> fates;
    for (const msg::msgfatalism& fate : card.fatalism_list())
        fates[static_cast<int>(fate.id())] = static_cast<int>(fate.level());
    hero.add(HeroWorth::ofFates(fates));
    addEquipment(m_peer, card, hero);
    addDeputies(m_peer, card, row, hero);
    addTroops(card, hero);
    addSkills(m_peer, card, hero);
    hero.add(m_alike);
    // The registered functions run last, so they can rely on what is already set, such as
    // forceType, forceLv and the skills. Bonds are still absent at this point.
    for (const auto& give : heroGifts()) give(m_peer, card, hero);
    return hero;
}

// The power comes first in each pair, so that sorting the pairs sorts by power. Heroes of equal
// power are ordered by id, the higher one first.
std::vector<std::pair<int64_t, int64_t>> strongestHeroes(Peer& peer) {
    std::vector<std::pair<int64_t, int64_t>> heroes;
    const FightHeroFactory factory(peer);
    for (const msg::msghero& hero : heroesOf(peer)) {
        if (hero.primary() == 0) heroes.emplace_back(factory.heroOf(hero).power(), hero.id());
    }
    std::ranges::sort(heroes, std::greater());
    return heroes;
}

// A position is the index in `cards` plus 1, and skipped entries leave a gap. {7, 0, 7, 9} puts
// hero 7 at position 1 and hero 9 at position 4. Entries after the sixth are ignored.
FightSide sideOf(Peer& peer, const google::protobuf::RepeatedField<int64_t>& cards) {
    FightSide side = withoutHeroes(lordOf(peer));
    const FightHeroFactory factory(peer);
    for (int i = 0; i < std::min(cards.size(), kMaxHeroes); ++i) {
        const msg::msghero* card = findHero(peer, cards[i]);
        if (!card || card->primary() != 0) continue;  // the hero may have become a deputy since the line-up was saved
        // A hero can't have two positions.
        if (std::find(cards.begin(), cards.begin() + i, cards[i]) != cards.begin() + i) continue;
        side.heroes.push_back(factory.heroOf(*card));
        side.heroes.back().pos = i + 1;
    }
    addTeamBonuses(peer, side);
    return side;
}

// Call it once, when all heroes are in place: bonds depend on the whole line-up, and a second call
// would add them again. The registered functions see the heroes with their bonds.
void addTeamBonuses(Peer& peer, FightSide& side) {
    addBonds(side.heroes);
    for (const auto& give : sideGifts()) give(peer, side);
}

// At a low level, a player's line-up is a little weaker in a fight than its fight power says. At a high level, it is
// stronger. Computer-controlled lords follow the same curve.
double craftAt(int level) {
    // Level 60 and below give 0.98, level 100 and above 1.08. Level 80 is halfway between them and
    // gives 1.03.
    constexpr double kFirst = 60, kLast = 100, kAtFirst = 0.98, kInTheEnd = 1.08;
    return std::lerp(kAtFirst, kInTheEnd, (std::clamp<double>(level, kFirst, kLast) - kFirst) / (kLast - kFirst));
}

FightSide sideOf(const Lord& lord, int lineUp) {
    FightSide side = withoutHeroes(lord);
    side.drumLevel = drumLevelOf(lord);
    for (int pos = 0; const int hero : lord.heroes(lineUp))
        side.heroes.push_back({.heroId = hero, .pos = ++pos, .level = lord.level});
    int64_t worth = 0;
    // The factors are still 1 here, so this is the power that the tables alone give.
    for (const FightHero& hero : side.heroes) worth += hero.power();
    // A lord of level 80 with a fight power of 2,000,000, whose heroes are worth 1,000,000, gets
    // 1.03 * 2 = 2.06. In an empty line-up `worth` is 0, but then no hero receives the quotient.
    const double strength = craftAt(lord.level) * static_cast<double>(lord.power) / static_cast<double>(worth);
    for (FightHero& hero : side.heroes) hero.strength = strength;
    return side;
}
