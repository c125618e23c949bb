#pragma once

#include <string>
#include <vector>

#include "Bag/BagSlots.h"
#include "NodeUI.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

// What a page shows of its job.
enum class PolyState {
    kNotBegin = 1,  // something is missing
    kUpdating = 2,
    kFinish = 3,
    kPrepare = 11  // it could begin
};

// The job on a page of the smithy: what goes into it, what may come of it, how long it takes. Three things go in, with
// some jobs one more that decides about the result.
class TerrBlackSmithJobNode {
public:
    virtual ~TerrBlackSmithJobNode() = default;
    void init();  // after the page's layout is there

    void refresh();
    void refreshPreviewUI();
    void refreshTime();
    void followBag() { m_slots.follow(); }

    // --- its buttons
    void startPoly();
    void startAccerlate();
    void finishPoly();
    virtual void pickup() = 0;

    // The time runs down to what the master has left of it.
    void playAccAnimation(int64_t leftBefore);

protected:
    static constexpr size_t kMaterials = 3;
    // Its texts begin with `key`.
    TerrBlackSmithJobNode(NodeUI& page, TerrBlackSmithJob& job, std::string key, size_t slots)
        : m_page(page), m_job(job), m_key(std::move(key)), m_slotCount(slots) {}

    struct Outcome {
        int itemId = 0;
        std::string chance;
    };
    struct Preview {
        std::vector<Outcome> outcomes;
        Outcome extra;  // stands apart
    };
    virtual bool accepts(const BaseItemModel& item, size_t slot) const = 0;
    virtual Preview getPreview(int quality) const = 0;  // by the sum of what goes in
    virtual int getTotalTime(int quality) const = 0;    // 0: nothing comes of it
    virtual std::vector<int> getWorkItems() const { return m_job.getPolyingitemList(); }
    virtual bool canAccerlate() const = 0;
    virtual std::string getRefusal() const;  // what is missing for a start
    virtual void start(const std::vector<int64_t>& uids) = 0;
    virtual void accerlate() = 0;
    virtual void finish() = 0;
    virtual bool showsPreview() const { return !m_job.isFree() || hasMaterials(); }
    virtual void onSlotsChanged() {}

    std::string text(const std::string& name) const;
    PolyState getState() const;
    bool hasMaterials() const;
    int getQuality() const;  // the sum of what goes in, or has gone

    NodeUI& m_page;
    TerrBuildingTieJiangPu& m_build = TerrBuildingTieJiangPu::get();
    TerrBlackSmithJob& m_job;
    BagSlots m_slots;

private:
    std::string getAutoFillRefusal() const;
    void refreshStateUI();
    void showOutcome(Node& place, const Outcome& outcome);
    void showTime(int64_t left);

    std::string m_key;
    size_t m_slotCount;
    bool m_isRunningAnimate = false;
};
