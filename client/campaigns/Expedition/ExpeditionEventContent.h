#pragma once

#include <map>
#include <set>
#include <variant>
#include <vector>

#include "RewardItem.h"
#include "proto/expedition.names.h"
#include "shared/campaigns/ExpeditionTables.h"

// The content of the events of the expedition. Each kind of event has its own class. The server sends the content on
// request.

// A quiz with three questions. Questions that the player has answered earlier are missing in the server's message.
class ExpeditionQuiz {
public:
    explicit ExpeditionQuiz(const msg::msgs14905& info);
    Found<RemainsQuestionBankConfig> getFirstUnCompletedQuestion() const;  // null after the last question
    void completeQuestionById(int id, int result);
    bool isAllCompleted() const;
    bool isAllNewQuestions() const;
    int getQuestionProgress() const;  // number of the current question, 1 to 3

    static constexpr int kQuestions = 3, kRight = 1;

private:
    static constexpr int kNotAnswer = 0;
    struct Question {
        int id = 0, result = kNotAnswer;
        bool isNew() const { return result == kNotAnswer; }
    };
    std::vector<Question> m_questions;
};

// Somebody offers the player an exchange.
struct ExpeditionOffer {
    Found<RemainsPushConfig> row;
};

struct ExpeditionCave {
    Found<RemainsCaveConfig> row;
    CaveSubEvent outcome = CaveSubEvent::kUnknown;
    RewardList getReward() const { return row ? rewardsOf(row->getReward(outcome)) : RewardList(); }
};

// A travelling merchant. Purchases increase his favour (好感度). When it is full, the player can take prizes for the
// diamonds that he has spent with this merchant.
struct ExpeditionMerchant {
    explicit ExpeditionMerchant(const msg::msg_event_arg_shop& info);
    struct Goods {
        const RemainsBusinessmanConfig* row;
        int bought = 0;
        int getLeft() const { return std::max(0, row->buy_limit - bought); }
    };
    const Goods* getGoods(int position) const;
    static int getMaxFavour();
    bool isFavourFull() const { return favour >= getMaxFavour(); }

    std::vector<Goods> goods;
    std::set<int> takenPrizes;
    int favour = 0;
    int64_t spent = 0;  // in diamonds
};

// A treasure house with six boxes and six prizes.
class ExpeditionTreasure {
public:
    // The dialog shows six boxes and a list of six prizes. `isOpen` belongs to the box with this number, `rewardId` and
    // `isWon` to the prize with this number. Any box can contain any prize.
    struct Box {
        bool isOpen = false;
        int rewardId = 0;
        bool isWon = false;
    };
    static constexpr int kBoxes = 6;

    // Updates only the boxes that the message contains.
    void updateInfo(const msg::msg_event_arg_box& info);
    Box getBoxInfo(int box) const;
    int getLeftTimes() const;
    bool isFree() const;  // no box is open yet; the first one is free
    static int getNeedKey();

private:
    int getOpenNum() const;
    std::map<int, Box> m_boxes;
};

using ExpeditionEventContent = std::variant<std::monostate, ExpeditionQuiz, ExpeditionOffer, ExpeditionCave,
                                            ExpeditionMerchant, ExpeditionTreasure>;
