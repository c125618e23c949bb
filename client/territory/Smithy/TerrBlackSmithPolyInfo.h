#pragma once

#include <vector>

#include "Buildings/TerrQueue.h"
#include "RewardItem.h"
#include "proto/type.names.h"
#include "proto/type2.names.h"

// A job of the smithy. There is no job, or it is running, or it is finished and its result can be collected.
class TerrBlackSmithJob : public TerrQueue {
public:
    using TerrQueue::TerrQueue;

    int64_t getTimestamp() const { return getStartTime(); }  // start time; it also identifies a fusion in requests
    bool isFree() const { return getTimestamp() == 0; }
    bool isRunning() const { return !isFree() && getLeftTime() > 0; }
    bool isEnded() const { return !isFree() && getLeftTime() == 0; }
    bool hasAccerlated() const { return m_accerlated; }  // a master can help only once per job
    bool canAccerlate() const { return isRunning() && !m_accerlated; }
    const std::vector<int>& getPolyingitemList() const { return m_materials; }
    // Returns the result, or an item that represents it. Empty if there is no job, or if the server hasn't sent the
    // result yet.
    virtual RewardList getReslut() const = 0;
    int64_t getCostByLeftTime() const;  // diamonds for finishing the job immediately

    bool isEmpty() const override { return isFree(); }
    void removeAllObjects() override;  // called when the result has been collected
    bool needBuy() const override { return false; }

protected:
    // Stores the fields that the records of both jobs have in common. A record without an end time means that there is
    // no job.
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

// The job that fuses three skill books into one or two new ones.
class TerrBlackSmithPolyInfo : public TerrBlackSmithJob {
public:
    using TerrBlackSmithJob::TerrBlackSmithJob;
    void updateInfo(const msg::skill_mix_msg& record);
    int getMixSkillFortuneValue() const { return m_fortune; }  // the fortune at the start of the job
    RewardList getReslut() const override { return m_rewards; }

protected:
    int getStartPrice() const override;

private:
    RewardList m_rewards;
    int m_fortune = 0;
};

// The job that makes an inscription from three inscriptions and a drawing. The player doesn't see the result before it
// has been collected.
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
