/*
 * Shows each office as a slot with the figure and name of its holder, in two rows. placeOffices()
 * creates the slots once and records them in m_slots; from then on, refresh() only updates them,
 * at the start and whenever OfficialManager reports a change. A tap leads to onTapOffice(), which
 * opens the dialog about the holder, opens the dialog for conferring the office, or shows a tip.
 */
#include <algorithm>
#include <map>

#include "Dialog.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Offices/Courtier.h"
#include "Offices/OfficialManager.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

namespace {

// An office in OfficialConferPanel, with its holder.
class OfficialConferSlot : public NodeView {
public:
    explicit OfficialConferSlot(int office) : m_office(office) {
        fileName = office == OfficialType::kEmperor ? "MenuScene/NodeUI/OfficialConferThrone"
                                                    : "MenuScene/NodeUI/OfficialConferItem";
    }
    void refresh(const msg::msgmember* holder) {
        // Without a holder the name is empty, which makes officialPicture() draw a vacant office.
        const std::string name = holder ? holder->name() : "";
        auto& figure = need<Sprite>("icon");
        setPlayerFeltNodeResource(figure, holder ? holder->icon() : 0,
                                  officialPicture(name, m_office, figure.getContentSize()));
        need<Label>("office").setString(GameOfficialPosition().getName(m_office));
        auto& label = need<Label>("name");
        label.setColorId(holder ? "New13" : "New11");
        label.setString(holder ? name : Serialize::text("Official_AwardPane_4_c"));
        constexpr float kPlate = 170;
        // Must follow both setString() calls, because the plate is fitted to the words.
        fitPlate(*this, kPlate);
        // The mark appears just where the emperor can confer something: on a vacant office below
        // kWuWang. onTapOffice() has the same limit.
        need("add").setVisible(!holder && m_office < OfficialType::kWuWang &&
                               OfficialManager::instance().myIsEmperor());
    }

private:
    const int m_office;
};

}  // namespace

// The hall with all offices and their holders (文武百官). The emperor confers offices here.
class OfficialConferPanel : public Dialog, public OfficialObserver {
public:
    OfficialConferPanel() { fileName = "MenuScene/NodeUI/OfficialConfer"; }

protected:
    void initNode() override {
        observe(OfficialManager::instance());
        // Must come before refresh(), which goes through m_slots.
        placeOffices();
        refresh();
    }

private:
    // Places the emperor in the middle, the highest offices beside him and all others in front of them.
    void placeOffices() {
        // From left to right. The emperor has to stay the third of five to be in the middle.
        constexpr int kHighest[] = {OfficialType::kWuWang, 2, OfficialType::kEmperor, OfficialType::kEmpress,
                                    OfficialType::kWenWang};
        std::vector<int> others;
        // Takes the ids of the offices to be 1 to the number of rows, without gaps.
        for (int office = 1; office <= GameOfficialPosition::getOfficialCount(); ++office) {
            if (std::ranges::find(kHighest, office) == std::end(kHighest)) others.push_back(office);
        }
        placeRow({std::begin(kHighest), std::end(kHighest)}, "back");
        placeRow(others, "front");
    }
    void placeRow(const std::vector<int>& offices, const char* row) {
        constexpr float kStep = 173;
        Node& holder = need(row);
        const Size room = holder.getContentSize();
        const auto count = static_cast<float>(offices.size());
        // Slots move closer together if the row is too narrow. Five offices in a width of 1000
        // keep the step 173 and stand at 154, 327, 500, 673 and 846; in a width of 800 the step is
        // 160, from 80 to 720.
        const float step = std::min(kStep, room.width / count);
        for (size_t i = 0; i < offices.size(); ++i) {
            const int office = offices[i];
            auto& slot = holder.add(create<OfficialConferSlot>(office));
            slot.setName("office" + std::to_string(office));
            slot.setAnchorPoint({0.5f, 0});
            slot.setPosition(room.width / 2 + (static_cast<float>(i) - (count - 1) / 2) * step, 0);
            slot.onTap([this, office] { onTapOffice(office); });
            // The row's node holds the slot, and m_slots only points to it. Whoever removes a slot
            // from the row must also remove its entry here.
            m_slots[office] = &slot;
        }
    }

    void refresh() {
        const OfficialManager& court = OfficialManager::instance();
        for (const auto& [office, slot] : m_slots) slot->refresh(court.getHolder(office));
        for (const char* banner : {"country1", "country2"}) need<Label>(banner).setString(court.getCountryName());
    }

    void onTapOffice(int office) {
        const OfficialManager& court = OfficialManager::instance();
        // Comes first, so that offices from kWuWang on only show the tip, whether they are vacant
        // or not and whoever taps.
        if (office >= OfficialType::kWuWang) {
            g_scene->showTipByKey("Official_prince");
        } else if (court.isHaveKing(office)) {
            g_scene->openDialog("Official.OfficialPersonPanel", {{"officialId", office}});
        } else if (court.myIsEmperor()) {
            // `types` and `officialId` become the Args of OfficialAwardPanel.
            g_scene->openDialog("Official.OfficialAwardPanel", {{"types", 1}, {"officialId", office}});
        } else {
            g_scene->showTipByKey("Official_TipStr_7_c");
        }
    }

    void onModifyOfficial(OfficialSearchType) override { refresh(); }
    void onGetOfficialInfo() override { refresh(); }

    std::map<int, OfficialConferSlot*> m_slots;  // by office
};

REGISTER_DIALOG(OfficialConferPanel, "Official.OfficialConferPanel");
