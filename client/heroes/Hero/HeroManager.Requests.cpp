// Growth, deputies, equipment, troops and states of the heroes: requests, replies and pushes.

#include <algorithm>
#include <map>

#include "Equip/EquipManager.h"
#include "Hero/HeroCards.h"
#include "Hero/HeroManager.h"
#include "LogError.h"
#include "Net/Socket.h"
#include "OmittedRewards.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "platform/Audio.h"
#include "platform/Log.h"
#include "proto/Bag.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/BeastTables.h"
#include "shared/lord/PlayerAttr.h"

// --- requests

bool HeroManager::passes(const HeroCheck& check) const {
    // The player is told the reason here, so a caller just returns when the result is false.
    if (!check) g_scene->handleErrorCode(check.error);
    return static_cast<bool>(check);
}

bool HeroManager::isOwned(const Hero* hero) const {
    // getHero() also knows heroes whom the player doesn't have yet, so a pointer alone isn't
    // enough. A null pointer and a hero not yet obtained give the same message.
    return passes({hero && hero->isGot() ? nullptr : HeroError::kHaveNoHero});
}

Hero* HeroManager::ownedHero(int64_t uid) const {
    // For replies, where a missing hero isn't the player's mistake: the problem goes to the log,
    // not to the screen. The result can be null, so callers must test it.
    Hero* hero = getHeroByUid(uid);
    if (!hero) logError("a reply is about a hero that the player doesn't own: " + std::to_string(uid));
    return hero;
}

Hero* HeroManager::heroOf(const msg::msghero& card) {
    Hero* hero = getHero(static_cast<int>(card.type_id()));
    // Looks by hero type first and accepts the hero only if he is owned. Otherwise it tries the
    // uid, which logs an error and returns null if that fails too.
    return hero && hero->isGot() ? hero : ownedHero(card.id());
}

void HeroManager::onGetHeroGotInfoRequest() { Socket::instance().send(msg::msgc10400()); }

void HeroManager::onUpgradeLevelRequest(int heroId) {
    const Hero* hero = getHero(heroId);
    // A request for several levels that is still open blocks this one, but a request for a single
    // level doesn't set the flag itself. An unknown hero ends the call silently, while a failed
    // check shows its reason.
    if (m_isUpgrading || !hero || !passes(hero->isCanUpgradeLevel())) return;
    msg::msgc10401 request;
    request.set_card_level(1);
    // The id field is set_id in some messages and set_card_id in others, so sendFor() is given the
    // setter to use.
    sendFor(hero, &msg::msgc10401::set_id, request);
}

void HeroManager::onUpgradeMultiLevelRequest(int heroId) {
    const Hero* hero = getHero(heroId);
    if (m_isUpgrading || !hero) return;
    const Hero::LevelCheck check = hero->canUpgradeTenLevel();
    if (!passes(check)) return;
    // Set only after all checks have passed. It is cleared by the reply or by a new hero list, so
    // setting it before a failed check would block upgrades although nothing was sent.
    m_isUpgrading = true;
    msg::msgc10401 request;
    request.set_id(hero->getUid());
    // The check says how many levels to ask for; the number isn't fixed here.
    request.set_card_level(check.levels);
    Socket::instance().send(request);
}

void HeroManager::onUpgradeStarLvRequest(int heroId) {
    const Hero* hero = getHero(heroId);
    if (hero && passes(hero->isCanUpgradeStarLv())) sendFor(hero, &msg::msgc10402::set_id);
}

void HeroManager::onUpgradeQualityRequest(int heroId) {
    const Hero* hero = getHero(heroId);
    if (hero && passes(hero->isCanUpgradeQuality())) sendFor(hero, &msg::msgc10403::set_id);
}

void HeroManager::onUpdateDeputyRequest(int heroId, int pos, int deputyId) {
    // A deputyId of 0 empties the position: no hero is looked up and the uid 0 is sent. Any other
    // id must belong to an owned hero, or the request is dropped with a message.
    const Hero* deputy = deputyId ? getHero(deputyId) : nullptr;
    if (deputyId && !isOwned(deputy)) return;
    msg::msgc10405 request;
    request.set_pos(pos);
    request.set_card_id(deputy ? deputy->getUid() : 0);
    sendFor(getHero(heroId), &msg::msgc10405::set_id, request);
}

void HeroManager::onUpdateEquipRequest(int heroId, int pos, int64_t equipUid) {
    msg::msgc10404 request;
    request.set_pos(pos);
    request.set_equip_id(equipUid);
    sendFor(getHero(heroId), &msg::msgc10404::set_id, request);
}

