/*
 * Computes a troop's turn and the damage that it takes. enterAttack() chooses a skill, lets the
 * buffs act and hands over to SkillActor::work(); a hit on a troop arrives in hitted(). During a
 * hit, kPhyDamageValue and kMagicDamageValue hold pending damage that buffs can change or pass on,
 * so they must be zero again afterwards. Virtual steps such as active() and back() let a subclass
 * delay what follows.
 */
#include "Simulation/TroopsActor.h"

#include <fmt/format.h>

#include "Beasts/GameBeast.h"
#include "Hero/Hero.h"
#include "shared/battle/SearchTargetHelper.h"
#include "shared/heroes/HeroTables.h"

using namespace AttrType;

namespace {

// Looks for a hero first, then for a beast, whose skill depends on its star. An unknown id or a
// beast without a star gets the default row.
int skillOf(int heroId) {
    constexpr int kBeastSkill = 1002;  // row of SkillConfig
    if (const auto hero = HeroConfig::find(heroId)) return hero->skill_id;
    const auto beast = MythicalAnimalsAttributeConfig::find(heroId);
    if (!beast) return kBeastSkill;
    const GameBeast model(*beast);
    return model.getStar() ? model.getStar()->getSkillId() : kBeastSkill;
}

bool happens(double ratio) { return randomBetween(1, 100) <= ratio * 100; }

}  // namespace

TroopsActor* TroopsScene::getTroopsById(int id) const {
    const bool isEnemy = id > TroopsActor::kEnemyIds;
    const Side& side = getAllTroops(isEnemy);
    const auto troops = side.find(isEnemy ? id - TroopsActor::kEnemyIds : id);
    return troops == side.end() ? nullptr : troops->second.get();
}

TroopsActor::TroopsActor(TroopsScene& scene, const Info& info) : m_scene(scene), m_id(info.id), m_heroId(info.heroId) {
    AttributeHelper& attr = getAttribute();
    attr.setAllAttr(info.hero ? info.hero->getAttribute().getAllAttr() : info.attr);
    // Stored HP of zero or less counts as not given, so the troop starts with its maximum.
    if (attr.getStored(kHp) <= 0) attr.setAttr(kHp, attr.getAttr(kMaxHp));
    m_skills = {std::make_shared<SkillActor>(*this, 0), std::make_shared<SkillActor>(*this, skillOf(m_heroId))};
}

int TroopsActor::getX() const {
    const int line = (getIndex() - 1) / TroopsFormate::COLUMN + 1;
    return isEnemy() ? line : -line;
}

void TroopsActor::log(const char* what) const { logLine(fmt::format("部队{}{}", m_id, what)); }

// ---------------------------------------------------------------- the troop's turn

void TroopsActor::enterAttack() {
    logLine(fmt::format("\n第{}次攻击，部队{}开始进入攻击属性如下：", m_scene.getRoundIndex(), m_id));
    getAttribute().print();
    m_scene.onTroopsEnterAttack(*this);
    // The skill is chosen before the buffs count this turn. Otherwise a stun of one turn wouldn't prevent the attack.
    const auto skill = checkSkill();
    BuffCarrier::enterAttack();
    for (const auto& [id, buff] : getBuffs())
        logLine(fmt::format("附加的BUFF:{},剩余回合数:{}", id, buff->getRoundCount()));
    // The buffs may have used up the HP. The scene must still hear that the turn has ended, and no
    // hit caused this death, so the reported damage is 0.
    if (getAttr(kHp) <= 0) {
        back();
        return dead(0);
    }
    if (!skill) return back();
    logLine(fmt::format("部队{}激活技能{}(0表示普攻)", m_id, skill->getId()));
    m_scene.onTroopsActiveSkill(*this, skill->getId());
    // The handler holds its own pointer to the skill, because dead() empties m_skills and a
    // subclass may call the handler later.
    active(*skill, [skill] { skill->work(); });
}

std::shared_ptr<SkillActor> TroopsActor::checkSkill() const {
    for (const auto& skill : {m_skills[1], m_skills[0]}) {
        if (skill->isCanActive()) return skill;
    }
    return nullptr;
}

TroopsActor::Targets TroopsActor::getSkillTargets(TargetSearchType rule) const {
    return SearchTargetHelper::search(rule, getX(), getY(), m_scene);
}

std::vector<const BuffConfig*> TroopsActor::getSkillBuffs(const SkillActor& skill) const {
    std::vector<const BuffConfig*> buffs;
    if (skill.getId() <= 0) return buffs;
    for (const int id : skill.getConfig().buffId) {
        const auto row = BuffConfig::find(id);
        if (!row)
            reportError("skill " + std::to_string(skill.getId()) + " has no buff " + std::to_string(id));
        else if (happens(row->trigger_ratio))
            buffs.push_back(row);
    }
    return buffs;
}

