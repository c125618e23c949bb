/*
 * Builds the state of a chapter from a server message and answers which enemies can be fought and
 * which events are left. Guards lie in a vector and the boss in a member of his own, while each
 * enemy owns its events by index. A new chapter starts without event contents, so takeContents()
 * has to move them over from the previous object before that one is dropped.
 */
#include "Expedition/ExpeditionChapter.h"

#include <algorithm>

#include "Util/FindIn.h"
#include "proto/expedition.pb.h"

// ---------------------------------------------------------------- an event

ExpeditionEvent::ExpeditionEvent(int levelId, const msg::msg_event_review& info)
    : m_id{levelId, info.index()}, m_type(static_cast<ExpEventTarget>(info.type())) {}

std::string ExpeditionEvent::getName() const {
    const auto row = RemainsEventConfig::find(static_cast<int>(m_type));
    return row ? row->name : "";
}

std::string ExpeditionEvent::getImage() const {
    const auto row = RemainsEventConfig::find(static_cast<int>(m_type));
    return row ? "Icons/Item/" + std::to_string(row->icon) + ".png" : "";
}

void ExpeditionEvent::takeContent(ExpeditionEvent& last) {
    // The content is moved, so the old event must not be read afterwards. If the type differs,
    // another event now has this id, and its content has to be requested anew.
    if (last.m_type == m_type) m_content = std::move(last.m_content);
}

// ---------------------------------------------------------------- a guard

ExpeditionMonster::ExpeditionMonster(const msg::msg_level_info& info, bool isBoss)
    : m_id(isBoss ? 0 : info.config_id()), m_config(RemainsConfig::find(info.config_id())), m_hp(info.npc_hp_left()) {
    // The boss gets id 0 but still finds his config through config_id. If an index occurs twice in
    // the message, the first event stays.
    for (const msg::msg_event_review& event : info.event_list()) m_events.try_emplace(event.index(), m_id, event);
}

RewardList ExpeditionMonster::getReward() const { return m_config ? rewardsOf(m_config->reward) : RewardList(); }

// ---------------------------------------------------------------- the chapter

ExpeditionChapter::ExpeditionChapter(const msg::msg_chapter_info& info)
    : m_id(info.chapter_index()), m_boss(info.boss_level(), true) {
    for (const msg::msg_level_info& level : info.normal_level_list()) m_levels.emplace_back(level, false);
}

const ExpeditionMonster* ExpeditionChapter::getLevel(int levelId) const {
    // The boss isn't in m_levels, so id 0 is handled apart. The pointer is valid only as long as
    // this chapter.
    return levelId == 0 ? &m_boss : findIn(m_levels, levelId, &ExpeditionMonster::getId);
}

// The boss appears only when no guard stands. Guards with hp 0, 0.4 and 1 give the last two; if
// all have 0, the list holds the boss alone, and once he is dead too it is empty.
std::vector<const ExpeditionMonster*> ExpeditionChapter::getLevelList() const {
    std::vector<const ExpeditionMonster*> standing;
    for (const ExpeditionMonster& level : m_levels) {
        if (!level.isDead()) standing.push_back(&level);
    }
    if (standing.empty() && !m_boss.isDead()) standing.push_back(&m_boss);
    return standing;
}

// Chapter ids are consecutive: chapter 3 has a next one if the config has a row 4.
bool ExpeditionChapter::hasNext() const { return RemainsLevelConfig::find(m_id + 1) != nullptr; }

// Ignores events of the boss, because the map doesn't show any.
ExpeditionEvent* ExpeditionChapter::getEvent(const ExpeditionEventId& id) {
    ExpeditionMonster* level = findIn(m_levels, id.level, &ExpeditionMonster::getId);
    return level ? findIn(level->getEventList(), id.index) : nullptr;
}

bool ExpeditionChapter::removeEvent(const ExpeditionEventId& id) {
    ExpeditionMonster* level = findIn(m_levels, id.level, &ExpeditionMonster::getId);
    // Returns false if the guard is unknown or the event is already gone, so a repeated call does
    // no harm.
    return level && level->getEventList().erase(id.index) > 0;
}

void ExpeditionChapter::takeContents(ExpeditionChapter& last) {
    // Event ids hold only guard and index, not the chapter, so contents are carried over only
    // within the same chapter.
    if (last.m_id != m_id) return;
    for (ExpeditionMonster& level : m_levels) {
        for (auto& [index, event] : level.getEventList()) {
            if (ExpeditionEvent* known = last.getEvent(event.getId())) event.takeContent(*known);
        }
    }
}
