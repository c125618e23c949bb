/*
 * Shows a list of names in a dialog whose height follows from their number. The names arrive in
 * Args, and initNode() first sizes the dialog and then gives each name its own item in the scroll
 * view.
 */
#include "Dialog.h"
#include "NodeView.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"

namespace {

class CompetitionNamelistItem : public NodeView {
public:
    CompetitionNamelistItem() { fileName = "GameScene/NodeUI/CompetitionNamelistItem"; }
    void setModel(const std::string& name) { need<Label>("bg.name").setString(name); }
};
REGISTER_VIEW(CompetitionNamelistItem, "Competition.CompetitionNamelistItem");

}  // namespace

// Names side by side, six in a row.
class CompetitionNamelistPanel : public Dialog {
public:
    struct Args {
        std::vector<std::string> names;
        FIELDS(names);
    };
    explicit CompetitionNamelistPanel(Args args) : m_args(std::move(args)) {
        fileName = "GameScene/NodeUI/CompetitionNamelist";
    }

protected:
    void initNode() override {
        constexpr float kAround = 104, kRow = 34;
        constexpr size_t kColumns = 6;
        // Adding kColumns - 1 rounds the division up, so a partly filled row counts: 13 names give
        // 18 / 6 = 3 rows, 12 names give 2.
        fitToRows(*m_csNode, kAround, kRow, (m_args.names.size() + kColumns - 1) / kColumns);
        showRows<CompetitionNamelistItem>(need("ScrollView"), m_args.names);
    }

private:
    const Args m_args;
};
REGISTER_DIALOG(CompetitionNamelistPanel, "Competition.CompetitionNamelistPanel");
