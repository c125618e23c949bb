/*
 * Sends part of a city's reserve to another city as a march without heroes. refresh() rebuilds the
 * list of destinations and corrects a choice that is no longer possible. The slider, the button
 * for the maximum and refresh() all pass the amount to setHp(), which keeps the labels, the slider
 * and the look of the button in step with it.
 */
#include <algorithm>

#include "Serialize.h"
#include "Stratagems/PlanShopUtil.h"
#include "Util/TimeText.h"
#include "World/WorldCityDialog.h"
#include "platform/Widgets.h"

// Sends reserve soldiers to a neighbouring city that the player owns (调动预备兵).
class TroopHpTransPanel : public WorldCityDialog {
public:
    explicit TroopHpTransPanel(Args args) : WorldCityDialog(args) { fileName = "GameScene/NodeUI/WorldTransfer"; }

protected:
    void initNode() override {
        need<Slider>("hpbg").setHandler([this](float share) {
            // The cast cuts off fractions: half of a reserve of 101 is 50.
            setHp(static_cast<int64_t>(share * static_cast<float>(getMax())));
            return share;
        });
        need("Maxbutton").onTap([this] { setHp(getMax()); });
        need("left").onTap([this] { turn(-1); });
        need("right").onTap([this] { turn(1); });
        need("confirmbutton").onTap([this] { send(); });
        WorldCityDialog::initNode();
    }

    void refresh() override {
        m_towns.clear();
        for (const int id : worldMap().getTargets(m_args.city)) {
            if (worldMap().getCity(id)->isMy()) m_towns.push_back(id);
        }
        // Choose the first neighbour when the dialog opens, and again if the chosen city was lost. The player must then
        // choose the amount again.
        if (std::ranges::count(m_towns, m_to) == 0) {
            m_to = m_towns.empty() ? 0 : m_towns.front();
            m_hp = 0;
        }
        need<Label>("from").setString(city()->getName());
        need<Label>("to").setString(m_to == 0 ? Serialize::text("World_noTransfer") : WorldCity::getNameOf(m_to));
        for (const char* arrow : {"left", "right"}) need(arrow).setVisible(m_towns.size() > 1);
        need<Label>("time").setString(formatTime("H:M:S", WorldRules::marchTime(true)));
        // The reserve may have shrunk since the player chose. If he chose 500 and 300 are left,
        // the amount becomes 300.
        setHp(std::min(m_hp, getMax()));
    }

private:
    int64_t getMax() const { return city() ? static_cast<int64_t>(city()->getReserveHp()) : 0; }
    void setHp(int64_t hp) {
        m_hp = hp;
        const int64_t max = getMax();
        need<Label>("amount").setString(std::to_string(hp) + "/" + std::to_string(max));
        need<Label>("food").setString(std::to_string(WorldRules::marchFood(hp)));
        // An empty reserve puts the slider at 0 and avoids a division by zero.
        need<Slider>("hpbg").setValue(max > 0 ? static_cast<float>(hp) / static_cast<float>(max) : 0);
        need<Button>("confirmbutton").setEnabledLook(hp > 0 && !m_towns.empty());
    }
    void turn(int step) {
        if (m_towns.empty()) return;
        const auto index = static_cast<size_t>(std::ranges::find(m_towns, m_to) - m_towns.begin());
        // Adding the size keeps the sum from ending below zero. With three towns, a step of -1
        // from index 0 gives (0 + 3 - 1) % 3 = 2, the last town. The cast of -1 wraps around, but
        // unsigned addition cancels that.
        m_to = m_towns[(index + m_towns.size() + static_cast<size_t>(step)) % m_towns.size()];
        refresh();
    }
    void send() {
        if (m_towns.empty()) return g_scene->showTipByKey("World_noTransfer");
        if (m_hp <= 0) return g_scene->showTipByKey("World_noReserve");
        // If this returns true, nothing is sent and the dialog stays open with the chosen amount.
        if (PlanShopUtil::needUsePlan(JiCeType::kWuGuFengDeng, WorldRules::marchFood(m_hp))) return;
        worldMap().onMarchRequest(m_args.city, m_to, {}, m_hp);
        close();
    }

    int64_t m_hp = 0;
    std::vector<int> m_towns;
    int m_to = 0;
};
REGISTER_DIALOG(TroopHpTransPanel, "World.TroopHpTransPanel");
