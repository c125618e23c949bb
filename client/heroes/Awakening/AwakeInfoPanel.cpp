/*
 * Lists the stages of a hero, one AwakeInfoItemView for each table row. The dialog checks the hero
 * and the first stage, then passes the same arguments on to the items, which look the hero up by
 * id themselves. It is filled once on opening and doesn't observe later changes.
 */
#include "Awakening/AwakDisplay.h"
#include "Awakening/StarChart.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "NodeUI.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "shared/heroes/HeroAwak.h"

// A stage in AwakeInfoPanel: its stars, all attributes that it gives, and its special effect.
class AwakeInfoItemView : public NodeUI {
public:
    struct Args {
        int heroId = 0, paragraph = 1;
        bool showAwake = false;
    };
    explicit AwakeInfoItemView(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/WakeInfoList"; }

protected:
    void initNode() override {
        const auto [heroId, stage, showAwake] = m_args;
        const Hero& hero = mustExist(HeroManager::instance().getHero(heroId));
        // Without showAwake, even an awakened stage is drawn as not awakened. This one flag sets
        // the stars, the colour of the attributes and that of the effect.
        const bool isAwakened = showAwake && hero.getAwakeData().isAwakened(stage);
        need<StarChart>("sky.chart").show(stage, StarChart::starsOf(hero, stage, isAwakened));
        // The row is there because the dialog creates items just for stages that it has found.
        need<Label>("name").setString(hero.getAwake().getParagraphInfor(stage)->stage_name);
        showAttributes(need("attrs"), hero.getAwake().getParagraphData(stage), isAwakened ? "New9" : "Gray");
        showAwakeEffect(*this, hero, stage, isAwakened);
    }

private:
    Args m_args;
};

// All stages of a hero's awakening (觉醒) side by side.
class AwakeInfoPanel : public Dialog {
public:
    struct Args {
        int heroId = 0;
        bool showAwake = false;  // shows the awakened stages in another colour
        FIELDS(heroId, showAwake);
    };
    explicit AwakeInfoPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/WakeInfo"; }

protected:
    void initNode() override {
        const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
        if (!hero || !hero->getAwake().getParagraphInfor(1)) return addOpenCallBack([this] { close(); });
        // Ends at the first stage without a row, so the tables decide how many items appear.
        for (int stage = 1; hero->getAwake().getParagraphInfor(stage); ++stage)
            need("stages").addChild(
                create<AwakeInfoItemView>(AwakeInfoItemView::Args{m_args.heroId, stage, m_args.showAwake}));
    }

private:
    Args m_args;
};
REGISTER_DIALOG(AwakeInfoPanel, "Awake.AwakeInfoPanel");
