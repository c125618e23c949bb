/*
 * Lets the player divide a hero's free points among four attributes, take them back, and adjust
 * the recommended split. Taps, sliders and recommend() write only m_pending, from which refresh()
 * derives the display, and confirm() turns this plan into a request. The plan stays until
 * HeroManager reports the result, which reaches onDone() and clears it. HeroSetCollocationPanel
 * works on its own copy of the weights and hands it back through saveHandler.
 */
#include "Growth/AllotAttrPointPanel.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Widgets.h"
#include "shared/battle/AttrType.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(AllotAttrPointPanel, "Hero.AllotAttrPointPanel");
REGISTER_DIALOG(HeroSetCollocationPanel, "Hero.HeroSetCollocationPanel");

namespace {

constexpr int kRows = 4;
// The order is that of AttrSplit. m_pending, the weights, the request targets and the row nodes
// share this index, so they must change together.
constexpr int kAttributes[kRows] = {AttrType::kPower, AttrType::kIntelligence, AttrType::kChiefValue, AttrType::kDfs};

// Rows count from 0 in the code but from 1 in the layout: row 0 is item1.
std::string itemOf(int row) { return "item" + std::to_string(row + 1); }
int sumOf(const AttrSplit& split) { return std::accumulate(split.begin(), split.end(), 0); }

// A hero without a recommendation gets an even split. Its sum of 4 matters, because recommend()
// hands out points in blocks of four.
AttrSplit defaultWeights(int heroId) {
    const auto row = RecommendedValuesConfig::find(heroId);
    return row ? AttrSplit{row->power, row->Intelligence, row->chief, row->resist} : AttrSplit{1, 1, 1, 1};
}

}  // namespace

AllotAttrPointPanel::AllotAttrPointPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/HeroCollocation"; }

const Hero* AllotAttrPointPanel::hero() const { return HeroManager::instance().getHero(m_args.heroId); }

void AllotAttrPointPanel::initNode() {
    // Several functions use hero() without a check, so no handler is attached when the hero is
    // missing. Closing waits for the open callback, as the dialog is still being built.
    if (!hero()) return addOpenCallBack([this] { close(); });
    m_weights = defaultWeights(m_args.heroId);
    for (int row = 0; row < kRows; ++row) {
        const Node& item = need(itemOf(row));
        item.need("jianlight").onTap([this, row] { plan(row, m_pending[static_cast<size_t>(row)] - 1); });
        item.need("addlight").onTap([this, row] { plan(row, m_pending[static_cast<size_t>(row)] + 1); });
        // The returned value puts the knob where plan() allowed it. With 10 free points, 4 of them
        // planned in other rows, a slide to 0.8 asks for 8, gets 6 and returns 0.6.
        item.need<Slider>("slider").setHandler([this, row](float value) {
            // The cast cuts off decimals, so a position meant as 7 of 10 that comes out as 6.9999
            // would otherwise count as 6.
            constexpr float kRounding = 1e-3f;
            const int all = hero()->getLeftAttrPointCount();
            if (all <= 0) return 0.f;
            plan(row, static_cast<int>(value * static_cast<float>(all) + kRounding));
            return static_cast<float>(m_pending[static_cast<size_t>(row)]) / static_cast<float>(all);
        });
    }
    need("recommend").onTap([this] { recommend(); });
    need("sure").onTap([this] { confirm(); });
    need("wash").onTap([this] { wash(); });
    need("setting").onTap([this] {
        // Saved weights take effect at the next recommend(). The current plan stays as it is.
        openDialog<HeroSetCollocationPanel>({.weights = m_weights,
                                             .defaults = defaultWeights(m_args.heroId),
                                             .saveHandler = [this](const AttrSplit& weights) { m_weights = weights; }});
    });
    HelpTips::explainOnTap(need("tips"), Serialize::text("attr_point_help_tips"));
    refresh();
    observe(HeroManager::instance());
}

// The hero's own count doesn't know the plan, so the plan is subtracted here. The result is
// negative if his free points drop below the plan, which is why callers bound it with 0.
int AllotAttrPointPanel::left() const { return hero()->getLeftAttrPointCount() - sumOf(m_pending); }

