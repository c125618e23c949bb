/*
 * Runs one dialog in two modes: a form where the emperor types a new country name and pays for it,
 * and an animated notice that displays the name. The mode is fixed when the dialog is created and
 * decides which nodes are visible. Both modes take their data from OfficialManager and redraw when
 * the full court data arrive. In the form, a tap on the second button leads through the checks in
 * proclaim() to a cost question, and the request goes out when the player confirms it.
 */
#include <algorithm>

#include "Dialog.h"
#include "Offices/OfficialManager.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/TextCheck.h"
#include "platform/Label.h"
#include "platform/Theme.h"
#include "platform/Utf8.h"
#include "platform/Widgets.h"

// The edict with the new name of the country (国号). The emperor writes it in this dialog. Afterwards the players see
// it as a notice.
class OfficialEdictPanel : public Dialog, public OfficialObserver {
public:
    struct Args {
        std::string types = "kcreate";  // "kcreate" to write the edict, "kcreateInfor" for the notice
        FIELDS(types);
    };
    // A value of types other than "kcreateInfor" opens the form for writing, even a misspelt one.
    explicit OfficialEdictPanel(Args args) : m_isGazette(args.types == "kcreateInfor") {
        fileName = "MenuScene/NodeUI/OfficialImperialEdict";
        maskOpacity = 255;
    }
    void onGetOfficialInfo() override {
        // The player may have lost the throne.
        if (!m_isGazette && !OfficialManager::instance().myIsEmperor()) return close();
        refresh();
    }

protected:
    void initNode() override;

private:
    void refresh();
    void write(const std::string& name);
    void proclaim();

    const bool m_isGazette;
};
REGISTER_DIALOG(OfficialEdictPanel, "Official.OfficialEdictPanel");

void OfficialEdictPanel::initNode() {
    need("silk.kcreate").setVisible(!m_isGazette);
    need("btns").setVisible(!m_isGazette);
    need("silk.kcreateInfor").setVisible(m_isGazette);
    need("button3").setVisible(m_isGazette);
    for (const char* button : {"btns.button1", "button3"}) need(button).onTap([this] { close(); });
    need("btns.button2").onTap([this] { proclaim(); });
    need<TextInput>("silk.kcreate.input").setChangeHandler([this](const std::string& name) { write(name); });
    // Starts from an empty name, so both large labels are blank and the caret stands at the first
    // position before any input.
    write("");
    ViewUtil::blinkView(need("silk.kcreate.caret"), true);
    // Observing comes before the request below, so that its reply reaches this dialog. Until then
    // refresh() draws what the manager already holds.
    observe(OfficialManager::instance());
    refresh();
    if (!m_isGazette) return;
    OfficialManager::instance().onGetOfficialInfoRequest();
    // The edict unrolls, then the seal appears on it.
    constexpr float kUnroll = 0.5f, kLand = 0.2f, kFrom = 1.4f;
    Node &silk = need("silk"), &seal = need("silk.kcreateInfor.seal");
    // The silk starts at 5 percent of its full width, the seal invisible and at 1.4 times its
    // size. The seal waits 0.5 s for the silk and lands in 0.2 s, so the animation takes 0.7 s.
    silk.setScaleX(0.05f);
    silk.runAction(scaleTo(kUnroll, 1).eased(Ease::SineOut));
    seal.setOpacity(0);
    seal.setScale(kFrom);
    seal.runAction(sequence(delay(kUnroll), parallel(fadeIn(kLand), scaleTo(kLand, 1).eased(Ease::BackOut))));
}

// Shows the characters of the input side by side in large labels.
void OfficialEdictPanel::write(const std::string& name) {
    // The split follows UTF-8 characters, because a Chinese character takes several bytes and a
    // cut between them would break it. An empty name clears both labels.
    const std::string first(Utf8::head(name, 1));
    need<Label>("silk.kcreate.code1").setString(first);
    need<Label>("silk.kcreate.code2").setString(name.substr(first.size()));
    constexpr float kFirst = 112, kStep = 136;
    Node& caret = need("silk.kcreate.caret");
    // The caret stands at 112 for no character, at 248 after one and at 384 after two. The limit
    // of 2 keeps it there if the input is longer.
    caret.setPlacement({.left = kFirst + kStep * static_cast<float>(std::min(Utf8::count(name), 2)), .top = 130});
}

void OfficialEdictPanel::refresh() {
    const auto& name = OfficialManager::instance().getCountryInfor().contry_code_info();
    const std::string first(Utf8::head(name.country_code2(), 1));
    const std::string second = name.country_code2().substr(first.size());
    // A name of one character gets no line break, which would add an empty line below it.
    need<Label>("silk.kcreateInfor.name").setString(second.empty() ? first : first + "\n" + second);
    const auto cost = OfficialManager::instance().getPowerData().getCouuntryCost();
    need<Label>("silk.kcreate.times").setRichText(Serialize::format("Official_namesLeft", cost.times));
    // At a price of 0 the button shows neither the ingot nor a number.
    need<Button>("btns.button2")
        .setPrice(cost.price ? Theme::drawing("ingot") : nullptr, cost.price ? std::to_string(cost.price) : "");
}

void OfficialEdictPanel::proclaim() {
    const std::string name = need<TextInput>("silk.kcreate.input").getString();
    if (!isCountryName(name)) {
        g_scene->showTipByKey("Official_TipStr_8");
        return;
    }
    const auto cost = OfficialManager::instance().getPowerData().getCouuntryCost();
    if (cost.times < 1) {
        g_scene->showTipByKey("Official_EdictPanel_2");
        close();
        return;
    }
    const std::string question = Serialize::text("Official_EdictPanel_1");
    g_scene->openDialog<CostConfirmPanel>({
        .cost = cost.price,
        .desc = cost.price ? question : "",
        .simple = cost.price ? "" : question,
        .okHandler =
            [panel = weak_from_this(), name, price = cost.price] {
                // If checkDiamond() returns false, nothing is sent and the edict stays open with
                // the typed name.
                if (!GamePlayer::instance().checkDiamond(price)) return;
                OfficialManager::instance().onModifyCountryNameRequest(name);
                // The edict can close while the question is open, for example when the player
                // loses the throne. The weak pointer allows for that, and the request itself needs
                // just the copied name and price.
                if (const auto open = panel.lock()) static_cast<OfficialEdictPanel&>(*open).close();
            },
        .check =
            [price = cost.price] {
                // The question holds while the player is still emperor and the price is the one he
                // was shown. If it was asked at 100 and the price is now 200, this is false.
                const OfficialManager& court = OfficialManager::instance();
                return court.myIsEmperor() && court.getPowerData().getCouuntryCost().price == price;
            },
    });
}
