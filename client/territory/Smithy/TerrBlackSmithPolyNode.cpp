/*
 * Calculates the time and the outcome chances of a fusion from the books' quality and the fortune.
 * The preview merges the weights of the quality's InosculateSkillConfig row with those of the
 * matching LuckyConfig row and turns the sums into percentages.
 */
#include "Smithy/TerrBlackSmithPolyNode.h"

#include <fmt/format.h>

#include <numeric>

TerrBlackSmithPolyNode::TerrBlackSmithPolyNode(NodeUI& page)
    : TerrBlackSmithJobNode(page, TerrBuildingTieJiangPu::get().getPolyInfo(), "Smith_fusion_", kMaterials) {}

int TerrBlackSmithPolyNode::getTotalTime(int quality) const {
    const auto rule = InosculateSkillConfig::of(quality);
    return rule ? rule->time : 0;
}

TerrBlackSmithPolyNode::Preview TerrBlackSmithPolyNode::getPreview(int quality) const {
    const auto rule = InosculateSkillConfig::of(quality);
    if (!rule) return {};
    // A running job uses the fortune that the smithy had at its start. A new job would use the current fortune.
    const TerrBlackSmithPolyInfo& job = m_build.getPolyInfo();
    const int begun = job.isFree() ? 0 : job.getMixSkillFortuneValue();
    const LuckyConfig& luck = LuckyConfig::of(begun > 0 ? begun : m_build.getFortune());
    const auto percentsOf = [](const WeightPairs& own, const WeightPairs& lucky) {
        std::map<int, double> weights;
        for (const WeightPairs* list : {&own, &lucky}) {
            // Weights of the same kind add up. With {1: 30, 2: 50} and {2: 20} the sum is 100, so
            // kind 1 gets 30.00% and kind 2 gets 70.00%.
            for (const auto& [kind, weight] : *list) weights[kind] += weight;
        }
        const double sum = std::accumulate(weights.begin(), weights.end(), 0.,
                                           [](double total, const auto& entry) { return total + entry.second; });
        std::vector<Outcome> outcomes;
        for (const auto& [kind, weight] : weights) {
            const auto row = PreviewRewardConfig::find(kind);
            // Kinds without a preview item are hidden but still count in the sum, so the visible
            // percentages can total less than 100.
            if (row && row->preview > 0 && weight > 0)
                outcomes.push_back({row->preview, fmt::format("{:.2f}%", 100 * weight / sum)});
        }
        return outcomes;
    };
    const auto extras = percentsOf(rule->particular, luck.arise_particular);
    // The map is sorted by kind, so back() is the extra outcome with the highest kind that can be
    // shown.
    return {percentsOf(rule->weight, luck.arise_weight), extras.empty() ? Outcome() : extras.back()};
}
