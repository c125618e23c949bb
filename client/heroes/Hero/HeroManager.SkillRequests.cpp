// Passive skills, the saint level, awakening, fates, refinement and tactics: requests and replies.

#include <set>

#include "Bag/DepotManager.h"
#include "Hero/HeroCards.h"
#include "Hero/HeroManager.h"
#include "LogError.h"
#include "Net/Socket.h"
#include "Scene.h"
#include "Serialize.h"
#include "Skills/PsvSkillSolt.h"
#include "Util/Number.h"
#include "platform/Audio.h"
#include "proto/Awake.pb.h"
#include "proto/Fatalism.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Refinemen.pb.h"
#include "proto/Tactics.pb.h"
#include "proto/hero2.pb.h"
#include "shared/heroes/HeroAwak.h"
#include "shared/heroes/RefineWorth.h"

// --- passive skills

void HeroManager::onEquipPsvSkillRequest(int bookId, int64_t heroUid, int lockedPos) {
    msg::msgc10418 request;
    request.set_item_type_id(bookId);
    // The position is sent only when it is positive. With 0 or less the field stays unset, so the
    // message contains no locked position at all.
    if (lockedPos > 0) request.set_lock_pos(lockedPos);
    sendFor(getHeroByUid(heroUid), &msg::msgc10418::set_card_id, request);
}

void HeroManager::onUnlockPsvSoltRequest(int64_t heroUid, int pos) {
    msg::msgc10419 request;
    request.set_skill_pos(pos);
    sendFor(getHeroByUid(heroUid), &msg::msgc10419::set_card_id, request);
}

void HeroManager::onTransPsvSkillRequest(int64_t sourceUid, int64_t targetUid) {
    // sendFor gets only the source hero, so the target needs his own check. If he isn't owned,
    // nothing is sent.
    if (!isOwned(getHeroByUid(targetUid))) return;
    msg::msgc10423 request;
    request.set_target_cardid(targetUid);
    sendFor(getHeroByUid(sourceUid), &msg::msgc10423::set_source_cardid, request);
}

void HeroManager::onResetPsvSkillSlotRequest(int64_t heroUid) {
    // The message has no field to fill beyond the card id, so sendFor gets just the setter, whose
    // type also tells which message to send.
    sendFor(getHeroByUid(heroUid), &msg::msgc10437::set_card_id);
}

void HeroManager::onGetHeroPsvScoreRequest() { Socket::instance().send(msg::msgc10444()); }

void HeroManager::listenToSkills() {
    // When a hero learns a skill, opens a slot or transfers his skills, the server sends the changed heroes before the
    // reply. The handlers of these replies don't update them.
    onHeroReply(&msg::msgs10418::card_id, [this](Hero& hero, const msg::msgs10418& reply) {
        notifyObservers(&HeroObserver::onEquipPsvSkill, hero.getId(), reply.skill_pos());
        const PsvSkillSolt* solt = hero.getSoltByPos(reply.skill_pos());
        // The position can be unknown to the hero or the slot can be empty. Both give a null
        // skill, and then the tip is left out while the steps below still run.
        if (const HeroPsvSkill* skill = solt ? solt->getPsvSkill() : nullptr)
            g_scene->showTips(Serialize::format("Hero_skillLearned", hero.getName(), skill->getName()));
        // The reply has no new score, so it is asked for separately. The answer arrives in the
        // msgs10444 listener below, which stores it in m_psvScore.
        onGetHeroPsvScoreRequest();
        calcSaintFightPower();
    });
    onHeroReply(&msg::msgs10419::card_id, [this](Hero& hero, const msg::msgs10419& reply) {
        notifyObservers(&HeroObserver::onUnlockPsvSolt, hero.getId(), reply.skill_pos());
    });
    listenReply<msg::msgs10423>([this](const msg::msgs10423& reply) {
        // The count rises before the heroes are looked up, so a transfer counts even if one of
        // them isn't found. getLeftTransFreeTimes and getNextPsvSkillTransCost both depend on it.
        ++m_transfers;
        const Hero *source = ownedHero(reply.source_cardid()), *target = ownedHero(reply.target_cardid());
        if (source && target) notifyObservers(&HeroObserver::onTransPsvSkill, source->getId(), target->getId());
        calcSaintFightPower();
    });
    listenReply<msg::msgs10437>([this](const msg::msgs10437& reply) {
        ++m_soltResets;
        // The reward is shown before the hero is looked up, so the player sees it even when the
        // handler stops at the missing hero.
        g_scene->showReward(rewardsOf(reply.reward_list()));
        Hero* hero = ownedHero(reply.card_id());
        if (!hero) return;
        // Unlike the replies above, this one has to change the hero itself. It must do so before
        // the observers are told and the power is calculated, as both come after the new state.
        hero->resetEmptyPsvSlot();
        notifyObservers(&HeroObserver::onResetPsvSkillSlot, hero->getId());
        calcSaintFightPower();
    });
    listen<msg::msgs10444>([this](const msg::msgs10444& reply) {
        m_psvScore = Number::toAmount(reply.score());
        notifyObservers(&HeroObserver::onGetHeroPsvScore, m_psvScore);
    });
}

