/*
 * Fills the academy's list as far as the player's progress allows. Each refresh() redraws the
 * existing lines and then appends new ones, so unlocking the last layer makes the next one appear
 * while the dialog is open. Lines are never removed.
 */
#include "Academy/TerrTechnPanel.h"

#include "Academy/TerrTechnItemView.h"
#include "platform/ScrollView.h"
#include "shared/lord/PlayerAttr.h"

REGISTER_DIALOG(TerrTechnPanel, "Territory.TerrTechnPanel");

namespace {
// Number of layers that are always shown, and that fit on a page.
constexpr int kDefaultVisiableLayerNum = 3, kPageNum = 3;
constexpr TerrTechnType kType = TerrTechnType::kMilitary;
}  // namespace

void TerrTechnPanel::onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) {
    if (attrId == PlayerAttr::gold) refresh();
}

void TerrTechnPanel::refresh() {
    auto& list = need<ScrollView>("list");
    for (TerrTechnItemView* line : m_lines) line->refresh();
    const int layers = TerrTechnManager::instance().getLineNumBy(kType);
    const auto isEnd = [this] {
        // The size is tested first, so back() isn't called on an empty list.
        return std::ssize(m_lines) >= kDefaultVisiableLayerNum && m_lines.back()->isAllTechnsLocked();
    };
    while (std::ssize(m_lines) < layers && !isEnd()) {
        const auto line = create<TerrTechnItemView>(kType, static_cast<int>(m_lines.size()) + 1);
        list.pushNode(line);
        m_lines.push_back(line.get());
    }
}

bool TerrTechnPanel::showTechnBy(const TerrTechn& techn, float time) {
    const auto beyondPage = std::ssize(m_lines) - kPageNum;
    if (beyondPage <= 0) return false;
    // With 7 lines, 4 lie beyond the page: layer 3 scrolls to 50 percent, and layer 6 would give
    // 125, which is limited to 100.
    const float percent = 100.f * static_cast<float>(techn.getLayerIndex() - 1) / static_cast<float>(beyondPage);
    need<ScrollView>("list").scrollToPercent(std::min(percent, 100.f), time);
    return true;
}
