#pragma once

#include <compare>
#include <map>
#include <string>
#include <vector>

#include "Expedition/ExpeditionEventContent.h"

// Identifies an event: `level` is the id of the defeated guard, and `index` is unique only among this guard's events.
struct ExpeditionEventId {
    int level = 0, index = 0;
    FIELDS(level, index);
    bool operator==(const ExpeditionEventId&) const = default;
};

// An event that the player can find where he has defeated a guard.
class ExpeditionEvent {
public:
    ExpeditionEvent(int levelId, const msg::msg_event_review& info);

    ExpeditionEventId getId() const { return m_id; }
    ExpEventTarget getType() const { return m_type; }
    std::string getName() const;
    std::string getImage() const;

    // Returns null until the server has sent the content, or if the content is of another kind.
    template <class Content>
    const Content* getContent() const {
        return std::get_if<Content>(&m_content);
    }
    template <class Content>
    Content* getContent() {
        return std::get_if<Content>(&m_content);
    }
    bool hasContent() const { return !std::holds_alternative<std::monostate>(m_content); }
    void setContent(ExpeditionEventContent content) { m_content = std::move(content); }
    // Takes over the content from the same event in the previous state of the chapter.
    void takeContent(ExpeditionEvent& last);

private:
    ExpeditionEventId m_id;
    ExpEventTarget m_type;
    ExpeditionEventContent m_content;
};

// A guard of the chapter, or its boss. Requests identify the boss by the id 0.
class ExpeditionMonster {
public:
    ExpeditionMonster(const msg::msg_level_info& info, bool isBoss);

    int getId() const { return m_id; }
    bool isBoss() const { return m_id == 0; }
    double getHp() const { return m_hp; }  // share of his soldiers that is left, 0 to 1
    bool isDead() const { return m_hp <= 0; }
    int getImageId() const { return m_config ? m_config->icon : 0; }  // the hero whose picture he has
    RewardList getReward() const;
    const std::map<int, ExpeditionEvent>& getEventList() const { return m_events; }
    std::map<int, ExpeditionEvent>& getEventList() { return m_events; }

private:
    int m_id;
    Found<RemainsConfig> m_config;
    double m_hp;
    std::map<int, ExpeditionEvent> m_events;  // by index
};

// A chapter of the expedition: several guards, and a boss, whom the player can fight after all guards. Whenever the
// server sends the state of the expedition, the manager creates a new object.
class ExpeditionChapter {
public:
    explicit ExpeditionChapter(const msg::msg_chapter_info& info);

    int getId() const { return m_id; }
    const std::vector<ExpeditionMonster>& getAllLevels() const { return m_levels; }
    const ExpeditionMonster& getBoss() const { return m_boss; }
    const ExpeditionMonster* getLevel(int levelId) const;        // 0: the boss; returns null for an unknown id
    std::vector<const ExpeditionMonster*> getLevelList() const;  // the guards, or the boss, who can be fought now
    bool isFinish() const { return m_boss.isDead(); }
    bool hasNext() const;

    ExpeditionEvent* getEvent(const ExpeditionEventId& id);
    bool removeEvent(const ExpeditionEventId& id);
    void takeContents(ExpeditionChapter& last);

private:
    int m_id;
    std::vector<ExpeditionMonster> m_levels;
    ExpeditionMonster m_boss;
};
