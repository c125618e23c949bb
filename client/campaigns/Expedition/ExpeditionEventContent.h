#pragma once

#include <map>
#include <set>
#include <variant>
#include <vector>

#include "Expedition/ExpeditionTables.h"
#include "RewardItem.h"
#include "proto/expedition.names.h"

// What there is to the events of the expedition, each kind for itself. The server tells it when it is asked.

// Three questions. Those that were answered before the server told them are missing.
class ExpeditionQuiz {
public:
    explicit ExpeditionQuiz(const msg::msgs14905& info);
    const RemainsQuestionBankConfig* getFirstUnCompletedQuestion() const;  // null after the last one
    void completeQuestionById(int id, int result);
    bool isAllCompleted() const;
    bool isAllNewQuestions() const;
    int getQuestionProgress() const;  // 1 to 3: the one that is asked now

    static constexpr int kQuestions = 3, kRight = 1;

private:
    static constexpr int kNotAnswer = 0;
    struct Question {
        int id = 0, result = kNotAnswer;
        bool isNew() const { return result == kNotAnswer; }
    };
    std::vector<Question> m_questions;
};

// Somebody gives something for something.
struct ExpeditionOffer {
    const RemainsPushConfig* row = nullptr;
};

struct ExpeditionCave {
    const RemainsCaveConfig* row = nullptr;
    CaveSubEvent outcome = CaveSubEvent::kUnknown;
    RewardList getReward() const { return row ? rewardsOf(row->getReward(outcome)) : RewardList(); }
};

// A travelling merchant. Who buys much wins his favour, and may choose from his best.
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
    int64_t spent = 0;  // diamonds
};

// Six boxes, and the six prizes that lie in them.
class ExpeditionTreasure {
public:
    struct Box {
        bool isOpen = false;
        int rewardId = 0;  // a prize that is shown beside it, not the one in it
        bool isWon = false;
    };
    static constexpr int kBoxes = 6;

    // Boxes that the record leaves out stay as they are.
    void updateInfo(const msg::msg_event_arg_box& info);
    Box getBoxInfo(int box) const;
    int getLeftTimes() const;
    bool isFree() const;  // the first one
    static int getNeedKey();

private:
    int getOpenNum() const;
    std::map<int, Box> m_boxes;
};

using ExpeditionEventContent = std::variant<std::monostate, ExpeditionQuiz, ExpeditionOffer, ExpeditionCave,
                                            ExpeditionMerchant, ExpeditionTreasure>;
