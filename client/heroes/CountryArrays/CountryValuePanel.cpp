/*
 * Lists the attributes that a country's achievements can give, each with its present value beside
 * the highest one. The country comes from the arguments, the present values from ArrayManager's
 * data and the highest ones from the static tables.
 */
#include "CountryArrays/ArrayManager.h"
#include "Dialog.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Label.h"
#include "shared/battle/AttrInfo.h"
#include "shared/heroes/HeroUtil.h"

// Compares the bonuses of a country's activated achievements with those of all its achievements.
class CountryValuePanel : public Dialog {
public:
    struct Args {
        int coutryId = Country::kShuGuo;
        FIELDS(coutryId);
    };
    explicit CountryValuePanel(Args args) : m_country(args.coutryId) { fileName = "MenuScene/NodeUI/CountryValue"; }

protected:
    void initNode() override {
        const AttributeMap now = ArrayManager::instance().getArrayData().getDes(m_country);
        // The rows follow this map and not the present one, so an attribute that no activated
        // achievement gives yet still has its line.
        const AttributeMap max = GameArrayData::getMaxDes(m_country);
        fitToRows(*m_csNode, 150, 42, max.size());
        auto attribute = max.begin();
        // The loop goes on after the last attribute to hide the spare lines: with 3 attributes and
        // 5 lines, 4 and 5 disappear. It ends at the first line that the layout doesn't have.
        for (int i = 1; Node* line = find("value.value" + std::to_string(i)); ++i) {
            line->setVisible(attribute != max.end());
            if (attribute == max.end()) continue;
            const auto& [attrId, value] = *attribute++;
            line->need<Label>("name").setString(getAttrName(attrId));
            line->need<Label>("num1").setString(Number::formatFloat(valueIn(now, attrId), 2));
            line->need<Label>("num2").setString(Number::formatFloat(value, 2));
        }
    }

private:
    const int m_country;
};
REGISTER_DIALOG(CountryValuePanel, "Awake.CountryValuePanel");
