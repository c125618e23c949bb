/*
 * Shows the training points of a troop and sends requests to train it. After a tap, train() checks
 * the barracks and the price and leaves the change to HeroManager. When the answer arrives,
 * onTrainSoilder() either closes the dialog or lets showPoints() compare the new points with
 * m_points, the ones shown before.
 */
#include "Buildings/TerrBuild.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Troops/TroopPanel.h"
#include "Troops/TroopStand.h"
#include "UI/HelpTips.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

// The dialog "兵种培养". It trains a troop once or several times per tap. It closes when the points of the phase are
// complete.
class SoilderTrainPanel : public TroopPanel {
public:
    explicit SoilderTrainPanel(const Args& args) : TroopPanel(args, "GameScene/NodeUI/HeroArmsCulture") {}
    void onTrainSoilder(int heroId, int type) override;

protected:
    void initTroop() override;
    void refresh() override;

private:
    void showPoints();
    void train(bool isMany);
    std::array<int, 4> m_points{};  // the points that the dialog shows
};
REGISTER_DIALOG(SoilderTrainPanel, "Hero.SoilderTrainPanel");

void SoilderTrainPanel::initTroop() {
    // Has to come before showPoints(). Otherwise all existing points would appear as a gain when
    // the dialog opens.
    m_points = troop().getAttrPoint();
    need("cost.culture").onTap([this] { train(false); });
    need("cost.culture").countEachClick();
    need("cost.cultureAll").onTap([this] { train(true); });
    HelpTips::explainOnTap(need("help"), Serialize::text("soiler_train_help_tips"));
    need<TroopStand>("men").showDrill(
        {.type = m_args.type, .tones = TroopStand::tonesOf(hero()), .standard = Text::getChar(hero().getName(), 1)});
    showPoints();
}

void SoilderTrainPanel::refresh() {
    need<Label>("name").setString(troop().getName());
    need<Label>("desc").setString(troop().getDesc());
    need("cost").setVisible(!troop().isFull());
    need("full").setVisible(troop().isFull());
    showCosts(need("cost"), troop().getTrainCost());
}

// New points are highlighted for a moment.
void SoilderTrainPanel::showPoints() {
    constexpr float kGolden = 0.6f;
    const std::array<int, 4>& points = troop().getAttrPoint();
    const std::vector<int>& max = troop().getConfig().arms_progress;
    // The lower limit of 1 avoids a division by zero for an attribute with a maximum of 0. 30 of
    // 120 points give 25 percent.
    const auto percentOf = [&](int count, size_t i) { return 100.f * float(count) / float(std::max(1, max.at(i))); };
    for (size_t i = 0; i < points.size(); ++i) {
        const Node& row = need("stat" + std::to_string(i + 1));
        // The bar stays at the old value and marks the new one as planned. From 10 to 13 points,
        // the gain is "+3".
        const int gain = points[i] - m_points[i];
        row.need<ProgressBar>("bar").setPercent(percentOf(m_points[i], i));
        row.need<ProgressBar>("bar").setPlanned(percentOf(points[i], i));
        row.need<Label>("value").setString(std::to_string(points[i]) + "/" + std::to_string(max.at(i)));
        row.need<Label>("value").setColorId(gain > 0 ? "A2" : "A0");
        row.need<Label>("gain").setString(gain > 0 ? "+" + std::to_string(gain) : "");
    }
    // m_points takes the new values at once, so the delayed call finds a gain of 0, draws the
    // plain state and sets no further timer. A second training within this time shows only its own
    // gain.
    if (std::exchange(m_points, points) != points) setTimer(kGolden, [this] { showPoints(); }, "gain");
}

void SoilderTrainPanel::onTrainSoilder(int heroId, int type) {
    // Answers about another hero or troop type are ignored.
    if (!isAbout(heroId, type)) return;
    g_scene->showTipByKey("Troops_trained");
    if (troop().isToMaxAttrPoint())
        close();
    else
        showPoints();
}

void SoilderTrainPanel::train(bool isMany) {
    const TerrBuild* barracks = troop().getAssociatedBuild();
    // The barracks are tested before the price, so a player who lacks both is told about the
    // barracks.
    if (!barracks || barracks->getLevel() == 0) return g_scene->showTipByKey("Troops_noBarracks");
    const int times = isMany ? troop().getMultiTrainTime() : 1;
    RewardList costs = troop().getTrainCost();
    // getTrainCost() is the price of one training. Three trainings at 50 need 150, and the whole
    // sum has to be there before a request is sent.
    for (RewardItem& cost : costs) cost.count *= times;
    if (!canPay(costs, "Troops_lacks")) return;
    if (isMany)
        HeroManager::instance().onMultiTrainSoilderRequest(hero().getUid(), m_args.type, times);
    else
        HeroManager::instance().onTrainSoilderRequest(hero().getUid(), m_args.type);
}
