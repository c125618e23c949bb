/*
 * Draws an item or hero as a cell with a quality frame, picture, corner mark, count and growth
 * text, and optionally a name and a selection frame. The members hold what is to be shown, and
 * refresh() derives the display from them, so most setters change a member and then call it. The
 * lower text has an order of precedence: a custom text, then owned and needed counts, then the
 * plain count. initItem() resets these choices for a new item, so the setTo methods must be called
 * after it.
 */
#include "Item/ItemNode.h"

#include "Item/ItemNodes.h"
#include "Item/ItemPicture.h"
#include "Item/ItemUtil.h"
#include "Item/Owned.h"
#include "Pictures/ThemeItems.h"
#include "Scene.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

namespace {
constexpr float kSize = 87;

std::shared_ptr<Label> outlinedText(float size, const char* color, float maxWidth = 0) {
    return std::make_shared<Label>(
        "", Label::Style{.font = Font::SB, .size = size, .color = color, .maxWidth = maxWidth, .outline = 1.7f});
}

std::string plus(int steps) { return steps > 0 ? "+" + std::to_string(steps) : ""; }

std::string starMarks(int lit, int all) {
    std::string marks = "<A2>";
    // The grey tag is inserted once, before the first unlit star, and colours the rest: 2 of 3
    // gives "<A2>★★<Gray>★". If all the stars are lit, there is no grey tag.
    for (int star = 1; star <= all; ++star) marks += star == lit + 1 ? "<Gray>★" : "★";
    return marks;
}

const Layout::NewElement itemNodeElement("ItemNode", [](LayoutElement& e) {
    const int id = e.integerSample("id"), count = e.integerSample("count");
    // A count of 0 becomes "no count", so the cell shows no number instead of "0".
    auto cell = create<ItemNode>(id, count > 0 ? std::optional<int64_t>(count) : std::nullopt);
    if (const auto size = e.number("size")) cell->setCellSize(*size);
    if (e.flag("named")) cell->showName();
    if (e.flag("selected")) cell->setSelected(true);
    return cell;
});
// The function is called during static initialization, only for its effect of registering the
// creator. These cells get no touch handler of their own.
const bool registeredItemCell = [] {  // the function with which Scene creates item cells
    Scene::views().itemCell = [](int itemId) {
        auto cell = create<ItemNode>(itemId, std::nullopt, false);
        return SceneViews::ItemCell{cell, cell->getItemName(), cell->getQuality()};
    };
    return true;
}();
}  // namespace

ItemNode::ItemNode(int itemId, std::optional<int64_t> count, bool ownTouch)
    : m_id(itemId), m_count(count), m_ownTouch(ownTouch) {}

void ItemNode::init() {
    setAnchorPoint({0.5f, 0.5f});
    setContentSize({kSize, kSize});
    m_qualityBg = std::make_shared<Sprite>();
    m_qualityBg->setName("qualitybg");
    m_icon = std::make_shared<Sprite>();
    for (const auto& picture : {m_qualityBg, m_icon}) {
        picture->setPosition(kSize / 2, kSize / 2);
        addChild(picture);
    }
    m_mark = std::make_shared<Sprite>();
    m_mark->setPosition(kSize - 14.5f, kSize - 14.5f);
    addChild(m_mark);
    m_countText = outlinedText(17, "lit", kSize - 14);
    m_countText->setName("count");
    m_countText->setAnchorPoint({1, 0.5f});
    m_countText->setPosition(kSize - 7, 14);
    m_growth = outlinedText(15, "good");
    m_growth->setAnchorPoint({0, 0.5f});
    m_growth->setPosition(7, kSize - 14);
    addChild(m_countText);
    addChild(m_growth);
    setTouchEnable(m_ownTouch);
    refresh();
}

