/*
 * Offers the awakening of a stage, sends the request and plays the scene that follows. awake()
 * checks the price and asks HeroManager; the answer arrives in onGetAwake, which redraws the
 * dialog as done, reveals the hero's card and at the end opens the comparison. The dialog has to
 * stay open for this long, since the animation runs on its own nodes.
 */
#include <nlohmann/json.hpp>

#include "Awakening/AwakDisplay.h"
#include "Awakening/StarChart.h"
#include "Dialog.h"
#include "Growth/PieceExchangePanel.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroAwak.h"

// The bonuses and the price for the awakening of a stage. After the awakening, the hero's card appears, and then
// AwakeUpOverPanel.
class AwakeUpPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0, paragraphSelect = 1;
        FIELDS(heroId, paragraphSelect);
    };
    explicit AwakeUpPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/WakeUp"; }
    void onGetAwake() override;

protected:
    void initNode() override;

private:
    const Hero& hero() const { return mustExist(HeroManager::instance().getHero(m_args.heroId)); }
    void refresh();
    void awake();

    Args m_args;
};
REGISTER_DIALOG(AwakeUpPanel, "Awake.AwakeUpPanel");

void AwakeUpPanel::initNode() {
    const Hero* shown = HeroManager::instance().getHero(m_args.heroId);
    const auto stage = shown ? shown->getAwake().getParagraphInfor(m_args.paragraphSelect) : nullptr;
    if (!stage) return addOpenCallBack([this] { close(); });
    need<Label>("title").setString(stage->stage_name);
    // Lights all stars whatever the hero's record says, since a stage is complete when it comes to
    // its awakening.
    need<StarChart>("sky.chart").show(stage->stage, StarChart::starsOf(*shown, stage->stage, true));
    showCosts(need("costs"), rewardsOf(stage->need_item));
    need("exchange").onTap([this] { PieceExchangePanel::openFor(hero()); });
    need("awake").onTap([this] { awake(); });
    observe(HeroManager::instance());
    refresh();
}

void AwakeUpPanel::refresh() {
    const int stage = m_args.paragraphSelect;
    const bool isAwakened = hero().getAwakeData().isAwakened(stage);
    const AttributeMap after = hero().getAwake().getParagraphData(stage);
    // Once the stage is awakened the old values no longer apply, so the left list shows the
    // present ones, and the right one is hidden below.
    showAttributes(need("before.attrs"), isAwakened ? after : hero().getAwake().getParagraphFullAttr(stage));
    showAttributes(need("after.attrs"), after, "G2");
    showAwakeEffect(*m_csNode, hero(), stage, isAwakened);
    for (const char* child : {"after", "arrow", "costs", "exchange", "awake"}) need(child).setVisible(!isAwakened);
    need("done").setVisible(isAwakened);
}

void AwakeUpPanel::awake() {
    const AwakeConfig& stage = *hero().getAwake().getParagraphInfor(m_args.paragraphSelect);
    // The request names the hero but not the stage. The price is checked first, so nothing is sent
    // when items are lacking.
    if (canPay(rewardsOf(stage.need_item), "Awake_lack")) HeroManager::instance().onGetAwakeRequest(hero().getUid());
}

void AwakeUpPanel::onGetAwake() {
    // Comes first so that the dialog beneath already shows the awakened stage when the layer
    // disappears.
    refresh();
    Node &layer = need("reveal"), &card = layer.need("card");
    const Vec middle{layer.getContentSize().width / 2, layer.getContentSize().height / 2};
    layer.setVisible(true);
    layer.onTap([] {});  // touches can't interrupt the animation
    showHeroCard(card, hero());
    // The card starts tiny and grows to full size in 0.2 seconds.
    card.setScale(0.06f);
    playEffect(layer, "JueXing1", middle);
    // The steps run one after another: 0.2 seconds of growing, 1.5 of waiting and 1 of fading, so
    // the next dialog opens after about 2.7 seconds.
    card.runAction(sequence(scaleTo(0.2f, 1), call([&layer, middle] { playEffect(layer, "JueXing2", middle); }),
                            delay(1.5f), fadeOut(1), call([this, &layer] {
                                // The layer takes all touches while it is visible, so it has to be
                                // hidden again or the dialog would stay blocked.
                                layer.setVisible(false);
                                g_scene->openDialog("AwakeUpOverPanel",
                                                    {{"heroId", m_args.heroId}, {"paragraph", m_args.paragraphSelect}});
                            })));
}
