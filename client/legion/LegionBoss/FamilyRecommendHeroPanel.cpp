/*
 * Fills a dialog with the special text of a stage and a card for each recommended hero. Everything
 * comes from the config tables by stage id, without a request to the server. An unknown stage
 * leaves the layout unfilled.
 */
#include "Dialog.h"
#include "LineUp/ArenaHeroView.h"
#include "platform/Label.h"
#include "shared/heroes/HeroTables.h"
#include "shared/legion/LegionBossTables.h"

namespace {

// The heroes who are recommended for a fight against the legion boss or one of his vanguards.
class FamilyRecommendHeroPanel : public Dialog {
public:
    struct Args {
        int stageId = 1;
        FIELDS(stageId);
    };
    explicit FamilyRecommendHeroPanel(Args args) : m_stageId(args.stageId) {
        fileName = "MenuScene/NodeUI/FamilyRecommendHero";
        isQuickExit = true;
    }

protected:
    void initNode() override {
        const auto stage = LegionStageConfig::find(m_stageId);
        if (!stage) return;
        need<Label>("features").setString(stage->special_text);
        for (size_t i = 0; i < stage->recommend.size(); ++i) {
            Node* place = find("hero" + std::to_string(i + 1));
            const auto hero = HeroConfig::find(stage->recommend[i]);
            // Skips just this entry; later heroes keep their own places. recommend[2] goes to
            // "hero3" even if recommend[1] is unknown.
            if (!place || !hero) continue;
            // The table names only heroes, so level and star are set to 1.
            place->need("card")
                .add(create<ArenaHeroView>(ArenaHeroView::Info{.level = 1, .star = 1, .heroId = hero->id}))
                .setPlacement({});
        }
    }

private:
    const int m_stageId;
};
REGISTER_DIALOG(FamilyRecommendHeroPanel, "Family.FamilyRecommendHeroPanel");

}  // namespace
