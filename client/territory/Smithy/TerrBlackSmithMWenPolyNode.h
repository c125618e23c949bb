#pragma once

#include "Smithy/TerrBlackSmithJobNode.h"

// Makes a new inscription (铭文) from three inscriptions and a drawing. The inscriptions and the fortune influence its
// quality. Most drawings decide for which position of the lord's equipment it is made; otherwise the position is
// random.
class TerrBlackSmithMWenPolyNode : public TerrBlackSmithJobNode {
public:
    explicit TerrBlackSmithMWenPolyNode(NodeUI& page);
    void pickup() override { m_build.onPickUpResultRequestForEquip(); }
    void changeBestItem();

protected:
    bool accepts(const BaseItemModel& item, size_t slot) const override;
    Preview getPreview(int quality) const override;
    int getTotalTime(int quality) const override;
    std::vector<int> getWorkItems() const override;
    bool canAccerlate() const override { return m_build.canEquipAccerlate(); }
    std::string getRefusal() const override;
    void start(const std::vector<int64_t>& uids) override;
    void accerlate() override { m_build.onCheckHireInfo(); }
    void finish() override { m_build.onQuickGetMWen(); }
    bool showsPreview() const override;
    void onSlotsChanged() override;

private:
    static constexpr size_t kDrawing = kMaterials;
    bool m_knowsDrawing = false;  // the player has put in a drawing, even if he has removed it again
    size_t m_nowBestItemIndex = 0;
};
