/*
 * Answers questions about offices, prison cells and prices from the config tables, mostly without
 * state of its own: the object keeps only the id of one office, which rowOf() puts in place of
 * kOwn. Getters for names, texts and wages all go through rowOf(), so an unknown office gives
 * empty values. The prices for a new country name and for a beating also need the counters of
 * OfficialManager, while getDemiseCost() gets its counter from the caller. The refresh methods put
 * the same data into nodes that the caller owns.
 */
#include "Offices/GameOfficialPosition.h"

#include <algorithm>

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Metadatas/Table.h"
#include "Offices/OfficialManager.h"
#include "platform/Label.h"
#include "platform/Random.h"
#include "platform/ScrollView.h"
#include "shared/legion/FamilyPowerConfig.h"

REGISTER_TABLE(OfficialPositionConfig);
REGISTER_TABLE(PrisonConfig);
REGISTER_TABLE(BubbleConfig);
REGISTER_TABLE(CountryNameConfig);
REGISTER_TABLE(HitPrisonerConfig);
REGISTER_TABLE(TreasureConfig);

// The getters return references into the row. The static empty row therefore stands in for an
// unknown office, since a local one would be gone when the caller reads it.
const OfficialPositionConfig& GameOfficialPosition::rowOf(int office) const {
    static const OfficialPositionConfig none;
    const auto row = OfficialPositionConfig::find(office == kOwn ? m_id : office);
    return row ? *row : none;
}

// Takes the item ids and drops the counts.
std::vector<int> GameOfficialPosition::getEmperorAward() const {
    std::vector<int> items;
    if (m_id != OfficialType::kEmperor) return items;
    for (const auto& [item, count] : rowOf(kOwn).emperor_award) items.push_back(item);
    return items;
}

// `times` counts down while the rows go from the first new name to the last, so the index runs
// backwards. With 3 rows, 3 names left give rows[0] and 1 left gives rows[2]. With 0 left, or more
// than there are rows, the price is 0, and `times` is passed on unchanged.
GameOfficialPosition::CountryCost GameOfficialPosition::getCouuntryCost() const {
    const int times = OfficialManager::instance().getCountryInfor().contry_code_info().times();
    const auto& rows = CountryNameConfig::rows();
    const int count = static_cast<int>(rows.size());
    return {times >= 1 && times <= count ? rows[count - times].cost : 0, times};
}

GameOfficialPosition::HitCost GameOfficialPosition::getHitCost() const {
    const int next = OfficialManager::instance().getHitCount() + 1;
    const auto& rows = HitPrisonerConfig::rows();
    const int free = HitPrisonerConfig::freeTimes();
    // Takes the first row whose upper bound reaches the next beating, so the rows must be sorted
    // by that bound. With the bounds 1, 3 and 5, the fourth beating gets the third row; the sixth
    // finds none and is refused as limited.
    const auto row = std::ranges::find_if(rows, [next](const auto& entry) { return next <= entry.times.second; });
    return row == rows.end() ? HitCost{0, true, free} : HitCost{row->price, false, free};
}

// Counts backwards like getCouuntryCost(): with 3 prices and 2 handovers left, the price is
// prices[1]. A price of 0 also stands for a `times` out of range and for a player who isn't
// emperor.
int GameOfficialPosition::getDemiseCost(int times) const {
    if (m_id != OfficialType::kEmperor) return 0;
    const auto& prices = rowOf(kOwn).demise_cost;
    const int count = static_cast<int>(prices.size());
    return times >= 1 && times <= count ? prices[count - times] : 0;
}

std::string GameOfficialPosition::getBubbleDesc(int bubble) {
    const auto row = BubbleConfig::find(bubble);
    return row ? row->desc : "";
}

std::string GameOfficialPosition::getRandTalk(const std::vector<int>& bubbles) {
    return bubbles.empty() ? "" : getBubbleDesc(randomOf(bubbles));
}

std::vector<int> GameOfficialPosition::getPrisonTalks(int cell) {
    const auto row = PrisonConfig::find(cell);
    return row ? row->talk : std::vector<int>();
}

std::vector<std::vector<int>> GameOfficialPosition::getWorshipTalkWithOfficial(int office) {
    std::vector<std::vector<int>> talks;
    if (const auto row = OfficialPositionConfig::find(office)) talks = row->worship_bubble;
    // Callers use the first element without a check, and for the emperor also the second one.
    talks.resize(std::max<size_t>(talks.size(), office == OfficialType::kEmperor ? 2 : 1));
    return talks;
}

std::string GameOfficialPosition::getFamilyTitel(int post) {
    const auto row = FamilyPowerConfig::find(post);
    return row ? row->title : "";
}

std::string GameOfficialPosition::getPrisonDesc(int cell) {
    const auto row = PrisonConfig::find(cell);
    return row ? row->debuff_desc : "";
}

// The map sorts the offices by `sort`. Two rows with the same value would share one entry, and the
// later row would win.
std::map<int, int> GameOfficialPosition::getOfficialIds() {
    std::map<int, int> offices;
    for (const auto& row : OfficialPositionConfig::rows()) offices[row.sort] = row.id;
    return offices;
}

void GameOfficialPosition::refreshOfficialPawerAttr(Node& holder, int office, bool isNamed) const {
    constexpr int kSlots = 3;
    static const std::vector<std::pair<int, int64_t>> nothing;
    const auto& wages = office == OfficialType::kNone ? nothing : getWage(office);
    for (int i = 0; i < kSlots; ++i) {
        Node& slot = holder.need("item" + std::to_string(i + 1));
        const bool isPaid = i < static_cast<int>(wages.size());
        // Set in both directions, because the same slots are used again for another office with
        // more or fewer wages. With two wages, item3 is hidden; a fourth wage isn't shown.
        slot.setVisible(isPaid);
        if (!isPaid) continue;
        ItemNode& cell = creatItemNode(slot, wages[i]);
        cell.setCellSize(slot.getContentSize().height);
        if (isNamed) cell.showName(slot.getContentSize().width);
    }
}

// Like resetScoolSize(), but with a smaller text and without margins.
static void showLines(ScrollView& view, const std::string& richText) {
    const float width = view.getContentSize().width;
    auto text = std::make_shared<Label>(std::string(), Label::Style{.size = 16, .width = width, .lineHeight = 24});
    text->setRichText(richText);
    text->setAnchorPoint({0, 0});
    auto page = std::make_shared<Node>();
    // The height of the page comes from the text, so the rich text must be set before this line.
    page->setContentSize({width, text->getContentSize().height});
    page->addChild(text);
    view.clear();
    view.pushNode(page);
    view.scrollToTop();
}

void GameOfficialPosition::refreshOfficialRewards(ScrollView& view, int office) const {
    showLines(view, getPowerDesc(office));
}

void GameOfficialPosition::refreshPrisonRewards(ScrollView& view, int cell) { showLines(view, getPrisonDesc(cell)); }
