#include "Rune/RunePreviewItemView.h"

#include "Bag/ItemTips.h"
#include "Rune/RuneTables.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

namespace {
constexpr float kSize = 87;

const bool registered = [] {
    Layout::addElement("RuneSkill", [](LayoutElement& e) {
        auto view = create<RunePreviewItemView>(e.whole("skill", 0));
        view->setCellSize(e.number("size", kSize));
        return view;
    });
    return true;
}();

std::optional<HelpTip> tipsOf(int skillId) {
    const RuneSkillConfig* row = RuneSkillConfig::find(skillId);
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
    View::init();
    setAnchorPoint({0.5f, 0.5f});
    setContentSize({kSize, kSize});
    for (auto* picture : {&m_frame, &m_icon, &m_rare}) {
        *picture = std::make_shared<Sprite>();
        (*picture)->setPosition(kSize / 2, kSize / 2);
        addChild(*picture);
    }
    m_rare->setPosition(kSize - 14.5f, kSize - 14.5f);
    m_rare->setTexture(Theme::cornerMark(Serialize::text("rune_rare")));
    Scene::handleHelpTips(*this, [this] { return tipsOf(m_skillId); });
    refresh(m_skillId);
}

void RunePreviewItemView::refresh(int skillId) {
    m_skillId = skillId;
    const RuneSkillConfig* row = RuneSkillConfig::find(skillId);
    setVisible(row != nullptr);
    if (!row) return;
    const int quality = row->shownQuality();
    m_frame->setMissing(Theme::itemFrame(quality));
    m_frame->setImage("MenuScene/itemQuality" + std::to_string(quality) + ".png");
    m_icon->setMissing(
        Theme::itemPicture(Theme::ItemShape::Rune, quality, Text::getChar(row->title, 1), Art::emblemOf(row->title)));
    m_icon->setImage("Icons/Item/" + std::to_string(row->icon) + ".png");
    m_rare->setVisible(row->isRare);
    if (m_name) showName();
}

void RunePreviewItemView::setCellSize(float size) { setScale(size / kSize); }

void RunePreviewItemView::showName() {
    const RuneSkillConfig* row = RuneSkillConfig::find(m_skillId);
    if (!row) return;
    if (!m_name) {
        m_name = std::make_shared<Label>("", Label::Style{.size = 16 / getScale(), .align = Label::Align::Center});
        m_name->setPosition(kSize / 2, -16 / getScale());
        addChild(m_name);
    }
    m_name->setString(row->title);
    m_name->setColorId("Q" + std::to_string(row->shownQuality()));
}