void HeroManager::onEquipFabaoRequest(int64_t heroUid, int64_t fabaoUid) {
    msg::msgc10438 request;
    request.set_item_id(fabaoUid);
    request.set_is_equip(true);
    sendFor(getHeroByUid(heroUid), &msg::msgc10438::set_card_id, request);
}

void HeroManager::onTakeOffFabaoRequest(int64_t heroUid, int64_t fabaoUid) {
    // Taking off uses the same message as equipping and differs only in is_equip, so one handler
    // for msgs10438 serves both.
    msg::msgc10438 request;
    request.set_item_id(fabaoUid);
    request.set_is_equip(false);
    sendFor(getHeroByUid(heroUid), &msg::msgc10438::set_card_id, request);
}

void HeroManager::onAddAttrPointRequest(int heroId, const std::array<int, 4>& points) {
    msg::msgc10408 request;
    // The server gets the counts without names, so the order of the array is their meaning and
    // must stay the same as in HeroInfo::points.
    for (const int count : points) request.add_point_list(count);
    sendFor(getHero(heroId), &msg::msgc10408::set_card_id, request);
}

void HeroManager::onClearAttrPointRequest(int heroId) { sendFor(getHero(heroId), &msg::msgc10409::set_card_id); }

void HeroManager::onTrainSoilderRequest(int64_t heroUid, int type) {
    // Waits for an open request for several trainings, but doesn't set the flag for its own single
    // one.
    if (m_isTraining) return;
    msg::msgc10411 request;
    request.set_type(type);
    request.set_card_time(1);
    sendFor(getHeroByUid(heroUid), &msg::msgc10411::set_card_id, request);
}

void HeroManager::onMultiTrainSoilderRequest(int64_t heroUid, int type, int times) {
    // Ownership is tested before the flag is set, because a flag without a request would block
    // training until the next hero list.
    if (m_isTraining || !isOwned(getHeroByUid(heroUid))) return;
    m_isTraining = true;
    msg::msgc10411 request;
    request.set_card_id(heroUid);
    request.set_type(type);
    request.set_card_time(times);
    Socket::instance().send(request);
}

void HeroManager::onUpPhaseSoilderRequest(int64_t heroUid, int type) {
    msg::msgc10412 request;
    request.set_type(type);
    sendFor(getHeroByUid(heroUid), &msg::msgc10412::set_card_id, request);
}

void HeroManager::onAttachSoilderRequest(int64_t heroUid, int type, int awakeForce) {
    msg::msgc10413 request;
    request.set_type(type);
    request.set_awake_force_index(awakeForce);
    sendFor(getHeroByUid(heroUid), &msg::msgc10413::set_card_id, request);
}

void HeroManager::onExchangePiecesRequest(int heroId, int count) {
    msg::msgc10414 request;
    // This is a hero type and not a uid, so the request needs no owned hero.
    request.set_card_type(heroId);
    request.set_num(count);
    Socket::instance().sendAndLock(request);
}

void HeroManager::onResetHeroRequest(int heroId) { sendFor(getHero(heroId), &msg::msgc10416::set_card_id); }

// The reply ends in onUpdateHeroState(), for which HeroListPanel waits.
void HeroManager::onUpdateHeroStateRequest() { Socket::instance().send(msg::msgc11116()); }

// --- cards

// Returns the hero for a card of the server. If the card has no uid or no type, logs an error and returns null.
Hero* HeroManager::listedHero(const msg::msghero& card) {
    // Both numbers are tested before the type is narrowed to int. getHero() can still find
    // nothing, so callers test for null.
    if (card.id() > 0 && card.type_id() > 0) return getHero(static_cast<int>(card.type_id()));
    logError("a hero card has the invalid uid " + std::to_string(card.id()) + " or type " +
             std::to_string(card.type_id()));
    return nullptr;
}

void HeroManager::updateHeroWithInfo(const msg::msghero& card) {
    Hero* hero = listedHero(card);
    if (!hero) return;
    hero->setHeroInfo(infoOf(card));
    notifyObservers(&HeroObserver::onHeroInfoChanged, hero->getId());
}

bool HeroManager::obtainHero(const msg::msghero& card) {
    Hero* hero = listedHero(card);
    // False means that nothing was added: the card is invalid, or the hero is already owned. The
    // caller uses this to tell new heroes from updated ones.
    if (!hero || hero->isGot()) return false;
    hero->setUid(card.id());
    hero->obtainHero();
    // From here on, replies, states and changes in the bag can find the hero by his uid. The
    // card's other values aren't read here; callers pass it to updateHeroWithInfo() afterwards.
    m_byUid[card.id()] = hero;
    return true;
}

