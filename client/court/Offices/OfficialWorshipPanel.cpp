/*
 * Lets the player bow before three lords, each with a slot of plate, figure, talk and button. The
 * slot index ties these together: kOffices gives the office, and the node names use the index plus
 * one. A tap shows the talk and the bow at once and then sends the request. When the manager
 * reports back, refresh works out anew which bows are possible.
 */
#include <array>

#include "Dialog.h"
#include "Looks/PlayerPictures.h"
#include "Offices/CourtTalk.h"
#include "Offices/Courtier.h"
#include "Offices/OfficialManager.h"
#include "Serialize.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

// The dialog in which players bow (朝拜) before the emperor and the two princes. Each bow brings a reward.
class OfficialWorshipPanel : public Dialog, public OfficialObserver {
public:
    OfficialWorshipPanel() {
        fileName = "MenuScene/NodeUI/OfficialPilgrimageEmperor";
        maskOpacity = 255;
    }

    void onGetReward(OfficialSearchType) override { refresh(); }
    void onGetOfficialInfo() override { refresh(); }

protected:
    void initNode() override;

private:
    // The order matters: worship and refresh treat slot 0 as the emperor, and the figure names in
    // refresh follow the same order.
    static constexpr std::array kOffices{OfficialType::kEmperor, OfficialType::kWuWang, OfficialType::kWenWang};
    void worship(size_t slot);
    void bow();
    void refresh();

    const bool m_isEmperorAnimated = Files::exists("figures/HuangDi.json");  // otherwise he is a drawn figure
    std::vector<CourtTalk> m_talks;
};
REGISTER_DIALOG(OfficialWorshipPanel, "Official.OfficialWorshipPanel");

void OfficialWorshipPanel::initNode() {
    for (size_t i = 0; i < kOffices.size(); ++i) {
        const std::string slot = std::to_string(i + 1);
        m_talks.emplace_back(need("talk" + slot));
        need("button" + slot).onTap([this, i] { worship(i); });
    }
    if (m_isEmperorAnimated) {
        constexpr float kScale = 0.75f;
        Node& place = need("huangdianim");
        auto& emperor = place.add(std::make_shared<Skeleton>("HuangDi"));
        emperor.setPosition(place.getContentSize().width / 2, 0);
        emperor.setScale(kScale);
        emperor.play("animation", true);
    }
    observe(OfficialManager::instance());
    refresh();
    // Said here and not in refresh, so the emperor greets once per opening and not after each bow.
    if (OfficialManager::instance().isHaveEmperor())
        m_talks[0].say(GameOfficialPosition::getRandTalk(GameOfficialPosition::getWorshipTalkWithOfficial()[0]));
}

void OfficialWorshipPanel::worship(size_t slot) {
    OfficialManager& court = OfficialManager::instance();
    const int office = kOffices[slot];
    // A refused tap has two possible reasons, a vacant office or a lord before whom no bow is
    // possible now, and each has its own tip.
    if (!court.isCanWork(office))
        return void(
            g_scene->showTips(Serialize::text(court.isHaveKing(office) ? "Official_noBows" : "Official_nobody")));
    const auto talks = GameOfficialPosition::getWorshipTalkWithOfficial(office);
    // The emperor's first list is for the opening of the hall and his second for a bow, while the
    // princes' first list is for a bow. So slot 0 takes talks[1], the others talks[0].
    m_talks[slot].say(GameOfficialPosition::getRandTalk(talks[slot == 0 ? 1 : 0]));
    bow();
    court.onGetRewardRequest(OfficialSearchType::kBow, office);
}

void OfficialWorshipPanel::bow() {
    constexpr float kDown = 0.12f, kUp = 0.18f, kDeep = 0.8f;
    Node& own = need("bow");
    // Quick taps would otherwise run two scalings at once. Each bow ends at scale 1, so an
    // interrupted one leaves no lasting change.
    own.stopAllActions();
    own.runAction(sequence(scaleTo(kDown, 1, kDeep), scaleTo(kUp, 1)));
}

void OfficialWorshipPanel::refresh() {
    const OfficialManager& court = OfficialManager::instance();
    constexpr float kWidest = 220;  // largest width of a lord's plate
    const std::array figures{"huangdianim", "wuqin", "wenqin"};
    bool isNext = true;  // false after the first possible bow, because only its button is highlighted
    for (size_t i = 0; i < kOffices.size(); ++i) {
        const int office = kOffices[i];
        const std::string slot = std::to_string(i + 1);
        const msg::msgmember* holder = court.getHolder(office);
        auto& name = need<Label>("lord" + slot + ".name");
        name.setString(holder ? holder->name() : Serialize::text("Official_AwardPane_4_c"));
        name.setColorId(holder ? "A0" : "New11");
        need<Label>("lord" + slot + ".office").setString(court.getPowerData().getName(office));
        fitPlate(need("lord" + slot), kWidest);
        auto& figure = need<Sprite>(figures[i]);
        const auto robed = officialPicture(holder ? holder->name() : "", office, figure.getContentSize());
        // The skeleton hangs on this same node, so the drawn emperor is cleared when the animated
        // one exists.
        if (i == 0)
            figure.setTexture(m_isEmperorAnimated ? nullptr : robed);
        else if (holder)
            setPlayerFeltNodeResource(figure, holder->icon(), robed);
        // A vacant office hides its figure, and with the node also the animated emperor. Just the
        // drawn emperor stays visible on an empty throne.
        figure.setVisible(holder || (i == 0 && !m_isEmperorAnimated));
        const bool canBow = court.isCanWork(office);
        auto& button = need<Button>("button" + slot);
        // The exchange runs just for a possible bow. If the emperor's is done and both princes'
        // are open, slot 2 is highlighted and slot 3 is not.
        button.setKind(canBow && std::exchange(isNext, false) ? Button::Kind::Primary : Button::Kind::Secondary);
        button.setEnabledLook(canBow);
    }
}
