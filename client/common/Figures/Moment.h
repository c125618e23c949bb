#pragma once

#include <string>
#include <vector>

#include "platform/Node.h"

class Art;

// The ground of a great moment: a sky from edge to edge, in it those who did it, and before them silk with a word,
// which unrolls. What it brought lies below. In a layout of 960 × 540:
//
//   <Moment name="moment" key="Stage_win" heroes="row"/>
//   <Moment sky="glory-lost" silk="lost" key="Stage_lose"/>
//
// `sky` is its art, `tones` are the sky's and `silk` the cloth's, by their names or colours; `at` says how far down the
// silk hangs (0: there is none), `lift` by how much the sky is raised; `heroes` shows those of the fight that has
// ended: as a "row", the first in the middle, or "aside" of what stands there: the foes' first with `boss`, else what
// the layout has before this element, whose sky is then "none".
class Moment : public Node {
public:
    enum class Places {
        None,
        Row,
        Aside
    };
    struct Look {
        std::string sky = "glory", tones, silk, word;
        float at = 244, lift = 0;
        Places heroes = Places::None;
        bool hasBoss = false;
    };
    explicit Moment(const Look& look);
    // Who fought last on the player's side, or against it; the battle says so.
    static inline std::vector<int> (*fighters)(bool isFoe) = nullptr;

    void setWord(const std::string& word);
    // In place of the word; it runs up.
    void showNumber(const std::string& caption, int64_t number);
    // His bust on the silk's upper edge, in the sky of his quality.
    void showHero(int heroId, int quality, float scale);
    void setTones(const std::string& tones);  // the sky's
    // Something of his own that comes up with it, on design units from the upper left.
    Node& rise(std::shared_ptr<Node> node, Vec place, float wait, Vec from = {0, -76}, float scale = 0.9f);

private:
    void showFight(Places places, bool hasBoss);
    void addBust(int heroId, Vec place, float scale, bool mirrored, float wait);
    void addSilk(const std::string& tones);

    const float m_at;
    const bool m_isLost;
    Art* m_sky = nullptr;
    Node *m_figures, *m_words;
};

// Gold leaf sinks through the sky of a layout of 960 × 540.
void scatterLeaf(Node& view);

// A part of a moment that comes in after a while: from so far away, and from another size.
void comeIn(Node& node, float wait, Vec from = {}, float scale = 0.5f, float time = 0.2f);
// What it brought comes last, one after the other, and all is there before a tap can close the dialog.
void bringRewards(Node& row);
