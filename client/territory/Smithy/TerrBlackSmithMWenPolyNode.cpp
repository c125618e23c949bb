/*
 * Supplies the inscription-specific rules for a smithy job: which items fit which slot, how long
 * the work takes and which outcomes the preview lists. The slots below kDrawing take inscriptions
 * and kDrawing itself takes the drawing. Time and preview both come from the
 * InscriptionQualityConfig row of the given quality, and start() passes the chosen uids and the
 * drawing on to the building.
 */
#include "Smithy/TerrBlackSmithMWenPolyNode.h"

#include "Item/ItemUtil.h"
#include "Serialize.h"

TerrBlackSmithMWenPolyNode::TerrBlackSmithMWenPolyNode(NodeUI& page)
    : TerrBlackSmithJobNode(page, TerrBuildingTieJiangPu::get().getMwPolyInfo(), "Smith_inscription_", kDrawing + 1) {}

bool TerrBlackSmithMWenPolyNode::accepts(const BaseItemModel& item, size_t slot) const {
    if (slot == kDrawing) return item.isInscriptionBooks();
    return item.isInscription() && !item.isEquipToEquip() && !item.isLocked();
}

int TerrBlackSmithMWenPolyNode::getTotalTime(int quality) const {
    const auto rule = InscriptionQualityConfig::of(quality);
    return rule ? rule->time : 0;
}

std::vector<int> TerrBlackSmithMWenPolyNode::getWorkItems() const {
    std::vector<int> items = m_job.getPolyingitemList();
    // A drawing of 0 means there is none, so the list then holds just the materials.
    if (const int drawing = m_build.getMwPolyInfo().getPolyItemForPage()) items.push_back(drawing);
    return items;
}

std::string TerrBlackSmithMWenPolyNode::getRefusal() const {
    const std::string lack = TerrBlackSmithJobNode::getRefusal();
    // A refusal from the base class takes precedence; the missing drawing is reported when nothing
    // else is lacking.
    return lack.empty() && m_slots.get(kDrawing) == 0 ? getText("noDrawing") : lack;
}

void TerrBlackSmithMWenPolyNode::start(const std::vector<int64_t>& uids) {
    m_build.onToMakeEquip(uids, m_slots.get(kDrawing));
}

// ---------------------------------------------------------------- possible results

void TerrBlackSmithMWenPolyNode::onSlotsChanged() {
    // While no job exists, a drawing put in once keeps the preview open after its removal. As soon
    // as a job exists, the flag is reset.
    m_knowsDrawing = m_job.isFree() && (m_knowsDrawing || m_slots.get(kDrawing) != 0);
}

bool TerrBlackSmithMWenPolyNode::showsPreview() const {
    return TerrBlackSmithJobNode::showsPreview() || m_knowsDrawing;
}

TerrBlackSmithMWenPolyNode::Preview TerrBlackSmithMWenPolyNode::getPreview(int quality) const {
    const auto rule = InscriptionQualityConfig::of(quality);
    m_page.need("yulan.itemlist.genghuan").setVisible(rule && !rule->best_item.empty());
    if (!rule) return {};
    Preview preview;
    for (size_t i = 0; i < rule->appear_item.size(); ++i) {
        constexpr int kPercent = 100;  // weights are parts of 10000
        const int item = rule->appear_item[i];
        const auto [made, weight] =
            i < rule->inscription_quality_weight.size() ? rule->inscription_quality_weight[i] : std::pair(0, 0);
        // Integer division drops fractions: a weight of 1250 gives 12%. If the weight entry at
        // this index is missing or belongs to another quality, the item is still listed, with 0%.
        const int chance = made == ItemUtil::getQuality(item) ? weight / kPercent : 0;
        preview.outcomes.push_back({item, std::to_string(chance) + "%"});
    }
    // The index keeps growing with each change, so the modulo wraps it: with three best items,
    // index 4 shows the second one.
    if (!rule->best_item.empty()) preview.extra.itemId = rule->best_item[m_nowBestItemIndex % rule->best_item.size()];
    return preview;
}

void TerrBlackSmithMWenPolyNode::changeBestItem() {
    ++m_nowBestItemIndex;
    refreshPreviewUI();
}
