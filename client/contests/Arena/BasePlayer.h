/*
 * Holds one lord's data, copied from records of different types, so that the dialogs don't depend
 * on the message he came in. The templates check at compile time which fields a record type has.
 * updateInfo() may be called again and then overwrites the earlier data, including the whole
 * line-up.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A lord in the lists of the arena. Places that no lord holds have guards, whose id is 0.
class BasePlayer {
public:
    struct Card {
        int64_t id = 0;
        int heroId = 0, star = 0, level = 0;
        bool awake = false;
    };

    BasePlayer() = default;
    template <class Record>
    explicit BasePlayer(const Record& record) {
        updateInfo(record);
    }
    // The record's field for the lord's id can be called `role_id` or `id`. The field for his tier can be called `rank`
    // or `rank_level`.
    template <class Record>
    void updateInfo(const Record& record) {
        // If a record has both fields, role_id wins. The branch that isn't chosen is never
        // instantiated, so a record without id() still compiles.
        if constexpr (requires { record.role_id(); })
            m_id = record.role_id();
        else
            m_id = record.id();
        if constexpr (requires { record.rank(); })
            m_rank = record.rank();
        else
            m_rank = record.rank_level();
        // A record type without rank_id leaves the index as it was, which is 0 in a new object.
        // The dialogs read 0 as no place.
        if constexpr (requires { record.rank_id(); }) m_rankIndex = record.rank_id();
        m_name = record.name();
        m_icon = record.icon();
        m_title = record.title();
        m_effect = record.effect();
        m_level = record.level();
        m_power = record.power();
        m_groupId = record.group_id();
        m_groupName = record.group_name();
        setCardList(record.card_list());
    }
    template <class List>
    void setCardList(const List& cards) {
        // Without this, a second call would append the new cards to the old line-up.
        m_cards.clear();
        // The values follow the order of Card's fields, with card_type as heroId. The casts are
        // there because braces don't allow narrowing conversions.
        for (const auto& card : cards)
            m_cards.push_back({card.card_id(), static_cast<int>(card.card_type()), static_cast<int>(card.star()),
                               static_cast<int>(card.level()), card.awake()});
    }

    int64_t getId() const { return m_id; }
    int getRankIndex() const { return m_rankIndex; }
    int getRank() const { return m_rank; }
    const std::string& getName() const { return m_name; }
    int getIcon() const { return m_icon; }
    int getTitle() const { return m_title; }
    int getEffect() const { return m_effect; }
    int getLevel() const { return m_level; }
    int64_t getPower() const { return m_power; }
    int64_t getGroupId() const { return m_groupId; }
    const std::string& getGroupName() const { return m_groupName; }
    const std::vector<Card>& getCardList() const { return m_cards; }

private:
    int64_t m_id = 0, m_power = 0, m_groupId = 0;
    int m_rankIndex = 0, m_rank = 0, m_icon = 0, m_title = 0, m_effect = 0, m_level = 0;
    std::string m_name, m_groupName;
    std::vector<Card> m_cards;
};
