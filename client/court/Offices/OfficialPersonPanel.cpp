/*
 * Fills one dialog class with either an office and its holder or a prison cell and its prisoner.
 * The cell number in the arguments decides which: the constructor picks the layout by it, and
 * initNode then fills that layout. Both ways pass through showPerson, which keeps the role id for
 * later taps. The office side also has a button, which leads to the award dialog for the throne
 * and to a dismissal for other offices.
 */
#include "Dialog.h"
#include "Looks/PlayerPictures.h"
#include "Offices/Courtier.h"
#include "Offices/OfficeView.h"
#include "Offices/OfficialManager.h"
#include "Questions/ChallengeConfirmPanel.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

// Dismisses an official. Does nothing if the player has lost the throne in the meantime, or if the office has another
// holder now.
void dismiss(int office, int64_t roleId) {
    OfficialManager& court = OfficialManager::instance();
    if (court.myIsEmperor() && court.getPowerWithPlayerId(roleId).id() == office)
        court.onModifyOfficialRequest(OfficialSearchType::kDismiss, roleId);
}

}  // namespace

// Information about an office and its holder (官员信息), or about a prisoner and his penalty (囚犯信息).
class OfficialPersonPanel : public Dialog {
public:
    struct Args {
        int officialId = OfficialType::kEmperor;
        int prisonId = 0;  // a prison cell; if set, officialId is ignored
        FIELDS(officialId, prisonId);
    };
    explicit OfficialPersonPanel(Args args) : m_args(args) {
        fileName = isPrisoner() ? "MenuScene/NodeUI/OfficialPrisonerPunish" : "MenuScene/NodeUI/OfficialPower";
    }

protected:
    void initNode() override {
        isPrisoner() ? showPrisoner() : showHolder();
        need("look").onTap([this] {
            // The id is read at the time of the tap. It is 0 for a vacant office or an empty cell,
            // and then nothing opens.
            if (m_roleId) g_scene->openDialog("Player.RoleInfoPanel", {{"id", m_roleId}});
        });
    }

private:
    bool isPrisoner() const { return m_args.prisonId != 0; }

    // A template, because members and prisoners are separate message types that share the
    // accessors used here.
    template <class Person>
    void showPerson(const Person& person, const std::shared_ptr<Texture>& figure) {
        m_roleId = person.role_id();
        setPlayerFeltNodeResource(need<Sprite>("icon"), person.icon(), figure);
        need<Label>("name").setString(person.name());
    }

    void showHolder() {
        const int office = m_args.officialId;
        const OfficialManager& court = OfficialManager::instance();
        const msg::msgmember* known = court.getPowerWithOfficialId(office);
        // A vacant office becomes a default message with role id 0 and an empty name, so the calls
        // below need no null checks.
        const msg::msgmember holder = known ? *known : msg::msgmember();
        showPerson(holder, officialPicture(holder.name(), office, need("icon").getContentSize()));
        // Must come after showPerson, which has just written the empty name of the missing holder.
        if (!m_roleId) need<Label>("name").setString(Serialize::text("Official_AwardPane_4_c"));
        showOffice(*this, office);

        const bool isThrone = office == OfficialType::kEmperor;
        const auto row = GameOfficialPosition::getOfficialConfig(office);
        need<Label>("timesText").setString(Serialize::text(isThrone ? "Official_AwardPane_9" : "Official_AwardPane_5"));
        // With 2 in the holder's record and 5 in the table this reads 2/5; without a table row it
        // reads 2/0.
        need<Label>("times").setString(std::to_string(holder.times()) + "/" +
                                       std::to_string(row ? row->appointment_times : 0));
        auto& button = need<Button>("button");
        button.setVisible(court.myIsEmperor());
        button.setString(Serialize::text(isThrone ? "Official_AwardItem_4_c" : "Official_PersonPanel_1"));
        button.onTap([this, times = holder.times()] { onTapOffice(times); });
    }

    void showPrisoner() {
        const msg::msgprisoner* known = OfficialManager::instance().getPrisonWithPrisonId(m_args.prisonId);
        const msg::msgprisoner prisoner = known ? *known : msg::msgprisoner();
        showPerson(prisoner, convictPicture(prisoner.name(), need("icon").getContentSize()));
        // The default message cannot tell an empty cell from a held one, so the pointer decides.
        need("icon").setVisible(known);
        const auto cell = GameOfficialPosition::getPrisonConfig(m_args.prisonId);
        need<Label>("charge").setString(cell ? cell->accusation : "");
        GameOfficialPosition::refreshPrisonRewards(need<ScrollView>("penalty"), m_args.prisonId);
    }

    void onTapOffice(int times) {
        const int office = m_args.officialId;
        if (office == OfficialType::kEmperor) {
            g_scene->openDialog("Official.OfficialAwardPanel", {{"types", 1}, {"officialId", office}});
        } else if (times > 0) {
            dismiss(office, m_roleId);
        } else {
            // This dialog closes right below while the question stays open, so the handler
            // captures copies of the office and the id instead of this.
            g_scene->openDialog<ChallengeConfirmPanel>({.simple = Serialize::text("Official_TipStr_13"),
                                                        .okHandler = [office, id = m_roleId] { dismiss(office, id); }});
        }
        close();
    }

    const Args m_args;
    int64_t m_roleId = 0;
};

REGISTER_DIALOG(OfficialPersonPanel, "Official.OfficialPersonPanel");