void HeroManager::listenToCards() {
    listen<msg::msgs10400>([this](const msg::msgs10400& reply) {
        // The server also sends this list after a new connection. Replies to earlier requests are lost then.
        m_isUpgrading = m_isTraining = m_isAskingSaint = false;
        // All heroes are obtained before any card is read in full, because cards name deputies by
        // uid, and these must be known by then.
        for (const msg::msghero& card : reply.hero_list()) obtainHero(card);
        // Deputies come first, because a primary hero gets a share of their values.
        const auto hasDeputy = [](const msg::msghero& card) {
            return std::ranges::any_of(card.deputy_id(), [](int64_t uid) { return uid > 0; });
        };
        m_isListing = true;
        // The first pass takes the cards without deputies, the second those with deputies. If A
        // has the deputy B, B is filled in the first pass and A in the second, when B's values are
        // ready.
        for (const bool isPrimary : {false, true}) {
            for (const msg::msghero& card : reply.hero_list()) {
                if (hasDeputy(card) == isPrimary) guarded([&] { updateHeroWithInfo(card); });
            }
        }
        m_isListing = false;
        handOut();
        m_freeWashes = Number::toCount(reply.point_reset_times());
        m_freeResets = Number::toCount(reply.card_reset_times());
        m_paidResets = Number::toCount(reply.gold_reset_times());
        m_transfers = Number::toCount(reply.skill_move_times());
        m_soltResets = Number::toCount(reply.skill_pos_reset_times());
        notifyObservers(&HeroObserver::onClearHeroResetTime);
        calcSaintFightPower();
        // Asked for at the end, when all heroes of the list are in place.
        onGetSaintHeroInfoRequest();
    });

    listen<msg::msgs10407>([this](const msg::msgs10407& push) {
        std::vector<int> added;
        std::vector<HeroCard> shown;
        for (const msg::msghero& card : push.hero_list()) {
            const bool isNew = obtainHero(card);
            // A card of an owned hero is applied too, but only new heroes are shown and announced
            // below.
            updateHeroWithInfo(card);
            if (!isNew) continue;
            added.push_back(static_cast<int>(card.type_id()));
            shown.push_back({added.back(), false});
            notifyObservers(&HeroObserver::onAddHero, added.back());
        }
        RewardList pieces;
        for (const msg::msgitemreward& item : push.item_list()) {
            // Fragments in this list mean that the player has won a hero or a beast whom he already owns.
            const int beastId = beastOfSoul(item.id());
            // A beast is only noted in omittedRewards() and gets no card here, but its item still
            // reaches `pieces` below, like a hero's fragments.
            if (MythicalAnimalsAttributeConfig::find(beastId))
                omittedRewards().insert(beastId);
            else if (item.id() > 20000 && item.id() < 30000)
                shown.push_back({item.id() - HeroUtil::pieceOf(0), true});
            else
                continue;
            if (item.num() > 0) pieces.emplace_back(item.id(), item.num());
        }
        if (!shown.empty()) g_scene->showCard(shown);
        if (!pieces.empty()) g_scene->showReward(pieces);  // shown after the cards
        // Even without a new hero, updated cards can have changed the power, so it is calculated
        // again before the function ends.
        if (added.empty()) return calcSaintFightPower();
        notifyChanges();
        onGetSaintHeroInfoRequest();
        notifyObservers(&HeroObserver::onObtainHero, added);
        EventDispatcher::instance().dispatcher(add_hero, added);
    });

    // The bag has changed. Updates the heroes whose equipment, treasure or runes have changed.
    listen(equip_changed, [this](const msg::msgs10601* push) {
        // try_emplace() adds a hero with false but never overwrites a true, while the assignment
        // below always sets true. So the order of the records doesn't matter.
        std::map<Hero*, bool> wearers;  // true if the hero has lost an item
        for (const msg::msgbagitem& record : push->bag_item_list()) {
            for (const auto& [uid, hero] : m_byUid) {
                // If a sword moves from A to B, its record names B, who is added with false. For
                // A, takeOff() finds the sword and returns true. A record with the count 0 has no
                // wearer, so it goes to takeOff() for every hero.
                if (record.num() > 0 && record.equip_card_id() == uid)
                    wearers.try_emplace(hero);
                else if (hero->takeOff(record.id()))
                    wearers[hero] = true;
            }
        }
        // The values are calculated only after all records are read, so a hero with several
        // changed items is handled once. Only a loss is announced here; putting something on is
        // announced by the handlers of msgs10404 and msgs10438.
        for (const auto& [hero, hasLost] : wearers) {
            hero->updateEquip();
            hero->updatePersonal();
            hero->resetPsvSlot();
            if (hasLost) notifyObservers(&HeroObserver::onEquipChanged, hero->getId());
        }
        if (!wearers.empty()) calcSaintFightPower();
    });
}