void AllotAttrPointPanel::plan(int row, int points) {
    int& pending = m_pending[static_cast<size_t>(row)];
    // A row can keep its own points and add the free ones: with 3 planned and 2 free, a wish for 9
    // gives 5. The inner max keeps the upper bound at 0 or more, since std::clamp needs ordered
    // bounds.
    pending = std::clamp(points, 0, std::max(0, pending + left()));
    refresh();
}

void AllotAttrPointPanel::recommend() {
    // Whole blocks of four follow the weights, and the rest goes to the first rows, at most one
    // weight each. For 10 points and weights 2, 1, 1, 0 there are 2 blocks and a rest of 2, which
    // gives 6, 2, 2, 0.
    const int all = hero()->getLeftAttrPointCount(), blocks = all / 4;
    int rest = all % 4;
    // The old plan must go first, because left() would still subtract it below.
    m_pending = {};
    for (size_t row = 0; row < m_weights.size(); ++row) {
        const int more = std::min(rest, m_weights[row]);
        rest -= more;
        // Earlier rows are already in m_pending, so left() caps the total even if the weights add
        // up to more than four.
        m_pending[row] = std::min(blocks * m_weights[row] + more, left());
    }
    refresh();
}

void AllotAttrPointPanel::confirm() {
    if (sumOf(m_pending) <= 0) return;
    AttrSplit targets = m_pending;
    // The request carries totals and not increments: 12 points already given and 3 planned are
    // sent as 15.
    for (size_t row = 0; row < targets.size(); ++row) targets[row] += hero()->getAttrPoint(kAttributes[row]);
    // Set before the request goes out, so that onDone() recognises the answer however soon it
    // comes.
    m_isAsking = true;
    HeroManager::instance().onAddAttrPointRequest(m_args.heroId, targets);
}

void AllotAttrPointPanel::wash() {
    if (hero()->getAllAttrPoint() <= 0) return g_scene->showTipByKey("Allot_nothing");
    // The payment question can outlast this dialog, so the panel is held weakly. Without it the
    // request still goes out and only the flag is skipped.
    const auto ask = [heroId = m_args.heroId, panel = weak_from_this()] {
        if (const auto self = std::static_pointer_cast<AllotAttrPointPanel>(panel.lock())) self->m_isAsking = true;
        HeroManager::instance().onClearAttrPointRequest(heroId);
    };
    const auto isFree = [] { return HeroManager::instance().getLeftAttrPointClearTime() > 0; };
    if (isFree()) return ask();
    GamePlayer::instance().costDiamond({.cost = HeroUtil::kBuyAttrPointCost,
                                        .okHandler = ask,
                                        .title = Serialize::text("Allot_wash"),
                                        .desc = Serialize::text("Allot_wash"),
                                        .check = [=] {  // on a new day, the reset may be free again
                                            if (isFree()) ask();
                                            return !isFree();
                                        }});
}

// HeroManager also calls onAddAttrPoint() after changes of awakening and fates. A tip appears only if this dialog has
// sent a request.
void AllotAttrPointPanel::onDone(int heroId, const char* text) {
    if (heroId != m_args.heroId) return;
    // Reading and clearing in one step gives one tip for each answer. Other updates of this hero
    // leave the plan alone and only redraw.
    if (std::exchange(m_isAsking, false)) {
        m_pending = {};
        g_scene->showTipByKey(text);
    }
    refresh();
}