TroopsActor::Targets TroopsActor::getBuffTargets(const BuffConfig& buff, TargetSearchType skillRule) const {
    // A negative `target` means that the buff follows the target rule of the skill.
    Targets targets = getSkillTargets(buff.target < 0 ? skillRule : static_cast<TargetSearchType>(buff.target));
    if (buff.is_buff == 1) return targets;
    std::erase_if(targets, [&buff](const auto& target) {
        // Each target that isn't immune gets its own roll, so a debuff can land on only some of
        // them.
        const bool isImmune = target->getAttribute().IsImmuneDebuff();
        if (isImmune) target->log("免疫debuff...");
        return isImmune || !happens(buff.trigger_ratio);
    });
    return targets;
}

bool TroopsActor::checkCrit() {
    if (!getAttribute().checkCrit()) return false;
    log("暴击...");
    m_scene.onTroopsCrit(*this);
    return true;
}

bool TroopsActor::isWallOpen() const {
    if (isEnemy() || !m_scene.hasWall()) return false;
    // For example, attacker 5 is in column 2, so the wall is open to it once defenders 102 and 105
    // are dead or absent.
    return std::ranges::none_of(m_scene.getAllTroops(true), [this](const auto& entry) {
        return entry.second->isAlive() && entry.second->getY() == getY();
    });
}

void TroopsActor::attack(Done onHit, Done onEnd) {
    onHit();
    onEnd();
}

void TroopsActor::back(Done onEnd) {
    m_scene.onTroopsBackEnd(*this);
    if (onEnd) onEnd();
}

// ---------------------------------------------------------------- being hit

bool TroopsActor::checkHitted(DamageType type) {
    // Immunity counts for every damage type, a dodge only for physical damage and a penetrate only
    // for magic damage.
    const AttributeHelper& attr = getAttribute();
    if (attr.IsImmuneDamage()) {
        log("免疫伤害...");
        m_scene.onTroopsImmuneDamage(*this);
        return false;
    }
    if (type == DamageType::kPhyDamage && attr.checkDodge()) {
        log("闪避...");
        m_scene.onTroopsDodge(*this);
        return false;
    }
    if (type == DamageType::kMagicDamage && attr.checkPenetrate()) {
        log("识破...");
        m_scene.onTroopsPenetrate(*this);
        return false;
    }
    return true;
}

void TroopsActor::hitted(double damage, DamageType type, bool isCrit) {
    if (!isAlive() || !checkHitted(type)) return;
    logLine(fmt::format("部队{}受到{:.0f}伤害", m_id, damage));
    const double taken = getDamage(damage, type);
    m_scene.onTroopsHitted(*this, taken);
    showHit(taken, isCrit);
    takeDamage(taken);
    // Loops over a copy, because a death in here calls buffs and the scene, which could change the
    // side. This troop is in the copy too, but getDamage() has already cleared its own pending
    // damage.
    for (const auto& [position, other] : TroopsScene::Side(m_scene.getAllTroops(isEnemy()))) other->takeChainedDamage();
}

// Returns the damage that is left after the troop's buffs. A buff can also pass damage to other troops.
double TroopsActor::getDamage(double damage, DamageType type) {
    const int pending = type == DamageType::kPhyDamage ? kPhyDamageValue : kMagicDamageValue;
    AttributeHelper& attr = getAttribute();
    attr.setAttr(pending, std::max(damage, 0.0));
    BuffCarrier::hitted();
    const double left = attr.getStored(pending);
    // Otherwise takeChainedDamage() would take the same damage a second time at the end of
    // hitted().
    attr.setAttr(pending, 0);
    return left;
}

void TroopsActor::takeDamage(double damage) {
    const double before = getAttr(kHp), after = getAttribute().reduceAttr(kHp, damage);
    logLine(fmt::format("部队{}受到的最终伤害为:{:.0f},hp:{:.0f}->{:.0f}", m_id, damage, before, after));
    // Passes on the HP that the troop really lost: with 300 HP left, a hit of 500 reports 300.
    if (after <= 0) dead(before);
}

// Takes the damage that other troops have passed to this one. The buffs of this troop don't handle it, because they
// would pass it back.
void TroopsActor::takeChainedDamage() {
    AttributeHelper& attr = getAttribute();
    const double damage = attr.getStored(kPhyDamageValue) + attr.getStored(kMagicDamageValue);
    // Cleared before the check below, so that a dead troop keeps no pending damage either.
    attr.setAttr(kPhyDamageValue, 0);
    attr.setAttr(kMagicDamageValue, 0);
    if (!isAlive() || damage <= 0) return;
    showHit(damage, false);
    takeDamage(damage);
}

void TroopsActor::dead(double damage) {
    // Set first, so that isAlive() is already false for whatever the stopping buffs trigger.
    m_state = TroopsState::kDead;
    m_skills = {};
    // Loops over a copy, so that stop() may remove the buff from the troop's own map.
    for (const auto& [id, buff] : std::map(getBuffs())) buff->stop();
    log("死亡");
    m_scene.onTroopsDead(*this, damage);
}