// --- growth

void HeroManager::listenToGrowth() {
    listen<msg::msgs10401>([this](const msg::msgs10401& reply) {
        // Cleared before the error test, so that a refusal also allows the next upgrade.
        m_isUpgrading = false;
        if (reply.err_code() != 0) {
            // A code without a text of its own is shown as a number in a general message.
            const std::string* text = Serialize::find(reply.err_code());
            g_scene->showTips(text ? *text : Serialize::format("UI_errorCode", reply.err_code()));
            return;
        }
        Hero* hero = heroOf(reply.card());
        if (!hero) return;
        // If the card contains no level, the hero keeps the one he has. The quality below works
        // the same way.
        hero->upgradeLevel(infoOf(reply.card()).level.value_or(hero->getLevel()));
        notifyObservers(&HeroObserver::onUpgradeLevel, hero->getId());
        EventDispatcher::instance().dispatcher(array_change);
        calcSaintFightPower();
        Audio::playEffect("Hero_LvUp.mp3");
    });
    listenReply<msg::msgs10402>([this](const msg::msgs10402& reply) {
        Hero* hero = heroOf(reply.card());
        if (!hero) return;
        hero->upgradeStar(*infoOf(reply.card()).starLv);
        notifyObservers(&HeroObserver::onUpgradeStarLv, hero->getId());
        EventDispatcher::instance().dispatcher(array_change);
        calcSaintFightPower();
        Audio::playEffect("Hero_StarUp.mp3");
    });
    listenReply<msg::msgs10403>([this](const msg::msgs10403& reply) {
        Hero* hero = heroOf(reply.card());
        if (!hero) return;
        hero->upgradeQuality(infoOf(reply.card()).quality.value_or(hero->getQuality()));
        calcSaintFightPower();
        notifyObservers(&HeroObserver::onUpgradeQuality, hero->getId());
    });

    listenReply<msg::msgs10404>([this](const msg::msgs10404& reply) {
        const Hero* hero = heroOf(reply.card());
        if (!hero) return;
        // The whole card replaces the hero's data, not just the changed position. This must come
        // before the two announcements, whose receivers read the new equipment.
        updateHeroWithInfo(reply.card());
        notifyObservers(&HeroObserver::onEquipChanged, hero->getId());
        EventDispatcher::instance().dispatcher(hero_equip_changed, hero->getId());
        calcSaintFightPower();
    });
    listenReply<msg::msgs10405>([this](const msg::msgs10405& reply) {
        Hero* hero = heroOf(reply.card());
        if (!hero) return;
        // Both positions are replaced together by those in the card, so a position emptied by the
        // request is covered too.
        hero->setDeputy(infoOf(reply.card()).deputy);
        notifyObservers(&HeroObserver::onDeputyChanged, hero->getId());
        EventDispatcher::instance().dispatcher(deputy_changed, hero->getId());
        calcSaintFightPower();
    });
    // The hero is found through the given field and passed as a reference, so these handlers have
    // no test for null.
    onHeroReply(&msg::msgs10438::card_id, [this](Hero& hero, const msg::msgs10438& reply) {
        hero.equipFabao(FabaoPos::kFirst, reply.item_id());
        notifyObservers(&HeroObserver::onEquipChanged, hero.getId());
        calcSaintFightPower();
    });

    // Shared by adding and clearing points, which differ only in the observer method. The handlers
    // below copy it, because listenToGrowth() has ended long before a reply arrives.
    const auto takePoints = [this](const msg::msghero& card, void (HeroObserver::*method)(int)) {
        Hero* hero = heroOf(card);
        if (!hero) return;
        hero->updateAttrPoint(fourOf(card.point_list()));
        notifyObservers(method, hero->getId());
        calcSaintFightPower();
    };
    listenReply<msg::msgs10408>(
        [takePoints](const msg::msgs10408& reply) { takePoints(reply.card(), &HeroObserver::onAddAttrPoint); });
    listenReply<msg::msgs10409>([this, takePoints](const msg::msgs10409& reply) {
        // Counted down here rather than read from the reply. The count stops at 0, so a wash
        // without a free one left keeps it at 0.
        m_freeWashes = std::max(m_freeWashes - 1, 0);
        takePoints(reply.card(), &HeroObserver::onClearAttrPoint);
    });

    listenReply<msg::msgs10414>([this](const msg::msgs10414& reply) {
        // No hero changes through the exchange, so the power isn't calculated again.
        notifyObservers(&HeroObserver::onExchangePiece, reply.piece_id(), reply.num());
    });
    onHeroReply(&msg::msgs10416::card_id, [this](Hero& hero, const msg::msgs10416& reply) {
        hero.reset();
        // Unlike the free washes above, both counts are taken from the reply.
        m_freeResets = Number::toCount(reply.card_reset_times());
        m_paidResets = Number::toCount(reply.gold_reset_times());
        calcSaintFightPower();
        g_scene->showTips(Serialize::format("Hero_resetDone", hero.getName()));
        notifyObservers(&HeroObserver::onHeroReset, hero.getId());
    });
}