// --- the saint level

void HeroManager::onGetSaintHeroInfoRequest() {
    // While a question is unanswered, further calls return without sending: two calls in a row
    // produce one message. The msgs10420 listener clears the mark.
    if (std::exchange(m_isAskingSaint, true)) return;
    Socket::instance().send(msg::msgc10420());
}

void HeroManager::onUpgradeSaintLevRequest(int levels) {
    msg::msgc10421 request;
    request.set_up_saint_level(levels);
    Socket::instance().sendAndLock(request);
}

void HeroManager::onPickupSaintLevRewardRequest(int boxId) {
    msg::msgc10422 request;
    request.set_saint_level_id(boxId);
    Socket::instance().sendAndLock(request);
}

void HeroManager::listenToSaint() {
    // The listeners outlive this method, so they capture this helper by value. Repeated ids
    // collapse into one entry of the set.
    const auto setOf = [](const auto& ids) { return std::set<int>(ids.begin(), ids.end()); };
    listen<msg::msgs10420>([this, setOf](const msg::msgs10420& reply) {
        // The mark is cleared before the check for a refusal. Otherwise one refused reply would
        // keep onGetSaintHeroInfoRequest from ever sending again.
        m_isAskingSaint = false;
        if (isRefused(reply)) return;
        m_saintInfo.updateInfo(Number::toCount(reply.saint_level()), setOf(reply.reward_list()));
        notifyObservers(&HeroObserver::onGetSaintHeroInfo);
    });
    listenReply<msg::msgs10421>([this](const msg::msgs10421& reply) {
        // The old level must be read before updateInfo replaces it, because the comparison below
        // decides whether to go on.
        const int before = m_saintInfo.getSaintLevel();
        m_saintInfo.updateInfo(Number::toCount(reply.saint_level()), {});
        // The bonuses of the new levels can make the heroes strong enough for further levels.
        const int more = m_saintInfo.getSaintLevel() > before ? m_saintInfo.getLevelsAhead() : 0;
        // This makes a chain of requests. If the level rises from 4 to 6 and 2 more are ahead, a
        // request for 2 goes out and the observers hear nothing yet. They are told once a reply
        // leaves no levels ahead or doesn't raise the level. The second condition keeps the chain
        // from repeating without progress.
        if (more > 0) return onUpgradeSaintLevRequest(more);
        notifyObservers(&HeroObserver::onUpgradeSaintLev);
    });
    listenReply<msg::msgs10422>([this, setOf](const msg::msgs10422& reply) {
        // The reply contains ids, not the reward itself, so the reward to show is looked up by the
        // id of the box.
        const RewardList reward = m_saintInfo.getRewardListById(reply.saint_level_id());
        m_saintInfo.updateInfo({}, setOf(reply.reward_list()));
        g_scene->showReward(reward);
        notifyObservers(&HeroObserver::onPickupSaintLevReward);
    });
}

// --- awakening and fates

void HeroManager::onGetCardAwakeInfoRequest(int64_t heroUid) {
    // This request must not block touches, because GrowTabNode sends it when it opens.
    msg::msgc12300 request;
    request.set_card_id(heroUid);
    // The message goes directly through send, so the check for an owned hero is made here. For
    // other heroes the call does nothing.
    if (isOwned(getHeroByUid(heroUid))) Socket::instance().send(request);
}

void HeroManager::onGetUpdateStarLevelRequest(int64_t heroUid, int starId, int successRate) {
    msg::msgc12301 request;
    request.set_star_id(starId);
    request.set_success_rate(successRate);
    sendFor(getHeroByUid(heroUid), &msg::msgc12301::set_card_id, request);
}

void HeroManager::onGetAwakeRequest(int64_t heroUid) { sendFor(getHeroByUid(heroUid), &msg::msgc12302::set_card_id); }

void HeroManager::onGetForceAwakeRequest(int64_t heroUid, int type) {
    msg::msgc10443 request;
    request.set_force_type(type);
    sendFor(getHeroByUid(heroUid), &msg::msgc10443::set_card_id, request);
}

