/*
 * Draws a rune skill as a cell with an icon, a mark for rare skills, a tooltip and, on request, a
 * name. Layouts can create it as the element RuneSkill. refresh() sets m_skillId, which the
 * tooltip and showName() read, so one cell can be reused for other skills.
 */
#include "Rune/RunePreviewItemView.h"

#include "Item/ItemTips.h"
#include "Pictures/ThemeItems.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"
#include "shared/heroes/RuneTables.h"

namespace {
const Layout::NewElement runeSkillElement("RuneSkill", [](LayoutElement& e) {
    // Without the attribute `skill` the id is 0.
    auto view = create<RunePreviewItemView>(e.integer("skill", 0));
    view->setCellSize(e.number("size", RunePreviewItemView::kSize));
    return view;
});

std::optional<HelpTip> tipsOf(int skillId) {
    const auto row = RuneSkillConfig::find(skillId);
    // An unknown skill has no tooltip.
    if (!row) return {};
    return HelpTip{.open = [row](std::weak_ptr<Node> node) -> Dialog* {
        return &g_scene->openDialog<ItemTips>({.node = std::move(node),
                                               .strName = row->title,
                                               .strCommon = row->description,
                                               .strGetWays = row->ways,
                                               .quality = row->shownQuality()});
    }};
}
}  // namespace

void RunePreviewItemView::init() {
    SkillCell::init();
    m_rare = std::make_shared<Sprite>();
    addChild(m_rare);
    m_rare->setPosition(kSize - 14.5f, kSize - 14.5f);
    m_rare->setTexture(Theme::cornerMark(Serialize::text("rune_rare")));
    // Reads m_skillId when the tooltip is asked for, so it follows later calls of refresh().
    Scene::handleHelpTips(*this, [this] { return tipsOf(m_skillId); });
    // Must come after m_rare is created, because refresh() uses it.
    refresh(m_skillId);
}

void RunePreviewItemView::refresh(int skillId) {
    m_skillId = skillId;
    const auto row = RuneSkillConfig::find(skillId);
    setVisible(row != nullptr);
    if (!row) return;
    show(row->title, row->shownQuality(), "Icons/Item/" + std::to_string(row->icon) + ".png");
    m_rare->setVisible(row->isRare);
    // Updates the name only if showName() has created the label before.
    if (m_name) showName();
}

void RunePreviewItemView::showName() {
    const auto row = RuneSkillConfig::find(m_skillId);
    if (!row) return;
    if (!m_name) {
        // Divides by the scale to cancel it: at scale 0.5 the label gets size 32 and appears as
        // 16. This happens only once, so the scale must be set before the first call.
        m_name = std::make_shared<Label>("", Label::Style{.size = 16 / getScale(), .align = Label::Align::Center});
        m_name->setPosition(kSize / 2, -16 / getScale());
        addChild(m_name);
    }
    m_name->setString(row->title);
    m_name->setColorId("Q" + std::to_string(row->shownQuality()));
}
