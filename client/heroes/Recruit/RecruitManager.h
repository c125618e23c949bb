#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "RewardItem.h"
#include "Rewards/RewardBox.h"
#include "Scene.h"
#include "proto/Recruit.names.h"

// The kinds of recruiting. The numbers are those of the server and of RecruitPriceConfig. Common draws cost recruit
// tokens, special ones diamonds.
enum class ExtractType {
    kSingleCommon = 1,
    kMultiCommon = 2,
    kSingleSpecial = 3,
    kMultiSpecial = 4
};

inline constexpr int kMaxFavoursValue = 500;  // fortune that gives a card pack
inline constexpr int kSureDrawTimes = 5;      // every fifth hero from special draws is at least orange

// The red dots for free draws and reward boxes have to be checked again.
inline constexpr Event<> recruit_zhongjin_cd_changed{"recruit_zhongjin_cd_changed"};

struct RecruitObserver {
    virtual void onGetRecruitInfo() {}
    virtual void onRecruitCard(const std::vector<HeroCard>& /*heroes*/, ExtractType) {}
    virtual void onRecruitFavours(int /*itemId*/) {}
    virtual void onGetBoxReward() {}
    virtual void onRecruitCDUpdate(int64_t /*leftTime*/) {}

protected:
    ~RecruitObserver() = default;
};

// Recruiting (招贤馆): stores the server's counters and sends the requests. Callers have to check the price.
class RecruitManager : public BaseModel<RecruitObserver>, public Singleton<RecruitManager> {
public:
    RecruitManager();

    int64_t getRecruitmentOrder() const;                    // recruit tokens in the bag
    int64_t getLeftTime() const;                            // seconds until a single special draw is free
    int getProgressTime() const { return m_progressTime; }  // heroes from special draws since the last guaranteed one
    int getFavours() const { return m_favours; }
    bool isCanDiscount(ExtractType type) const;
    RewardItem getRecruitCost(ExtractType type) const;

    static bool isCountryOpen(int country);
    static int getCountryHero(int country);  // how many heroes of this country the player owns
    // The country for the next draw. Not stored when the client ends.
    int getCountry() const { return m_country; }
    void setCountry(int country) { m_country = country; }

    // The reward boxes (招募宝箱) for the score of today's special draws.
    const std::vector<RewardBox>& getRewardList() const { return m_boxes; }
    int getBoxRewardScore() const { return m_score; }
    bool getIsCanReward() const { return m_boxProgress.hasOpen; }
    // Score for the next box or, after all boxes, for the last one.
    int getMinBoxStarLv() const { return m_boxProgress.nextGoal; }

    // Calls `work` now. During a draw, waits until its cards have disappeared or the draw has failed.
    void whenIdle(std::function<void()> work);
    void endDraw();

    void onGetRecruitInfoRequest();
    void onRecruitCommonRequest(int country, ExtractType type);
    void onRecruitSpecialRequest(int country, ExtractType type);
    void onRecruitFavoursRequest(int country);
    void onGetBoxRewardRequest(int boxId);

private:
    template <class Request>
    void draw(int country, ExtractType type);
    template <class Cards>
    void showCards(const Cards& queues, int favours);
    bool isDrawRefused(int errorCode);  // handles the error code of a draw; true if it was refused
    void setCdDeadline(int64_t deadline);
    void tick();
    void refreshBoxes();
    void resetBoxes();

    void onGetRecruitInfoNotify(const msg::msgs11800& push);
    void onRecruitCommonReply(const msg::msgs11801& reply);
    void onRecruitSpecialReply(const msg::msgs11802& reply);
    void onRecruitFavoursReply(const msg::msgs11803& reply);
    void onGetBoxRewardReply(const msg::msgs11804& reply);

    int64_t m_cdDeadline = 0, m_lastMultiSpecialTime = 0;
    int m_progressTime = 0, m_favours = 0, m_score = 0, m_country = 1;
    bool m_isCounting = false;  // a free draw is not available yet
    SecondTick m_tick{[this] { tick(); }};
    std::vector<RewardBox> m_boxes;
    std::vector<int> m_takenBoxes;
    BoxProgress m_boxProgress;
    bool m_isDrawing = false;
    std::vector<std::function<void()>> m_waiting;  // called at the end of the draw
    std::set<int> m_heroGot;                       // types that the player owned before; showCards() adds the new ones
};
