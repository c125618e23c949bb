/*
 * Plays an effect and then shows the beast that it announces. initNode() fills the node "revealed"
 * while it is hidden. reveal() shows it on the event "Fire1", at the end of the animation or on a
 * tap, whichever comes first. A tap can close the dialog only after a short pause that starts with
 * reveal().
 */
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Label.h"

// Announces a new beast. A tap during the animation skips it. A tap after the animation closes the dialog.
class MythicalAnimalsGetPanel : public Dialog {
public:
    struct Args {
        int id = 0;
        FIELDS(id);
    };
    explicit MythicalAnimalsGetPanel(Args args) : m_beastId(args.id) {
        fileName = "MenuScene/NodeUI/MythicalAnimalsGet";
        isAnnouncement = true;
    }

protected:
    void initNode() override;

private:
    void reveal();
    const int m_beastId;
    // Each flag goes from false to true once. m_mayClose follows m_isRevealed after the pause.
    bool m_isRevealed = false, m_mayClose = false;
};
REGISTER_DIALOG(MythicalAnimalsGetPanel, "GodBeast.MythicalAnimalsGetPanel");

void MythicalAnimalsGetPanel::initNode() {
    constexpr float kLarge = 1.72f;
    const GameBeast* beast = GodBeastManager::instance().getBeast(m_beastId);
    // An unknown id leaves nothing to announce. The dialog is still opening here, so the closing
    // waits for the open callback.
    if (!beast) return addOpenCallBack([this] { close(); });
    Audio::playEffect("Animalsget.mp3");
    need("revealed").setVisible(false);
    need<Art>("revealed.silk").setTones(beast->getTones());
    GodBeastManager::instance().createEffectCharacter(need("revealed.animal"), m_beastId, kLarge);
    need<Label>("revealed.titlebg.name").setString(beast->getName());
    // If the effect ends without this event, the beast appears at its end.
    const auto onEvent = [this](const std::string& event) {
        if (event == "Fire1") reveal();
    };
    playEffect(need("effect"), "SS_HuoDe", {},
               {.listener = {.onAnimationComplete = [this] { reveal(); }, .onAnimationEvent = onEvent}});
    // A tap between reveal() and the end of the pause does nothing, so a quick double tap skips
    // the animation but doesn't close the dialog before the beast can be seen.
    need("bg").onTap([this] {
        if (!m_isRevealed)
            reveal();
        else if (m_mayClose)
            close();
    });
}

void MythicalAnimalsGetPanel::reveal() {
    constexpr float kPause = 0.3f;
    // exchange() sets the flag and returns its old value, so only the first call goes on. If
    // "Fire1" comes first and the animation ends later, the second call returns here and starts no
    // second timer.
    if (std::exchange(m_isRevealed, true)) return;
    need("effect").removeAllChildren();
    need("revealed").setVisible(true);
    setTimer(kPause, [this] { m_mayClose = true; });
}
