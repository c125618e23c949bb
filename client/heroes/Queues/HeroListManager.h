#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Queues/HeroListTables.h"
#include "proto/Player.names.h"

// Heroes that the player has put in a row of his own, with a name. It keeps their uids, so it may come before they do.
class HeroQueue {
public:
    explicit HeroQueue(int index) : m_index(index) {}
    int getIndex() const { return m_index; }
    std::string getName() const;           // one that was given, or that of its number
    std::vector<int> getHeroList() const;  // types; who isn't owned any more is left out
    bool hasHero(int heroId) const;
    bool isOpen() const;
    HeroListConfig getOpenCondition() const;

private:
    friend class HeroListManager;
    int m_index;
    bool m_isOpen = false;  // by the server's word
    std::string m_name;
    std::vector<int64_t> m_uids;
};

// Queues are named by their number, 1 to 6.
struct HeroListObserver {
    virtual void onGetListInfo() {}
    virtual void onOpenList(int /*index*/) {}
    virtual void onEditList(int /*index*/) {}

protected:
    ~HeroListObserver() = default;
};

class HeroListManager : public BaseModel<HeroListObserver>, public Singleton<HeroListManager> {
public:
    static constexpr int kMaxListCount = 6;
    HeroListManager();

    const HeroQueue* getList(int index) const;  // null for another number
    // The one that the hero list shows, as long as the client runs; 0 for all heroes.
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
