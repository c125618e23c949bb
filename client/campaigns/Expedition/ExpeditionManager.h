#pragma once

#include <memory>
#include <set>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Expedition/ExpeditionChapter.h"
#include "Expedition/ExpeditionUtil.h"
#include "Fight/StageFight.h"
#include "Rewards/RewardBox.h"

inline constexpr Event<> expedition_changed{"expedition_changed"};  // the server has sent the whole state

struct ExpeditionObserver {
    virtual void onGetExpeditionInfo() {}  // the server has sent the whole state
    virtual void onChallengeLevel() {}     // the fight begins
    virtual void onJumpNextChapter() {}    // the state of the new chapter follows later
    virtual void onUseExpItem(int /*itemId*/) {}
    virtual void onSyncSlotInfo() {}  // a hero has lost or regained soldiers
    virtual void onPickupAchieveReward() {}
    // Events on the map:
    virtual void onGetEventInfo(const ExpeditionEventId&) {}   // the content has arrived
    virtual void onQuestionEvent(const ExpeditionEventId&) {}  // a question was answered
    virtual void onCaveEvent(const ExpeditionEventId&) {}      // the hero has met a hermit in the cave
    virtual void onRemoveEvent() {}

protected:
    ~ExpeditionObserver() = default;
};

// The expedition (遗迹): in each chapter, the player sends one hero at a time against a guard. Soldiers that a hero
// loses are missing in his next fights. Where a guard was defeated, the player can find events.
class ExpeditionManager : public BaseModel<ExpeditionObserver>, public Singleton<ExpeditionManager> {
public:
    ExpeditionManager();

    const ExpeditionChapter* getCurChapter() const { return m_chapter.get(); }  // null until the server has sent it
    const ExpeditionEvent* getEvent(const ExpeditionEventId& id) const;         // null if there is no such event
    // Returns the heroes: first those who have soldiers left, and among them the strongest first. If asSeen is true,
    // the values of getSeenHp() decide who has soldiers left.
    std::vector<ExpeditionHeroSlot> getSlotList(bool asSeen = false) const;
    const ExpeditionHeroSlot* getSlot(int64_t heroUid) const;  // null for deputies and unknown heroes
    const std::vector<ExpeditionItem>& getItemUseInfo() const { return m_items; }

    // Returns the share of a hero's soldiers that the player saw last, from 0 to 1. seeHp() updates these shares to the
    // current values.
    double getSeenHp(int64_t heroUid) const;
    void seeHp();

    int getNpcKilledCount() const { return m_npcKilledCount; }
    std::vector<RewardBox> getAchieveList() const;
    bool canAchievePickup() const;

    // Guards of this chapter whose defeat the player has seen on the map since the client started.
    bool hasFinRecord(int levelId) const;
    void recordFin(int levelId);

    // --- requests; levelId is the id of a guard, or 0 for the boss
    void onGetExpeditionInfoRequest();
    void onChallengeLevelRequest(int64_t heroUid, int levelId);
    void onJumpNextChapterRequest();
    void onUseExpItemRequest(int itemId, int64_t target);
    void onPickupAchieveRewardRequest(int id);
    void onGetEventInfoRequest(const ExpeditionEventId& event);
    void onDialogEventRequest(const ExpeditionEventId& event, bool isAccepted);
    void onQuestionEventRequest(const ExpeditionEventId& event, int questionId, int option);
    void onCaveEventRequest(const ExpeditionEventId& event, int64_t heroUid);
    void onPickupCaveRewardRequest(const ExpeditionEventId& event);
    void onBuyExpStoreItemRequest(const ExpeditionEventId& event, int position);
    void onPickStorePrizeRequest(const ExpeditionEventId& event, int prizeId);
    void onOpenTreasureBoxRequest(const ExpeditionEventId& event, int box);

private:
    void onGetExpeditionInfoReply(const msg::msgs14900& reply);
    void onChallengeLevelReply(const msg::msgs14901& reply);
    void onJumpNextChapterReply(const msg::msgs14902& reply);
    void onUseExpItemReply(const msg::msgs14903& reply);
    void onDialogEventReply(const msg::msgs14911& reply);
    void onQuestionEventReply(const msg::msgs14912& reply);
    void onCaveEventReply(const msg::msgs14913& reply);
    void onPickupCaveRewardReply(const msg::msgs14914& reply);
    void onBuyExpStoreItemReply(const msg::msgs14915& reply);
    void onPickStorePrizeReply(const msg::msgs14916& reply);
    void onOpenTreasureBoxReply(const msg::msgs14917& reply);
    void onPickupAchieveRewardReply(const msg::msgs14919& reply);
    void onSyncSlotInfoReply(const msg::msgs14920& reply);

    ExpeditionEvent* findEvent(const ExpeditionEventId& id) { return m_chapter ? m_chapter->getEvent(id) : nullptr; }
    void setContent(const ExpeditionEventId& id, ExpeditionEventContent content);
    void removeEvent(const ExpeditionEventId& id);
    void noteHp(const ExpeditionHeroSlot& slot);
    void showResult(const StageFight::Result& result);

    std::unique_ptr<ExpeditionChapter> m_chapter;
    std::vector<ExpeditionHeroSlot> m_slotList;  // in the server's order
    std::map<int64_t, double> m_seenHp;
    std::vector<ExpeditionItem> m_items;
    int m_npcKilledCount = 0;
    std::set<int> m_claimed;                  // ids of the achievements whose reward was taken
    std::set<std::pair<int, int>> m_records;  // see hasFinRecord(): chapter and level
    bool m_isOfferAccepted = false;

    int m_curLevelId = 0;
    // The share of soldiers with which the hero began the fight. It is stored because the server can send his losses
    // before the report of the fight.
    double m_shareSent = 1;
    bool m_isFighting = false;  // from the request to the result
    StageFight m_fight;
};
