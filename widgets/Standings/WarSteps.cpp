/*
 * Labels the steps of a layout with name() and switches their looks with show(); all three looks
 * get the same text, so show() only has to change visibility.
 */
#include "Standings/WarSteps.h"

#include "platform/Label.h"

void WarSteps::name(const Node& view, const std::vector<std::string>& words) {
    for (size_t i = 0; i < words.size(); ++i) {
        const Node& step = view.need("step" + std::to_string(i + 1));
        for (const char* look : {"done.text", "now.text", "later.text"}) step.need<Label>(look).setString(words[i]);
    }
}

void WarSteps::show(const Node& view, int now) {
    int i = 1;
    // The step numbers must have no gap, as the loop ends at the first missing one. With 4 steps
    // and now = 3, steps 1 and 2 are done, 4 is later, and the road shows at 2 and 3.
    while (const Node* step = view.find("step" + std::to_string(i))) {
        step->need("done").setVisible(i < now);
        step->need("now").setVisible(i == now);
        step->need("later").setVisible(i > now);
        step->need("road").setVisible(i > 1 && i <= now);
        ++i;
    }
}
