#pragma once

#include <string>
#include <vector>

#include "platform/Node.h"

class Art;

// The picture behind an important result, such as a victory: a sky, heroes, and a strip of silk that unrolls and shows
// a word. In a layout of 960 × 540:
//
//   <Moment name="moment" key="Stage_win" heroes="row"/>
//   <Moment sky="glory-lost" silk="lost" key="Stage_lose"/>
//
// `sky`: the name of the sky's picture, or "none". `tones`: the colours of the sky. `silk`: the colours of the silk.
// `at`: the distance between the top and the silk; 0: no silk. `lift`: how far the sky is moved up. `heroes`: shows the
// heroes of the last fight. "row": in a row, with the first heroes near the middle. "aside": on both sides of the
// middle. The middle then shows the first enemy if `boss` is set. Without `boss`, the middle is free for earlier
// elements of the layout. Use sky="none" for this, because the sky would cover them.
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
    // Returns the heroes who fought on the player's side or on the enemy's side of the last fight and have a picture.
    // If nobody is left on the player's side, returns his strongest heroes. BattleDataManager sets this function.
    static inline std::vector<int> (*fighters)(bool isFoe) = nullptr;

    void setWord(const std::string& word);
    // Replaces the word by a caption and a number. The number counts up from 0.
    void showNumber(const std::string& caption, int64_t number);
    // Shows the hero above the silk. The sky gets the colour of his quality.
    void showHero(int heroId, int quality, float scale);
    void setTones(const std::string& tones);  // the colours of the sky
    // Adds a node of the caller between the sky and the silk, and animates its appearance like comeIn(). `place` is
    // measured in design units from the upper left corner.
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

// Lets pieces of gold leaf fall from the upper part of a layout of 960 × 540.
void scatterLeaf(Node& view);

// Lets a node appear after `wait` seconds. During the animation, the node moves from the offset `from` to its own
// position, and changes from the factor `scale` to its own size.
void comeIn(Node& node, float wait, Vec from = {}, float scale = 0.5f, float time = 0.2f);
// Lets the children of the row appear one after another, after about half a second, with a sound.
void bringRewards(Node& row);