void HeroManager::onActivateFateRequest(int fateId, int64_t heroUid) {
    msg::msgc13101 request;
    request.set_fatalism_id(fateId);
    sendFor(getHeroByUid(heroUid), &msg::msgc13101::set_card_id, request);
}

void HeroManager::listenToAwakening() {
    onHeroReply(&msg::msgs12300::card_id, [this](Hero& hero, const msg::msgs12300& reply) {
        // A reply without awakening data leaves the hero as he is, and no observer is called.
        if (!reply.has_awake()) return;
        hero.updateAwakeInfo(awakeOf(reply.awake()));
        // Only the heroes' changed values are announced here. The handlers below, which follow an
        // action of the player, call calcSaintFightPower instead, which includes this step.
        notifyChanges();
        notifyObservers(&HeroObserver::onAddAttrPoint, hero.getId());
    });
    onHeroReply(&msg::msgs12301::card_id, [this](Hero& hero, const msg::msgs12301& reply) {
        // The star is stored before succ is looked at, so a failed attempt also updates it.
        // Success decides only the tip, the sound and the value given to onGetUpdateStarLevel.
        hero.updateAwakeStar(static_cast<int>(reply.star().star_id()), starOf(reply.star()));
        notifyObservers(&HeroObserver::onAddAttrPoint, hero.getId());
        calcSaintFightPower();
        g_scene->showTips(Serialize::text(reply.succ() ? "Hero_starPosUp" : "Hero_starPosFail"));
        if (reply.succ()) Audio::playEffect("Recruit_Change.mp3");
        notifyObservers(&HeroObserver::onGetUpdateStarLevel, reply.succ());
    });
    onHeroReply(&msg::msgs12302::card_id, [this](Hero& hero, const msg::msgs12302& reply) {
        // The awakening data is optional here too, but unlike in msgs12300 its absence doesn't end
        // the handler: the tip, the sound and the notifications follow anyway.
        if (reply.has_awake()) hero.updateAwakeInfo(awakeOf(reply.awake()));
        g_scene->showTipByKey("Hero_awakeDone");
        calcSaintFightPower();
        notifyObservers(&HeroObserver::onAddAttrPoint, hero.getId());
        EventDispatcher::instance().dispatcher(array_change);
        Audio::playEffect("Recruit_Open.mp3");
        notifyObservers(&HeroObserver::onGetAwake);
    });
    onHeroReply(&msg::msgs10443::card_id, [this](Hero& hero, const msg::msgs10443& reply) {
        g_scene->showTipByKey("Hero_awakeDone");
        // The upgrade comes before the observers and the power calculation, so that both work with
        // the new soldier.
        hero.upgradeAwakeSolider(reply.force_type(), reply.awake_force_index());
        notifyObservers(&HeroObserver::onGetForceAwake, hero.getId());
        calcSaintFightPower();
    });
    onHeroReply(&msg::msgs13101::card_id, [this](Hero& hero, const msg::msgs13101& reply) {
        const int fateId = static_cast<int>(reply.fatalism().id());
        // The fate must be stored before updateFateAttr runs, since that call recalculates the
        // hero's personal values. The result is kept for the last line: observers get the fate's
        // id if updateFate returned true, otherwise 0.
        const bool isKnown = m_fateInfo.updateFate(hero.getId(), fateId, static_cast<int>(reply.fatalism().level()));
        updateFateAttr(hero.getId());
        calcSaintFightPower();
        notifyObservers(&HeroObserver::onActFateivate, hero.getId(), isKnown ? fateId : 0);
    });
}

// --- refinement

void HeroManager::onRefineMergeRequest(int itemId) {
    msg::msgc14200 request;
    request.set_item_type_id(itemId);
    Socket::instance().sendAndLock(request);
}

void HeroManager::onRefineWearRequest(int heroId, int itemId, int pos) {
    msg::msgc14201 request;
    // The caller gives an item type, but the request needs the uid of an item in the bag, so the
    // depot translates it. Note that refinement finds heroes by hero id, while the other sections
    // use the uid.
    request.set_item_id(DepotManager::instance().getUidByItemId(itemId));
    request.set_pos(pos);
    sendFor(getHero(heroId), &msg::msgc14201::set_hero_id, request);
}

void HeroManager::onRefineUpgradeRequest(int heroId) { sendFor(getHero(heroId), &msg::msgc14202::set_hero_id); }

void HeroManager::onRefineOneKeyWearRequest(int heroId) { sendFor(getHero(heroId), &msg::msgc14203::set_hero_id); }