// --- troops

void HeroManager::listenToTroops() {
    listen<msg::msgs10411>([this](const msg::msgs10411& reply) {
        // As with upgrades, the flag is cleared before the refusal is tested. A refused reply and
        // an unknown uid then both end with a null hero.
        m_isTraining = false;
        Hero* hero = isRefused(reply) ? nullptr : ownedHero(reply.card_id());
        if (!hero) return;
        hero->updateSoilderAttrPoint(reply.type(), fourOf(reply.point_list()));
        notifyObservers(&HeroObserver::onTrainSoilder, hero->getId(), reply.type());
        calcSaintFightPower();
    });
    onHeroReply(&msg::msgs10412::card_id, [this](Hero& hero, const msg::msgs10412& reply) {
        // The reply gives only the troop type; the hero works out the new phase himself.
        hero.upgradeSolider(reply.type());
        notifyObservers(&HeroObserver::onUpPhaseSoilder, hero.getId(), reply.type());
        calcSaintFightPower();
    });
    onHeroReply(&msg::msgs10413::card_id, [this](Hero& hero, const msg::msgs10413& reply) {
        hero.setCurSoilder(reply.type(), reply.awake_force_index());
        // Looked up after setCurSoilder(), so that the name belongs to the troop just chosen.
        // Without an arm there is no tip.
        if (const auto arm = hero.getAwakeSoilder(reply.type()).getArm())
            g_scene->showTips(Serialize::format("Hero_armEquipped", arm->arm_name));
        notifyObservers(&HeroObserver::onAttachSoilder, hero.getId(), reply.type());
        calcSaintFightPower();
    });
}

// --- heroes on the world map

void HeroManager::setState(int64_t heroUid, int64_t state, int64_t cityId) {
    Hero* hero = getHeroByUid(heroUid);
    // The number is tested before the cast, because others use the state as an index, such as the
    // colours in HeroItemView. A value outside the range drops the city as well, so the hero keeps
    // his old state and place.
    if (!hero || state < static_cast<int>(HeroState::kInFree) || state > static_cast<int>(HeroState::kFighting)) return;
    hero->setState(static_cast<HeroState>(state));
    hero->setCityId(cityId);
}

void HeroManager::listenToStates() {
    listen<msg::msgs11116>([this](const msg::msgs11116& reply) {
        for (const msg::msgcardstate& card : reply.chagne_list()) setState(card.id(), card.state(), card.city_id());
        // Sent once after all cards, and also for an empty list; otherwise HeroListPanel would
        // wait on without its rows.
        notifyObservers(&HeroObserver::onUpdateHeroState);
        EventDispatcher::instance().dispatcher(update_hero_state);
    });
    listen<msg::msgs11100>([this](const msg::msgs11100& push) {
        for (const msg::msgcardstate& card : push.card_state_list()) setState(card.id(), card.state(), card.city_id());
    });
    // The match or the war is over for the player, so none of his heroes is in a city any more.
    const auto freeAll = [this] {
        for (const auto& [id, hero] : m_heroes) {
            hero->setState(HeroState::kInFree);
            // The city must be cleared together with the state, or the cards would still show its
            // name. 0 stands for no city.
            hero->setCityId(0);
        }
        notifyObservers(&HeroObserver::onUpdateHeroState);
    };
    listen<msg::msgs11207>([freeAll](const msg::msgs11207&) { freeAll(); });
    listen(player_attr_changed, [this, freeAll](const PlayerAttrChange& change) {
        onRefreshAfterLevelUp(change);
        // Only a change of map_id to 0 means that the player has left the map; another map leaves
        // the states alone.
        if (change.attrId == PlayerAttr::map_id && change.value == 0) freeAll();
    });
}
