/*
 * Draws a layer of technologies as a shelf of books. The shelf gets its technologies from
 * TerrTechnManager once, in the constructor, creates a book for each in initNode(), and passes its
 * own refresh() on to them. Each book also observes its technology, so time updates reach it
 * without the shelf.
 */
#include "Academy/TerrTechnItemView.h"

#include <fmt/format.h>

#include <algorithm>

#include "Academy/TerrTechnManager.h"
#include "Academy/TerrTechnUpgradePanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

// ---------------------------------------------------------------- a technology

TerrTechnView::TerrTechnView(TerrTechn& techn) : m_techn(techn) { fileName = "MenuScene/NodeUI/TerrTechn"; }

void TerrTechnView::initNode() {
    onTap([this] {
        // The lock is tested at the tap, not when the node is built, so a technology that has been
        // unlocked in the meantime opens its dialog.
        if (m_techn.isCompleteLocked())
            g_scene->showTips(Serialize::format("Techn_unlock", m_techn.getConditionDesc()));
        else
            dialogOwnerOf(*this).openDialog<TerrTechnUpgradePanel>({.technId = m_techn.getConfigId()});
    });
    need<Label>("name").setString(m_techn.getName());
    need<Sprite>("picture").setImage(m_techn.getImage());
}

void TerrTechnView::onEnter() {
    NodeView::onEnter();
    observe(m_techn);
}

void TerrTechnView::refresh() {
    const bool isLocked = m_techn.isCompleteLocked(), isStudied = m_techn.isUpgrading();
    need<Art>("book").setArt({isLocked ? "book-locked" : isStudied ? "book-lit" : "book"});
    need("picture").setOpacity(isLocked ? 140 : 255);
    need("lock").setVisible(isLocked);
    need("up").setVisible(!isStudied && m_techn.canUpgrade());
    need("time").setVisible(isStudied);
    // updateTime() calls refresh() only if no research is running, and refresh() calls
    // updateTime() only if one is, so the two don't call each other endlessly.
    if (isStudied) updateTime(m_techn.getLeftTime());
    auto& level = need<Label>("level");
    level.setString(std::to_string(m_techn.getLevel()) + "/" + std::to_string(m_techn.getMaxLevel()));
    level.setColorId(isLocked ? "Gray" : m_techn.isMaxLevel() ? "A7" : "A2");
    need<Label>("name").setColorId(isLocked ? "Gray" : "A0");
}

// Shows the remaining time. When the research is over, refreshes the whole book without waiting for the new level,
// which the server sends later.
void TerrTechnView::updateTime(int64_t leftTime) {
    if (!m_techn.isUpgrading()) return refresh();
    need<Label>("time.text").setString(formatTime("H:M:S", leftTime));
}

// ---------------------------------------------------------------- a layer

TerrTechnItemView::TerrTechnItemView(TerrTechnType type, int layer)
    : m_layer(layer), m_techns(TerrTechnManager::instance().getTechnByFilter(type, layer)) {
    fileName = "MenuScene/NodeUI/TerrTechnLayer";
}

bool TerrTechnItemView::isAllTechnsLocked() const {
    return std::ranges::all_of(m_techns, &TerrTechn::isCompleteLocked);
}

void TerrTechnItemView::initNode() {
    need<Label>("number").setString(std::to_string(m_layer));
    Node& shelf = need("books");
    for (TerrTechn* techn : m_techns) {
        m_books.push_back(&shelf.add(create<TerrTechnView>(*techn)));
        m_books.back()->setAnchorPoint({0.5f, 0});
        // Divides the width into one more part than there are books, which leaves equal margins.
        // On a shelf of width 800, three books with the indexes 1 to 3 stand at 200, 400 and 600.
        m_books.back()->setPositionX(shelf.getContentSize().width * static_cast<float>(techn->getIndex()) /
                                     static_cast<float>(m_techns.size() + 1));
    }
}

void TerrTechnItemView::refresh() {
    // An empty layer counts as locked, because all_of is true for an empty list. Without this
    // return, front() below would be called on an empty vector.
    if (m_books.empty()) return;
    const bool isLocked = isAllTechnsLocked();
    constexpr int kShelves = 3;  // different drawings, which take turns
    // Layers 1, 2 and 3 use the rows 1, 2 and 3, and layer 4 starts again with row 1.
    need<Art>("shelf").setArt({fmt::format("shelf@row{}{}", (m_layer - 1) % kShelves + 1, isLocked ? " locked" : "")});
    need<Label>("number").setColorId(isLocked ? "Gray" : "paperInk");
    auto& condition = need<Label>("condition");
    condition.setVisible(isLocked);
    // The condition of the first technology stands for the whole layer.
    if (isLocked) condition.setRichText(Serialize::format("Techn_unlock", m_techns.front()->getConditionDesc()));
    for (TerrTechnView* book : m_books) book->refresh();
}