void AllotAttrPointPanel::refresh() {
    const Hero* shown = hero();
    if (!shown) return;
    const int all = shown->getLeftAttrPointCount(), free = left();
    need<Label>("num").setString(std::to_string(std::max(0, free)));
    need<Label>("num2").setString(std::to_string(shown->getAllAttrPoint() + sumOf(m_pending)));
    for (int row = 0; row < kRows; ++row) {
        const Node& item = need(itemOf(row));
        const int pending = m_pending[static_cast<size_t>(row)];
        item.need<Label>("value1").setString(fmt::format("{:.1f}", shown->getAttr(kAttributes[row]) + pending));
        item.need<Label>("num").setString(fmt::format("+{:.1f}", static_cast<double>(pending)));
        item.need<Label>("num").setColorId(pending > 0 ? "A7" : "Gray");
        item.need("jianlight").setGray(pending <= 0);
        item.need("addlight").setGray(free <= 0);
        // The same scale as in the slider's handler: the share of all unspent points, with 0 where
        // there are none to divide by.
        item.need<Slider>("slider").setValue(all > 0 ? static_cast<float>(pending) / static_cast<float>(all) : 0);
    }

    // The points go into a copy, so the figures below can be read as they would be after
    // confirming, while the hero stays unchanged.
    AttributeHelper planned = shown->getAttribute();
    for (size_t row = 0; row < kRows; ++row) planned.addAttr(kAttributes[row], m_pending[row]);
    const std::pair<const char*, int> figures[] = {{"num8", AttrType::kMaxHp},
                                                   {"num3", AttrType::kPhyAttack},
                                                   {"num4", AttrType::kPhyDefence},
                                                   {"num5", AttrType::kMagicAttack},
                                                   {"num7", AttrType::kMagicDefence}};
    for (const auto& [figure, attrId] : figures) {
        const auto value = static_cast<int64_t>(planned.getAttr(attrId));
        // Both values are cut to whole numbers before subtracting, so the increment fits the
        // figures on screen: from 100.6 to 102.2 shows 102 and +2.
        const int64_t more = value - static_cast<int64_t>(shown->getAttr(attrId));
        auto& increment = need<Label>(std::string(figure) + "_0");
        need<Label>(figure).setString(std::to_string(value));
        increment.setString("+" + std::to_string(more));
        increment.setColorId(more > 0 ? "A7" : "Gray");
    }

    // The primary button is the next useful step: first the recommendation, then the confirmation.
    const bool hasPlan = sumOf(m_pending) > 0;
    need<Button>("sure").setEnabledLook(hasPlan);
    need<Button>("recommend").setKind(hasPlan || all <= 0 ? Button::Kind::Secondary : Button::Kind::Primary);
    // The free resets and the price share one place: the price appears only when no free reset is
    // left.
    const int washes = HeroManager::instance().getLeftAttrPointClearTime();
    need<Label>("freetime").setRichText(Serialize::format("Allot_freeWashes", washes));
    need<Label>("price").setString(std::to_string(HeroUtil::kBuyAttrPointCost));
    need("freetime").setVisible(washes > 0);
    for (const char* child : {"price", "yuanbao"}) need(child).setVisible(washes <= 0);
}

// --- the recommended split

HeroSetCollocationPanel::HeroSetCollocationPanel(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/HeroSetCollocation";
}

void HeroSetCollocationPanel::initNode() {
    for (int row = 0; row < kRows; ++row) {
        need(itemOf(row) + ".jianlight").onTap([this, row] { move(row, -1); });
        need(itemOf(row) + ".addlight").onTap([this, row] { move(row, 1); });
    }
    need("tuijian").onTap([this] {
        m_args.weights = m_args.defaults;
        // The defaults replace the whole split, so points taken from the old one no longer wait to
        // be distributed.
        m_free = 0;
        refresh();
    });
    // Closes without calling saveHandler, so the changes are lost together with this dialog's
    // copy.
    need("quxiao").onTap([this] { close(); });
    need("baocun").onTap([this] {
        if (m_free > 0) return;
        if (m_args.saveHandler) m_args.saveHandler(m_args.weights);
        close();
    });
    refresh();
}

// Points that are taken from a row must be distributed again before the player can save.
void HeroSetCollocationPanel::move(int row, int points) {
    int& weight = m_args.weights[static_cast<size_t>(row)];
    // The sum of the weights and m_free stays the same. From 2, 1, 1, 0, taking one from the first
    // row leaves 1 and m_free = 1. Adding with m_free = 0 is refused.
    if (weight + points < 0 || m_free - points < 0) return;
    weight += points;
    m_free -= points;
    refresh();
}

void HeroSetCollocationPanel::refresh() {
    for (int row = 0; row < kRows; ++row) {
        const int weight = m_args.weights[static_cast<size_t>(row)];
        const Node& item = need(itemOf(row));
        item.need<Label>("changecount").setString(std::to_string(weight));
        item.need("jianlight").setGray(weight <= 0);
        item.need("addlight").setGray(m_free <= 0);
    }
    need<Button>("baocun").setEnabledLook(m_free <= 0);
}