void HeroManager::listenToRefinement() {
    listenReply<msg::msgs14200>([this](const msg::msgs14200& reply) {
        notifyObservers(&HeroObserver::onRefineMergeReply, static_cast<int>(reply.item_type_id()));
    });
    // The replies to wearing and upgrading contain the new state of the hero's refinement.
    const auto takeAndTell = [this](void (HeroObserver::*method)(int)) {
        // The reply is a generic parameter, so one body serves three message types that share the
        // refinement field. The observer method is captured by value because takeAndTell has long
        // returned when a reply arrives.
        return [this, method](Hero& hero, const auto& reply) {
            // Without refinement data the hero keeps his state, but the power is still calculated
            // and both observer methods are called, the specific one first.
            if (reply.has_refinemen_info()) hero.updateRefine(RefineWorth::refineOf(reply.refinemen_info()));
            calcSaintFightPower();
            notifyObservers(method, hero.getId());
            notifyObservers(&HeroObserver::onRefineChanged);
        };
    };
    onHeroReply(&msg::msgs14201::hero_id, takeAndTell(&HeroObserver::onRefineWearReply));
    onHeroReply(&msg::msgs14202::hero_id, takeAndTell(&HeroObserver::onRefineUpgradeReply));
    onHeroReply(&msg::msgs14203::hero_id, takeAndTell(&HeroObserver::onRefineOneKeyWearReply));
}

// --- tactics

void HeroManager::onTacticsWearRequest(int64_t itemUid, int64_t heroUid, int pos) {
    msg::msgc14801 request;
    request.set_item_uid(itemUid);
    request.set_pos(pos);
    sendFor(getHeroByUid(heroUid), &msg::msgc14801::set_card_id, request);
}

void HeroManager::onTacticsOneKeyWearRequest(const std::array<int64_t, 5>& itemUids, int64_t heroUid) {
    msg::msgc14802 request;
    // Each of the five entries is added as it is, without skipping any, so the place in the list
    // equals the index in the array.
    for (const int64_t uid : itemUids) request.add_item_uid_list(uid);
    sendFor(getHeroByUid(heroUid), &msg::msgc14802::set_card_id, request);
}

void HeroManager::onTacticsUpgradeStarRequest(int64_t itemUid) {
    msg::msgc14803 request;
    // In spite of the field's name, this is the uid of one item, not its type. The reply uses
    // item_id in the same way, as its lookup with getItemByUid shows.
    request.set_item_id(itemUid);
    Socket::instance().sendAndLock(request);
}

void HeroManager::onTacticsUpgradeSlotRequest(int64_t heroUid) {
    sendFor(getHeroByUid(heroUid), &msg::msgc14804::set_card_id);
}

void HeroManager::listenToTactics() {
    // The shared end of the three handlers that change a hero's tactics. The hero takes the new
    // state first, because the power calculation and the observers depend on it.
    const auto take = [this](Hero& hero, const HeroTactics& tactics) {
        hero.updateTactics(tactics);
        calcSaintFightPower();
        notifyObservers(&HeroObserver::onTacticsChanged);
    };
    onHeroReply(&msg::msgs14801::card_id, [take](Hero& hero, const msg::msgs14801& reply) {
        // The reply tells only what changed, so it is applied to a copy of the current tactics.
        // The hero himself changes in one step, through updateTactics.
        HeroTactics tactics = hero.getTactics();
        tactics.updateWear(reply.pos(), reply.item_uid());
        take(hero, tactics);
    });
    onHeroReply(&msg::msgs14802::card_id, [take](Hero& hero, const msg::msgs14802& reply) {
        HeroTactics tactics = hero.getTactics();
        tactics.updateOneKeyWear(reply.item_uid_list());
        take(hero, tactics);
    });
    // The bag already contains the new state of the item.
    listenReply<msg::msgs14803>([this](const msg::msgs14803& reply) {
        const auto item = DepotManager::instance().getItemByUid(reply.item_id());
        // The hero's tactics object isn't replaced here, only his personal values are recalculated
        // from the upgraded item. If the item isn't found or no known hero wears it, this step is
        // skipped and the observers are still told.
        if (Hero* wearer = item ? getHeroByUid(item->getEquipCardId()) : nullptr) wearer->updatePersonal();
        calcSaintFightPower();
        notifyObservers(&HeroObserver::onTacticsChanged);
        notifyObservers(&HeroObserver::onTacticsUpgradeStarReply, reply.item_id());
    });
    onHeroReply(&msg::msgs14804::card_id, [take](Hero& hero, const msg::msgs14804& reply) {
        HeroTactics tactics = hero.getTactics();
        tactics.updateAllPosLv(reply.pos_level());
        take(hero, tactics);
    });
}
