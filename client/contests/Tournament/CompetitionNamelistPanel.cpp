/*
 * Shows a given list of names in a scrollable dialog: the dialog makes one item view per name and
 * then fits itself to the list.
 */
#include "Dialog.h"
#include "NodeView.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

namespace {

class CompetitionNamelistItem : public NodeView {
public:
    CompetitionNamelistItem() { fileName = "GameScene/NodeUI/CompetitionNamelistItem"; }
    // The name goes into the label as it stands, so an empty name still takes up a place in its
    // row.
    void setModel(const std::string& name) { need<Label>("bg.name").setString(name); }
};
REGISTER_VIEW(CompetitionNamelistItem, "Competition.CompetitionNamelistItem");

}  // namespace

// A list of lords' names (参赛名单), six in a row. No screen opens this dialog.
class CompetitionNamelistPanel : public Dialog {
public:
    struct Args {
        std::vector<std::string> names;
        FIELDS(names);
    };
    // The names are moved into the constant m_args, because initNode() reads them after the
    // constructor has ended.
    explicit CompetitionNamelistPanel(Args args) : m_args(std::move(args)) {
        fileName = "GameScene/NodeUI/CompetitionNamelist";
    }

protected:
    void initNode() override {
        auto& list = need<ScrollView>("ScrollView");
        showRows<CompetitionNamelistItem>(list, m_args.names);
        fitToList(*m_csNode, list);
    }

private:
    const Args m_args;
};
REGISTER_DIALOG(CompetitionNamelistPanel, "Competition.CompetitionNamelistPanel");
