/*
 * Provides what the tabs of a CultivatePanel share: the test of a price, the comparison of an
 * item's current and next level, and the sound and flash after a success.
 */
#include "Equip/CultivateTab.h"

#include "Bag/DepotManager.h"
#include "Elements/Backgrounds.h"
#include "Elements/Rows.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

RewardList CultivateTab::listOf(const std::map<int, int64_t>& costs) {
    RewardList list;
    for (const auto& [id, count] : costs) list.emplace_back(id, count);
    return list;
}

bool CultivateTab::canPay(const RewardList& costs) {
    for (const RewardItem& cost : costs) {
        // Each entry is compared by itself, so equal ids must be combined first, as they are in
        // the map that listOf() takes. The first entry that falls short ends the test with a tip.
        if (DepotManager::instance().getItemOrResCount(cost.id) >= cost.count) continue;
        tell(Serialize::format("equip_up_lack", ItemUtil::getName(cost.id)));
        return false;
    }
    return true;
}

void CultivateTab::showStep(const Step& step) {
    const bool isTop = step.next == 0;
    need<Shine>("ground").setQuality(step.quality);
    need<Label>("level").setString(Serialize::format("equip_level", step.level));
    need("arrows").setVisible(!isTop);
    need<Button>("ascendbotton").setEnabledLook(!isTop && !step.isLordBelow);
    need<Label>("level2").setString(isTop ? Serialize::text("equip_level_top")
                                          : Serialize::format("equip_level", step.next));
    // The layout sets the number of lines. With lines property1 to property4 and two attributes,
    // the last two are hidden, and the loop ends when property5 isn't found.
    for (size_t i = 0;; ++i) {
        auto* line = find<Growth>("property" + std::to_string(i + 1));
        if (!line) return;
        line->setVisible(i < step.now.size());
        if (i >= step.now.size()) continue;
        line->need<Label>("caption").setString(step.now[i].name);
        // `then` can be shorter than `now`; such a line gets an empty text for the next value.
        line->show(step.now[i].value, i < step.then.size() ? step.then[i].value : "");
    }
}

void CultivateTab::celebrate(const char* effect, size_t rows, float spacing) {
    Audio::playEffect("Recruit_Change.mp3");
    createAttrEffect(find(effect), static_cast<int>(rows), spacing);
}

void CultivateTab::tell(const std::string& text) { g_scene->showTips(text); }
