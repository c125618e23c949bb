#pragma once

#include <string>
#include <vector>

#include "Bag/BagSlots.h"
#include "NodeUI.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

// The state of a job, as a page shows it.
enum class PolyState {
    kNotBegin = 1,  // materials or the drawing are missing
    kUpdating = 2,
    kFinish = 3,
    kPrepare = 11  // the job can begin
};

// The job on a page of the smithy: its materials, its possible results and its duration. Each job needs three
// materials. Inscriptions also need a drawing.
class TerrBlackSmithJobNode {
public:
    virtual ~TerrBlackSmithJobNode() = default;
    void init();  // call this after the page has loaded its layout

    void refresh();
    void refreshPreviewUI();
    void refreshTime();
    void followBag() { m_slots.follow(); }

    // --- called by the buttons of the page
    void startPoly();
    void startAccerlate();
    void finishPoly();
    virtual void pickup() = 0;

    // After a master has shortened the job, counts down from the earlier to the new remaining time.
    void playAccAnimation(int64_t leftBefore);

protected:
    static constexpr size_t kMaterials = 3;
    // The keys of the job's texts begin with `key`.
    TerrBlackSmithJobNode(NodeUI& page, TerrBlackSmithJob& job, std::string key, size_t slots)
        : m_page(page), m_job(job), m_key(std::move(key)), m_slotCount(slots) {}

    struct Outcome {
        int itemId = 0;
        std::string chance;
    };
    struct Preview {
        std::vector<Outcome> outcomes;
        Outcome extra;  // shown separately from the others
    };
    virtual bool accepts(const BaseItemModel& item, size_t slot) const = 0;
    virtual Preview getPreview(int quality) const = 0;  // quality: the sum of the materials' qualities
    virtual int getTotalTime(int quality) const = 0;    // in seconds; 0: the materials produce nothing
    virtual std::vector<int> getWorkItems() const { return m_job.getPolyingitemList(); }
    virtual bool canAccerlate() const = 0;
    virtual std::string getRefusal() const;  // says what is missing; "" if the job can begin
    virtual void start(const std::vector<int64_t>& uids) = 0;
    virtual void accerlate() = 0;
    virtual void finish() = 0;
    virtual bool showsPreview() const { return !m_job.isFree() || hasMaterials(); }
    virtual void onSlotsChanged() {}

    std::string getText(const std::string& name) const;
    PolyState getState() const;
    bool hasMaterials() const;
    int getQuality() const;  // the sum of the materials' qualities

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
