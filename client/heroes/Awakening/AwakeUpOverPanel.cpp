/*
 * Shows what the awakening of a stage has brought: its stars lit, its attributes before and after,
 * and its special effect. All of it is worked out from the tables when the dialog opens. Closing
 * it may bring up one more tip, about the level needed to go on.
 */
#include "Awakening/AwakDisplay.h"
#include "Awakening/StarChart.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "UI/ViewUtil.h"
#include "Util/FindIn.h"
#include "Util/TableAdd.h"
#include "platform/Label.h"
#include "shared/heroes/HeroAwak.h"

// Opens after the awakening of a stage, and compares the attributes before and after.
class AwakeUpOverPanel : public Dialog {
public:
    struct Args {
        int heroId = 0, paragraph = 1;
        FIELDS(heroId, paragraph);
    };
    explicit AwakeUpOverPanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/WakeUpOver";
        isQuickExit = true;
        isAnnouncement = true;
    }

protected:
    void initNode() override;

private:
    Args m_args;
};
REGISTER_DIALOG(AwakeUpOverPanel, "Awake.AwakeUpOverPanel");

void AwakeUpOverPanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    if (!hero || !hero->getAwake().getParagraphInfor(m_args.paragraph)) return addOpenCallBack([this] { close(); });
    need<StarChart>("chart").show(m_args.paragraph, StarChart::starsOf(*hero, m_args.paragraph, true));
    need<Label>("stage").setString(hero->getAwake().getParagraphInfor(m_args.paragraph)->stage_name);
    // The stage with every star at its highest level but without the awakening bonus, so the
    // difference to `after` is the awakening alone.
    AttributeMap before = hero->getAwake().getParagraphFullAttr(m_args.paragraph);
    AttributeMap after = hero->getAwake().getParagraphData(m_args.paragraph);
    // The factor 0 adds keys without changing amounts: {1: 10} against {1: 15, 2: 5} becomes {1:
    // 10, 2: 0}.
    tableAdd(before, after, 0);  // makes both lists contain the same attributes
    tableAdd(after, before, 0);
    showAttributes(need("before"), before);
    showAttributes(need("after"), after, "A2");
    showAwakeEffect(*m_csNode, *hero, m_args.paragraph, true);
    ViewUtil::blinkView(need("hint"), true);
    need("ground").onTap([this] { close(); });
    // Captures the id and looks the hero up again, so the tip goes by his level and stage at the
    // time of closing.
    addCloseCallback([heroId = m_args.heroId](Dialog&) {
        const Hero& shown = mustExist(HeroManager::instance().getHero(heroId));
        const std::string limit = getParagraphUnlockLimit(shown, shown.getAwakeData().level);
        if (!limit.empty()) g_scene->showTips(limit);
    });
}
