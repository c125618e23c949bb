/*
 * Announces the final place of a legion and decides where a tap leads. The constructor determines
 * once whether the legion is the player's own, and initNode() draws the winner's or the loser's
 * look from the arguments. onTouchMask() then either leaves for the home screen or just closes the
 * dialog.
 */
#include "Dialog.h"
#include "Home/MenuScene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/Number.h"
#include "Util/Text.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/WarMap.h"
#include "platform/Art.h"
#include "platform/Label.h"

// Shows the final place of the player's legion when it is defeated or the war ends. A tap leads from the map of the war
// to the home screen.
class LegionExitMapPanel : public Dialog {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        int64_t id = 0;
        std::string name;
        // The same value as kLast in initNode(), which stands in for a rank of 0 or less. Change
        // both together.
        int rank = 4;
        FIELDS(map, id, name, rank);
    };
    // An id of 0, the default, never counts as the player's own legion, even if he has none
    // himself.
    explicit LegionExitMapPanel(Args args)
        : m_args(std::move(args)), m_isOwn(m_args.id > 0 && warMap(m_args.map).getMyLegionId() == m_args.id) {
        fileName = "LegionScene/NodeUI/LegionExitMap";
    }

protected:
    void initNode() override {
        constexpr int kLast = 4;  // last place in a legion war
        const int place = m_args.rank > 0 ? m_args.rank : kLast;
        const std::string tones = warMap(m_args.map).getLegionColor(m_args.id), mark = Text::getChar(m_args.name, 1);
        const bool isFirst = place == 1;
        need("first").setVisible(isFirst);
        need("fallen").setVisible(!isFirst);
        need<Label>("first.bannerMark").setString(mark);
        need<Label>("fallen.fallenMark").setString(mark);
        constexpr float kLarge = 1.7f;
        need<Art>("first.banner").setArt({.name = "banner", .tones = tones, .scale = kLarge});
        if (isFirst) addMen(need("first.men"), tones);
        need<Art>("ribbon").setArt({.name = isFirst ? "ribbon" : "ribbon-lost"});
        need<Label>("place").setString(Serialize::format("LegionExit_place", Number::numberToWord(place)));
        need("legion").setVisible(!m_args.name.empty());
        need<Label>("legion.name").setString(m_args.name);
        need<Label>("legion.name").setColorId(isFirst ? "A2" : "A0");
        ViewUtil::pulse(need("continue"));
    }

    void onTouchMask(const Touch&) override {
        const bool isElsewhere =
            g_scene->getType() == SceneType::kHomeScene || g_scene->getType() == SceneType::kWorldScene;
        // The war is over for the player if his own legion is out, or if the dialog shows the
        // winner, whoever that is. The third place of another legion only closes the dialog. In
        // the home and world scenes there is no war map to leave, so it closes there too.
        if ((m_isOwn || m_args.rank == 1) && !isElsewhere) return switchScene<MenuScene>();
        close();
    }

private:
    // Adds two rows of soldiers on each side of the banner.
    static void addMen(Node& holder, const std::string& tones) {
        constexpr float kSize = 1.5f;
        for (const bool isMirrored : {true, false}) {
            for (int row = 0; row < 2; ++row) {
                for (int i = 0; i < 4; ++i) {
                    // The first row stands at 84, 118, 152 and 186. The second is shifted by half
                    // a gap, 17, to 101, 135, 169 and 203, so its men stand between those of the
                    // first. The other side uses the same values with a minus sign.
                    const auto x = static_cast<float>(84 + i * 34 + row * 17);
                    auto& man = holder.add(std::make_shared<Art>(Art::Picture{
                        .name = "soldier-foot", .tones = tones, .scale = kSize, .isMirrored = isMirrored}));
                    man.setPosition(isMirrored ? -x : x, row == 0 ? 13 : -2);
                }
            }
        }
    }

    // Must stay declared before m_isOwn. Members are initialized in this order, and m_isOwn is
    // calculated from m_args after the constructor's argument has been moved into it.
    const Args m_args;
    const bool m_isOwn;
};
REGISTER_DIALOG(LegionExitMapPanel, "Map.LegionExitMapPanel");
