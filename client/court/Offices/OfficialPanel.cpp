/*
 * Draws the court's main view from OfficialManager and leads from there to the dialogs for each
 * action. It first shows the stored data, then requests fresh ones and redraws on official_change.
 * gates() works out the texts and states of the six buttons, refresh() puts them on the nodes, and
 * open() handles the taps. All three rely on the same order of buttons, so a change of order must
 * be made in each of them.
 */
#include "Dialog.h"
#include "Offices/Courtier.h"
#include "Offices/OfficialManager.h"
#include "Palace/RescuePalaceManager.h"
#include "Serialize.h"
#include "WarWeek/RulesPanel.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

// The main dialog of the court (皇宫). It shows the emperor and six large buttons. Each of these buttons has a short
// text, for example how many actions are left today.
class OfficialPanel : public Dialog {
public:
    OfficialPanel() {
        fileName = "MenuScene/NodeUI/OfficialPalace";
        maskOpacity = 255;
    }

protected:
    void initNode() override;

private:
    struct Gate {
        std::string left;
        bool isOpen = false;  // the salary, a bow or a free beating is available
    };
    static std::vector<Gate> gates();
    void refresh();
    static void open(int gate);
};
REGISTER_DIALOG(OfficialPanel, "Official.OfficialPanel");

void OfficialPanel::initNode() {
    // The number is captured by value, because the taps come long after the loop has ended.
    for (int i = 1; i <= 6; ++i) need("item" + std::to_string(i)).onTap([i] { open(i); });
    introduceEmperor(need("emperor"));
    need("huangdi.huangdi").onTap([] { g_scene->openDialog<RulesPanel>({.rulesType = RulesType::kKing}); });
    need("juntuan.juntuan").onTap([] { g_scene->openDialog<RulesPanel>({.rulesType = RulesType::kLegion}); });
    need("palace.door").onTap([] { g_scene->openDialog("Palace.PalacePanel"); });
    // Listening starts before the request is sent, so that its reply leads to a redraw.
    listen(official_change, &OfficialPanel::refresh);
    refresh();
    OfficialManager::instance().onGetOfficialInfoRequest();
    RescuePalaceManager::instance().onRescuePalaceInfoRequest();  // updates the red dot on the button of the palace
}

// Expects a number from 1 to 6; the prison is the default case. The throne is checked at the
// moment of the tap, so the first button reacts for other players too, with a tip.
void OfficialPanel::open(int gate) {
    switch (gate) {
        case 1:
            if (OfficialManager::instance().myIsEmperor())
                g_scene->openDialog("Official.OfficialEdictPanel", {{"types", "kcreate"}});
            else
                g_scene->showTipByKey("Official_TipStr_9");
            break;
        case 2: g_scene->openDialog("Official.OfficialSalaryPanel"); break;
        case 3: g_scene->openDialog("Official.OfficialWorshipPanel"); break;
        case 4: g_scene->openDialog("Official.OfficialConferPanel"); break;
        case 5:
            g_scene->openDialog("Official.OfficialAwardPanel",
                                {{"types", static_cast<int>(OfficialSearchType::kGift)}});
            break;
        default: g_scene->openDialog("Official.OfficialPrisonPanel");
    }
}

std::vector<OfficialPanel::Gate> OfficialPanel::gates() {
    const OfficialManager& court = OfficialManager::instance();
    int vacant = 0;
    // An office that the server hasn't sent has no holder either and counts as vacant. Before the
    // first reply all configured offices are therefore vacant.
    for (const auto& office : OfficialPositionConfig::rows()) vacant += court.isHaveKing(office.id) ? 0 : 1;
    const auto& gifts = court.getGiftList();
    // getWorkTimes() can be above 0 without an emperor, when bows before a prince are left. The
    // check makes the button show none in that case.
    const int bows = court.isCanWork() ? court.getWorkTimes() : 0;
    const bool canHit = court.isHitWaiting();
    // The position in this list is the number of the button, starting at 1. Entries without a
    // second value keep isOpen false, so the edict, the offices and the gifts are never
    // highlighted.
    return {
        {court.myIsEmperor() ? Serialize::format("Official_names", court.getCountryInfor().contry_code_info().times())
                             : Serialize::text("Official_emperorOnly")},
        {Serialize::text(court.isCanSalary() ? "Official_salaryOpen"
                         : court.myIsEmpty() ? "Official_noOffice"
                                             : "Official_SalaryPanel_3"),
         court.isCanSalary()},
        {bows ? Serialize::format("Official_left", bows) : Serialize::text("Official_noBows"), bows > 0},
        {vacant ? Serialize::format("Official_vacant", vacant) : Serialize::text("Official_noVacant")},
        {gifts.empty() ? Serialize::text("Official_giftsGone") : Serialize::format("Official_gifts", gifts[0].num())},
        {canHit                 ? Serialize::format("Official_left", court.getLeftHits())
         : court.isHavePrison() ? Serialize::text("Official_noHits")
                                : Serialize::text("Official_noPrisoners"),
         canHit},
    };
}

void OfficialPanel::refresh() {
    const OfficialManager& court = OfficialManager::instance();
    const auto& emperor = court.getCountryInfor();
    const bool isHeld = court.isHaveEmperor();
    // Drawn again on each change, because the emperor may be a different one.
    need<Sprite>("emperor").setTexture(
        officialPicture(emperor.name(), OfficialType::kEmperor, need("emperor").getContentSize()));
    // A vacant throne gets a substitute text instead of an empty name.
    need<Label>("reigns.name").setString(isHeld ? emperor.name() : Serialize::text("Official_AwardPane_4_c"));
    need<Label>("reigns.family").setString(emperor.group_name());
    constexpr float kWidest = 300;
    fitPlate(need("reigns"), kWidest);
    for (const char* banner : {"country1", "country2"}) need<Label>(banner).setString(court.getCountryName());

    bool isNext = true;  // true until a button has an available action; only the first such button is highlighted
    int number = 0;
    for (const Gate& gate : gates()) {
        Node& item = need("item" + std::to_string(++number));
        // The lock is only a look. The button stays tappable, and open() then explains why it
        // can't be used.
        const bool isLocked = number == 1 && !court.myIsEmperor();
        // The exchange uses up isNext at the first open gate. If the salary is collected but a bow
        // and a beating are left, button 3 is highlighted and button 6 is not.
        const bool isNow = gate.isOpen && std::exchange(isNext, false);
        isNext = isNext && !gate.isOpen;
        item.need<ThemeBox>("foot").setLook(isNow ? Look::ButtonPrimary : Look::Card);
        item.need<Label>("title").setColorId(isLocked ? "Gray" : "A0");
        auto& left = item.need<Label>("left");
        left.setString(gate.left);
        // The text color still marks each open gate, including those that don't get the highlight.
        left.setColorId(isLocked ? "Gray" : gate.isOpen ? "A2" : "New3");
        // Set in both directions, so the lock disappears if the player becomes emperor while the
        // dialog is open.
        for (const char* name : {"lock", "shade"}) item.need(name).setVisible(isLocked);
    }
}