void ItemNode::initItem(int itemId, std::optional<int64_t> count) {
    m_id = itemId;
    m_count = count;
    m_heroQuality = 0;
    m_needed.reset();
    // Clears the growth text and the custom count, and refreshes the cell with the values set
    // above.
    setToNormal();
}

void ItemNode::initHero(int heroId, int level, int stars, int quality) {
    initItem(heroId);
    m_heroQuality = quality;
    setGrowth(starMarks(stars, stars), level);
    // initItem() has already refreshed the cell, but before the quality and the level were known.
    // Both affect the picture, so a second refresh is needed.
    refresh();
}

void ItemNode::refresh() {
    const int quality = getQuality();
    m_qualityBg->setImage(ItemUtil::getQualityImage(m_id, m_isGlowing ? m_qualityBg.get() : nullptr, quality),
                          Theme::itemFrame(quality));
    // Heroes have their stars in the middle of the upper edge.
    const bool isHero = m_id > 0 && ItemUtil::getType(m_id) == ItemCommonType::kHero;
    m_growth->setAnchorPoint({isHero ? 0.5f : 0, 0.5f});
    m_growth->setPositionX(isHero ? kSize / 2 : 7);
    // Only a hero with a custom text, such as his level, and without a name label gets the picture
    // with his name. The text then moves up from 14 to 40.
    const bool isNamed = isHero && m_customCount && !m_name;  // the picture then includes the hero's name
    m_countText->setPositionY(isNamed ? 40 : 14);
    m_icon->setVisible(m_id > 0);
    m_mark->setVisible(m_id > 0);
    if (m_id > 0) {
        const ItemPicture own = ItemPicture::of(m_id, isNamed, quality);
        m_icon->setImage(ItemUtil::getIconImage(m_id), own.picture);
        m_mark->setTexture(own.mark.empty() ? nullptr : Theme::cornerMark(own.mark));
    }
    m_countText->setColorId("lit");
    m_countText->setString(m_customCount ? *m_customCount : m_count ? ItemUtil::formatItemCount(*m_count) : "");
    // Writes the owned and needed counts again, because the line above has replaced them and the
    // owned count may be different now.
    if (m_needed && !m_customCount) showNeedNum(m_needed);
    // The name label depends on the item and its quality, so it follows each refresh.
    if (m_name) showName(m_nameWrap);
}

int64_t ItemNode::getItemCount() const { return Owned::count(m_id); }
const std::string& ItemNode::getItemName() const { return ItemUtil::getName(m_id); }
int ItemNode::getQuality() const { return m_heroQuality > 0 ? m_heroQuality : ItemUtil::getQuality(m_id); }

ItemNode::Need ItemNode::showNeedNum(std::optional<int64_t> needed) {
    // Without an argument, the cell's own count is the needed one, or 0 if it has none.
    const Need need{getItemCount(), needed.value_or(m_count.value_or(0)), Owned::uid(m_id)};
    // Remembered so that refresh() can repeat this display until initItem() clears it.
    m_needed = need.needed;
    m_countText->setString(ItemUtil::formatItemCount(need.owned) + "/" + ItemUtil::formatItemCount(need.needed));
    m_countText->setColorId(need.isEnough() ? "A7" : "R0");
    return need;
}

void ItemNode::setGrowth(const std::string& richText, int level) {
    m_growth->setRichText(richText);
    // A level of 0 leaves the lower text as it is, which setToTactics() relies on.
    if (level > 0) setCustomCount(std::to_string(level));
}

void ItemNode::setToEquip(int strength, int level) { setGrowth(plus(strength), level); }

void ItemNode::setToFabao(int level, int refine, int star) {
    // Refinement 3 and star 2 give "+3<A2>★2". A value of 0 drops its part.
    setGrowth(plus(refine) + (star > 0 ? "<A2>★" + std::to_string(star) : ""), level);
}

void ItemNode::setToTactics(int star, int maxStar) {
    setGrowth(starMarks(star, maxStar), 0);
    m_mark->setVisible(false);  // the stars show the same as the mark, and need its place
}

