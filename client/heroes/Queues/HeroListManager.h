#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Player.names.h"
#include "shared/heroes/HeroListTables.h"

// A hero queue (武将队列): a named list of heroes that the player has put together. It stores uids, so it can arrive
// before the heroes.
class HeroQueue {
public:
    explicit HeroQueue(int index) : m_index(index) {}
    int getIndex() const { return m_index; }
    std::string getName() const;           // the player's name for it; by default "队列" and its number
    std::vector<int> getHeroList() const;  // hero types, without heroes that the player doesn't own any more
    bool hasHero(int heroId) const;
    bool isOpen() const;
    HeroListConfig getOpenCondition() const;

private:
    friend class HeroListManager;
    int m_index;
    bool m_isOpen = false;  // the server has opened the queue; isOpen() also checks the conditions
    std::string m_name;
    std::vector<int64_t> m_uids;
};

// `index` is the number of a queue, 1 to 6.
struct HeroListObserver {
    virtual void onGetListInfo() {}
    virtual void onOpenList(int /*index*/) {}
    virtual void onEditList(int /*index*/) {}

protected:
    ~HeroListObserver() = default;
};

// Stores the player's hero queues (武将队列) and sends the requests that open or change them.
class HeroListManager : public BaseModel<HeroListObserver>, public Singleton<HeroListManager> {
public:
    static constexpr int kMaxListCount = 6;
    HeroListManager();

    const HeroQueue* getList(int index) const;  // null if there is no such queue
    // The queue that the list of heroes shows, 0 for all heroes. Not stored when the client ends.
    int getSelected() const { return m_selected; }
    void setSelected(int index) { m_selected = index; }

    void onOpenListRequest(int index);
    void onEditListNameRequest(int index, const std::string& name);
    void onEditListHeroRequest(int index, const std::vector<int>& heroIds);

private:
    HeroQueue* queueOf(int index);
    void take(const msg::msgcardqueue& record);
    void edit(int index, const std::string& name, const std::vector<int64_t>& uids);

    void onGetListInfoReply(const msg::msgs10208& push);
    void onOpenListReply(const msg::msgs10206& reply);
    void onEditListReply(const msg::msgs10207& reply);

    std::vector<HeroQueue> m_queues;
    int m_selected = 0;
};
