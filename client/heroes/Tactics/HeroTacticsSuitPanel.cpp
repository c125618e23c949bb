/*
 * Takes the cards that a hero wears when the dialog sets up its nodes, and derives both parts of
 * the dialog from that one set: a rich text with the bonuses that are active, and a list with one
 * row per suit. The steps arrive as a flat list and are grouped by suit index, and each group
 * becomes the model of one row. Both parts write attributes through describe, so they share its
 * layout and differ only in colours.
 */
#include <map>
#include <ranges>

#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "NodeUI.h"
#include "Serialize.h"
#include "Tactics/TacticsUtil.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

// The dialog "战法组合": the bonuses of the hero's active suits, and below them all suits with their steps.
class HeroTacticsSuitPanel : public Dialog {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit HeroTacticsSuitPanel(Args args) : m_heroId(args.heroId) { fileName = "GameScene/NodeUI/HeroTacticsSoul"; }

protected:
    void initNode() override;

private:
    const int m_heroId;
};
REGISTER_DIALOG(HeroTacticsSuitPanel, "HeroTactics.HeroTacticsSuitPanel");

using SuitSteps = std::vector<TacticsWorth::SuitStep>;

class HeroTacticsSuitItemView : public NodeUI {
public:
    HeroTacticsSuitItemView() { fileName = "GameScene/NodeUI/HeroTacticsSoulList"; }
    void setModel(const SuitSteps& suit);
};

// Returns a text such as "单体：武力+8    物理攻击+20". `word` and `number` are the colours of names and values.
template <class Attributes>
static std::string describe(int reach, const Attributes& attributes, const std::string& word,
                            const std::string& number) {
    // A colour tag has no closing tag here, so the word colour is set again before each name that
    // follows a value.
    std::string text = "<" + word + ">" + Serialize::text("HeroTactics_reach" + std::to_string(reach)) + "：";
    std::string gap;
    for (const AttrText& attribute : getAttrTexts(attributes, true)) {
        text += gap + "<" + word + ">" + attribute.name + "<" + number + ">" + attribute.value;
        gap = "    ";
    }
    return text;
}

void HeroTacticsSuitPanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_heroId);
    // The dialog closes from the open callback, not in the middle of initNode, and the nodes below
    // stay unfilled.
    if (!hero) return addOpenCallBack([this] { close(); });
    const TacticsWorth::Cards cards = TacticsUtil::getCards(*hero);
    std::string summary;
    for (const auto& [reach, attributes] : TacticsWorth::getActivateAttrs(m_heroId, cards))
        summary += (summary.empty() ? "" : "\n") + describe(reach, attributes, "New5", "New9");
    need<Label>("text1").setRichText(summary);
    need("none").setVisible(summary.empty());

    // The map sorts the suits by index, and push_back keeps the order of the steps within a suit.
    // A group exists only once a step is added, so setModel can rely on suit.front().
    std::map<int, SuitSteps> suits;
    for (const TacticsWorth::SuitStep& step : TacticsWorth::getAllSuits(m_heroId, cards))
        suits[step.config->index].push_back(step);
    // Moving the map into the view lets the view own the groups while the rows are built.
    showRows<HeroTacticsSuitItemView>(need("scrollview"), std::move(suits) | std::views::values);
}

void HeroTacticsSuitItemView::setModel(const SuitSteps& suit) {
    constexpr size_t kLines = 4;
    const TacticsSuitConfig& first = *suit.front().config;
    const bool isActive = std::ranges::any_of(suit, &TacticsWorth::SuitStep::isActivate);
    need<Label>("name").setRichText(
        Serialize::format("HeroTactics_suitName", first.name, HeroUtil::QualityText(first.quality)));
    for (const char* child : {"itemBg", "zhuangtai"}) need(child).setVisible(isActive);
    for (const char* child : {"itemBgwei", "zhuangtaiwei"}) need(child).setVisible(!isActive);
    // A suit with two steps fills text1 and text2 and hides text3 and text4.
    for (size_t i = 0; i < kLines; ++i) {
        auto& line = need<Label>("text" + std::to_string(i + 1));
        line.setVisible(i < suit.size());
        if (i >= suit.size()) continue;
        const auto& [config, arg, isOn] = suit[i];
        // Three cases: an active step has its own colours for names and values; another step of an
        // active suit uses New3 for both; a suit with no active step is all Gray.
        const std::string word = isOn ? "New13" : isActive ? "New3" : "Gray", number = isOn ? "New9" : word;
        line.setRichText("<" + word + ">" + Serialize::format("HeroTactics_step", config->count, config->star) +
                         (arg ? "    " + describe(arg->type, arg->attribute, word, number) : ""));
    }
}