void ItemNode::setToNormal() {
    m_growth->setString("");
    m_customCount.reset();
    refresh();
}

void ItemNode::setCustomCount(const std::string& text, bool visible) {
    // Hiding stores an empty text instead of no value, so refresh() doesn't bring back the normal
    // count. Only setToNormal() removes the custom text.
    m_customCount = visible ? text : "";
    m_countText->setString(*m_customCount);
}

void ItemNode::setCellSize(float size) {
    constexpr float kMin = 14;
    const float scale = size / kSize;
    setScale(scale);
    for (const auto& [text, ownSize] : {std::pair{m_countText, 17.f}, std::pair{m_growth, 15.f}}) {
        Label::Style style = text->getStyle();
        // Enlarges the text in small cells, so that it is at least 14 high after scaling. A size
        // of 58 gives a scale of 2/3, so both texts get the size 21; at full size they keep 17 and
        // 15.
        style.size = std::max(ownSize, kMin / scale);
        text->setStyle(style);
    }
    if (m_name) showName(m_nameWrap);
}

void ItemNode::showName(float wrap) {
    constexpr float kLine = 1.2f;  // factor of the text size, for names with two lines
    m_nameWrap = wrap;
    if (!m_name) {
        m_name = std::make_shared<Label>("", Label::Style{.align = Label::Align::Center});
        addChild(m_name);
        // refresh() calls showName() again, and this time the label exists, so the rest runs once.
        // `m_name` and `m_nameWrap` must therefore be set before this line.
        return refresh();  // refresh() removes the hero's name from his picture
    }
    Label::Style style = m_name->getStyle();
    // In a cell of size 58, 16 becomes 24 here, which the node's scale brings back to 16.
    style.size = 16 / getScale();  // independent of the size of the cell
    style.width = wrap / getScale();
    style.lineHeight = wrap > 0 ? kLine * style.size : 0;
    m_name->setStyle(style);
    m_name->setString(getItemName());
    constexpr std::string_view kDot = "·";  // the preferred place for a line break
    // The break is added only if the name needs more than one line anyway. It goes after the dot,
    // whose length in bytes is more than 1 in UTF-8.
    if (const size_t dot = getItemName().find(kDot); m_name->getLineCount() > 1 && dot != std::string::npos)
        m_name->setString(std::string(getItemName()).insert(dot + kDot.size(), "\n"));
    // Counted after the possible break, since it can change the number of lines.
    const auto more = static_cast<float>(std::max(m_name->getLineCount() - 1, 0));
    // Moves the centre down by half a line for each further line, so the first line keeps its
    // height. At full size, one line is at -16 and two lines are at -16 - 9.6 = -25.6.
    m_name->setPosition(kSize / 2, -style.size - more * style.lineHeight / 2);
    m_name->setColorId("Q" + std::to_string(getQuality()));
}

float ItemNode::getNameWidth() const { return m_name ? m_name->getContentSize().width * getScale() : 0; }

void ItemNode::setIsShowQualityEffect(bool show) {
    m_isGlowing = show;
    // Removes what was attached to the background, before refresh() passes the background on
    // again, or null if the glow is off.
    m_qualityBg->removeAllChildren();
    refresh();
}

void ItemNode::setSelected(bool selected) {
    // The frame is created at the first selection and then only shown or hidden, so cells that are
    // never selected don't have one.
    if (!m_selected && selected) {
        m_selected = std::make_shared<ThemeBox>(Look::SelectedFrame);
        m_selected->setPosition(kSize / 2, kSize / 2);
        addChild(m_selected);
    }
    if (m_selected) m_selected->setVisible(selected);
}

void ItemNode::setTouchEnable(bool enable) {
    if (!enable) return removeTouch();
    // Reads the id at the time of the call, so the handler stays right after initItem() changes
    // the item.
    explainItem(*this, [this] { return m_id; });
}
