#pragma once

#include <vector>

#include "Buildings/TerrQueue.h"
#include "RewardItem.h"
#include "proto/type.names.h"
#include "proto/type2.names.h"

// A job of the smithy: there is none, it is under way, or it is done and what it made waits.
class TerrBlackSmithJob : public TerrQueue {
public:
    using TerrQueue::TerrQueue;

    int64_t getTimestamp() const { return getStartTime(); }  // the server's name for the job
    bool isFree() const { return getTimestamp() == 0; }
    bool isRunning() const { return !isFree() && getLeftTime() > 0; }
    bool isEnded() const { return !isFree() && getLeftTime() == 0; }
    bool hasAccerlated() const { return m_accerlated; }  // a master helps once
    bool canAccerlate() const { return isRunning() && !m_accerlated; }
    const std::vector<int>& getPolyingitemList() const { return m_materials; }
    // What waits, or a picture of it; none while the server hasn't named it yet.
    virtual RewardList getReslut() const = 0;
    int64_t getCostByLeftTime() const;  // in diamonds, to have it at once

    bool isEmpty() const override { return isFree(); }
    void removeAllObjects() override;  // it was collected
    bool needBuy() const override { return false; }

protected:
    // Takes what the server's records have in common; one without a beginning says that there is no job.
    template <class Record>
    void update(const Record& record) {
        m_accerlated = record.is_accelerate() != 0;
        m_materials.assign(record.mix_item_id_list().begin(), record.mix_item_id_list().end());
        setPeriod(record.end_time() > 0 ? record.timestamp() : 0, record.end_time());
    }
    virtual int getStartPrice() const = 0;

private:
    std::vector<int> m_materials;
    bool m_accerlated = false;
};

// Three books of skills become another one.
class TerrBlackSmithPolyInfo : public TerrBlackSmithJob {
public:
    using TerrBlackSmithJob::TerrBlackSmithJob;
    void updateInfo(const msg::skill_mix_msg& record);
    int getMixSkillFortuneValue() const { return m_fortune; }  // when it began
    RewardList getReslut() const override { return m_rewards; }

protected:
    int getStartPrice() const override;

private:
    RewardList m_rewards;
    int m_fortune = 0;
};

// Three inscriptions and a drawing become a new inscription, which nobody knows before it is collected.
class TerrBlackSmithMWenPolyInfo : public TerrBlackSmithJob {
public:
    using TerrBlackSmithJob::TerrBlackSmithJob;
    void updateInfo(const msg::alabaster_mix_msg& record);
    int getPolyItemForPage() const { return m_drawing; }
    RewardList getReslut() const override;

protected:
    int getStartPrice() const override;

private:
    int m_drawing = 0;
};
