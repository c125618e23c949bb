#include "Expedition/ExpeditionEventContent.h"

#include <algorithm>

#include "Metadatas/ArgConfig.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/expedition.pb.h"

// ---------------------------------------------------------------- the quiz

ExpeditionQuiz::ExpeditionQuiz(const msg::msgs14905& info) {
    for (const msg::msg_event_question& question : info.question_list())
        m_questions.push_back({question.id(), question.result()});
}

Found<RemainsQuestionBankConfig> ExpeditionQuiz::getFirstUnCompletedQuestion() const {
    const auto next = std::ranges::find_if(m_questions, &Question::isNew);
    return next == m_questions.end() ? nullptr : RemainsQuestionBankConfig::find(next->id);
}

void ExpeditionQuiz::completeQuestionById(int id, int result) {
    if (Question* question = findIn(m_questions, id, &Question::id)) question->result = result;
}

bool ExpeditionQuiz::isAllCompleted() const { return std::ranges::none_of(m_questions, &Question::isNew); }

bool ExpeditionQuiz::isAllNewQuestions() const {
    return m_questions.size() >= kQuestions && m_questions.front().isNew();
}

int ExpeditionQuiz::getQuestionProgress() const {
    const auto answered = std::ranges::find_if(m_questions, &Question::isNew) - m_questions.begin();
    const auto count = static_cast<int>(m_questions.size());
    return kQuestions - count + std::min(static_cast<int>(answered) + 1, count);
}

// ---------------------------------------------------------------- the merchant

ExpeditionMerchant::ExpeditionMerchant(const msg::msg_event_arg_shop& info)
    : takenPrizes(info.super_reward_list().begin(), info.super_reward_list().end()),
      favour(Number::toCount(info.favorable_value())),
      spent(Number::toAmount(info.gold_cost())) {
    for (const msg::msg_shop_item& item : info.shop_item_list()) {
        if (const auto row = RemainsBusinessmanConfig::find(item.id()))
            goods.push_back({row, Number::toCount(item.buy_times())});
    }
}

const ExpeditionMerchant::Goods* ExpeditionMerchant::getGoods(int position) const {
    return findIn(goods, position, [](const Goods& item) { return item.row->position; });
}

int ExpeditionMerchant::getMaxFavour() { return static_cast<int>(ArgConfig::getNumber("remains_favorable")); }

// ---------------------------------------------------------------- the treasure house

void ExpeditionTreasure::updateInfo(const msg::msg_event_arg_box& info) {
    constexpr int kDone = 1;
    const auto valueAt = [](const auto& list, int i) { return i < list.size() ? list[i] : 0; };
    for (int i = 0; i < info.box_id_list_size(); ++i) {
        m_boxes[info.box_id_list(i)] = {.isOpen = valueAt(info.box_state_list(), i) == kDone,
                                        .rewardId = valueAt(info.reward_id_list(), i),
                                        .isWon = valueAt(info.reward_state_list(), i) == kDone};
    }
}

ExpeditionTreasure::Box ExpeditionTreasure::getBoxInfo(int box) const { return valueIn(m_boxes, box); }

int ExpeditionTreasure::getOpenNum() const {
    return static_cast<int>(std::ranges::count_if(m_boxes, [](const auto& entry) { return entry.second.isOpen; }));
}
int ExpeditionTreasure::getLeftTimes() const {
    return std::max(0, static_cast<int>(ArgConfig::getNumber("remains_treasure_opentimes")) - getOpenNum());
}
bool ExpeditionTreasure::isFree() const { return getOpenNum() == 0; }
int ExpeditionTreasure::getNeedKey() { return static_cast<int>(ArgConfig::getNumber("remains_treasure_key")); }
