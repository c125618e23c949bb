#pragma once

#include <compare>
#include <map>
#include <string>
#include <vector>

#include "Expedition/ExpeditionEventContent.h"

// Names an event: its number is unique on its level only.
struct ExpeditionEventId {
    int level = 0, index = 0;
    FIELDS(level, index);
    bool operator==(const ExpeditionEventId&) const = default;
};

// Something that lies where a guard has fallen.
class ExpeditionEvent {
public:
    ExpeditionEvent(int levelId, const msg::msg_event_review& info);

    ExpeditionEventId getId() const { return m_id; }
    ExpEventTarget getType() const { return m_type; }
    std::string getName() const;
    std::string getImage() const;

    // Null until the server has told it.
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
    // What is known of the same event of the list before.
    void takeContent(ExpeditionEvent& last);

private:
    ExpeditionEventId m_id;
    ExpEventTarget m_type;
    ExpeditionEventContent m_content;
};

// A guard of the chapter, or its boss, whom requests name by 0.
class ExpeditionMonster {
public:
    ExpeditionMonster(const msg::msg_level_info& info, bool isBoss);

    int getId() const { return m_id; }
    bool isBoss() const { return m_id == 0; }
    double getHp() const { return m_hp; }  // the share that is left of his men
    bool isDead() const { return m_hp <= 0; }
    int getImageId() const { return m_config ? m_config->icon : 0; }  // a hero's
    RewardList getReward() const;
    const std::map<int, ExpeditionEvent>& getEventList() const { return m_events; }
    std::map<int, ExpeditionEvent>& getEventList() { return m_events; }

private:
    int m_id;
    const RemainsConfig* m_config;
    double m_hp;
    std::map<int, ExpeditionEvent> m_events;  // by their index
};

// Guards side by side, and behind them a boss. Whenever the server tells the state of the expedition, there is a new
// one.
class ExpeditionChapter {
public:
    explicit ExpeditionChapter(const msg::msg_chapter_info& info);

    int getId() const { return m_id; }
    const std::vector<ExpeditionMonster>& getAllLevels() const { return m_levels; }
    const ExpeditionMonster& getBoss() const { return m_boss; }
    const ExpeditionMonster* getLevel(int levelId) const;        // 0: the boss; null: none of this chapter
    std::vector<const ExpeditionMonster*> getLevelList() const;  // who can be fought now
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
