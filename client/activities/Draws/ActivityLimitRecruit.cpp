/*
 * Keeps the state of the limited recruitment, which comes from server replies: the exclusive hero,
 * the favours and the attempts used. A draw begins in onRecruitHeroRequest(), which remembers the
 * heroes already owned and turns the scene's tips off. onRecruitHeroReply() compares the drawn
 * hero with them and reports him, while endDraw() turns the tips on again after the reply or a
 * lost connection. m_owned has a value just while a draw is pending.
 */
#include "Draws/ActivityLimitRecruit.h"

#include <algorithm>

#include "Activity/NewActivityManager.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "proto/Activity.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemIds.h"

static const TimedActivity<ActivityLimitRecruit> recruits({NewActivityType::kLimitRecruit});

static int firstOf(const google::protobuf::RepeatedField<int32_t>& heroes) { return heroes.empty() ? 0 : heroes[0]; }

ActivityLimitRecruit::ActivityLimitRecruit(int id) : ActivityBase(id) {
    listenReply<msg::msgs12015>([this](const msg::msgs12015& reply) {
        m_heroId = firstOf(reply.show_card_id());
        m_favours = Number::toCount(reply.favours());
        m_recruitTime = std::min(Number::toCount(reply.recruit_time()), kMaxRecruits);
        changed();
        // The attempts used can change the state, see getState().
        updateState();
    });
    // This reply changes the hero and the favours but not the attempts, so the state needs no
    // update.
    listenReply<msg::msgs12017>([this](const msg::msgs12017& reply) {
        m_heroId = firstOf(reply.card_id());
        m_favours = Number::toCount(reply.favours());
        changed();
    });
    listen(&ActivityLimitRecruit::onRecruitHeroReply);
    listen(connect_lost, &ActivityLimitRecruit::endDraw);
}

void ActivityLimitRecruit::setTime(int64_t startTime, int64_t endTime, int activityId) {
    if (startTime != getStartTime()) m_recruitTime = 0;  // a new run of the activity
    ActivityBase::setTime(startTime, endTime, activityId);
}

NewActivityState ActivityLimitRecruit::getState() const {
    const NewActivityState state = getStateForLevel();
    // Without attempts left, a running activity counts as ended before its time is up. Other
    // states stay as they are.
    return state == NewActivityState::kUpdating && getLeftRecruits() == 0 ? NewActivityState::kEnded : state;
}

std::string ActivityLimitRecruit::getClosedReason() const {
    return getState() == NewActivityState::kEnded ? Serialize::text("activity_FestivalPanel_3")
                                                  : ActivityBase::getClosedReason();
}

void ActivityLimitRecruit::onGetActivityInfoRequest(int) { Socket::instance().send<msg::msgc12015>(ownId()); }
void ActivityLimitRecruit::onRefreshLimitRecruitRequest() { Socket::instance().sendAndLock<msg::msgc12017>(ownId()); }

// The push with the new hero can arrive before the reply. Until the reply, the scene doesn't show the card of a new
// hero, because the draw shows him.
void ActivityLimitRecruit::onRecruitHeroRequest() {
    // Without a connection no reply would end the draw, and the tips would stay off.
    if (!Socket::instance().isConnected()) return;
    m_owned.emplace();
    for (const auto& [id, hero] : HeroManager::instance().getAllHero()) {
        if (hero->isGot()) m_owned->insert(id);
    }
    g_scene->setIsEnableShowTips(false);
    Socket::instance().sendAndLock<msg::msgc12016>(ownId());
}

void ActivityLimitRecruit::endDraw() {
    // A connection can also be lost when no draw is pending; the tips are then left alone.
    if (!m_owned) return;
    m_owned.reset();
    g_scene->setIsEnableShowTips(true);
}

void ActivityLimitRecruit::onRecruitHeroReply(const msg::msgs12016& reply) {
    // Copied first, because endDraw() clears the set.
    const std::set<int> owned = m_owned.value_or(std::set<int>());
    // Comes before the check for a refusal, so that a refused draw also turns the tips on again.
    endDraw();
    if (isRefused(reply)) return;
    m_recruitTime = std::min(Number::toCount(reply.recruit_time()), kMaxRecruits);
    // Needs the old m_favours, so it is computed before the update. Going from 30 to 45 shows a
    // gain of 15; an equal or lower number shows nothing.
    const int gained = Number::toCount(reply.favours()) - m_favours;
    m_favours = Number::toCount(reply.favours());
    if (gained > 0) g_scene->showMoneyTips(Serialize::format("LimitRecruit_gained", gained));

    const int heroId = firstOf(reply.card_id());
    // Uses the heroes from before the request, since by now a push may have marked the new hero as
    // owned.
    const bool isGot = owned.contains(heroId);
    const Hero* hero = HeroManager::instance().getHero(heroId);
    const auto pieces = hero ? UniversalConfig::of(hero->getQuality()) : nullptr;
    if (isGot && pieces) g_scene->showReward({{ItemId::kAnyPiece, pieces->conversion_count}});
    changed();
    if (hero) m_recruits.notifyObservers(&LimitRecruitObserver::onLimitRecruitHero, HeroCard{heroId, isGot});
    if (heroId == m_heroId) updateInfo();  // requests the next exclusive hero
    updateState();                         // the activity ends after the last attempt
}
