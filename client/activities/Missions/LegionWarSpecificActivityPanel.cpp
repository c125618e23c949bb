/*
 * Shows a countdown to the end of the legion war and the name of the capital's owner. initNode()
 * draws once and then starts a repeating timer; each refresh() reads both values from their
 * managers again, so no observer is needed.
 */
#include <algorithm>

#include "Dialog.h"
#include "LegionWar/LegionMapManager.h"
#include "Missions/AchieveManager.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "platform/Label.h"

// The dialog 攻占洛阳. It shows the remaining time of a legion war and the current owner of the capital.
class LegionWarSpecificActivityPanel : public Dialog {
public:
    LegionWarSpecificActivityPanel() { fileName = "LegionScene/NodeUI/LegionWarSpecificActivity"; }

private:
    void initNode() override;
    void refresh();
};
REGISTER_DIALOG(LegionWarSpecificActivityPanel, "Achieve.LegionWarSpecificActivityPanel");

void LegionWarSpecificActivityPanel::initNode() {
    refresh();
    setTimer(1, [this] { refresh(); }, "clock", Timer::kForever);
}

void LegionWarSpecificActivityPanel::refresh() {
    constexpr int64_t kMaxHours = 99;  // the layout has two digits for the hours
    need<Label>("text3").setString(
        Serialize::format("achieve_capital_owner", LegionMapManager::instance().getLuoyangOwnerName()));
    const int64_t left = secondsUntil(AchieveManager::instance().getWarTime().end);
    const HourTime time = secondToHour(static_cast<double>(left));
    // Each plate shows one digit, so 123 hours would put "12" on the first plate; the limit makes
    // it 99, while minutes and seconds go on counting. A value of 7 becomes 7 / 10 = 0 and 7 % 10
    // = 7, shown as "07".
    const int64_t values[] = {std::min(time.hours, kMaxHours), time.minutes, static_cast<int64_t>(time.seconds)};
    for (int i = 0; i < 3; ++i) {
        const Node& plates = need("time.item" + std::to_string(i + 1));
        plates.need<Label>("bg1.num").setString(std::to_string(values[i] / 10));
        plates.need<Label>("bg2.num").setString(std::to_string(values[i] % 10));
    }
}
