#pragma once

class Sprite;
class Node;

// How players look: portraits, what surrounds them, the large figure and titles.
void setPlayerIconNodeImage(Sprite& image, int portraitId, int quality = 5);
void setPlayerEffectNodeTo(Node& image, int effectId);  // 0 takes it away
void setPlayerFeltNodeResource(Sprite& image, int portraitId);
void setPlayerTitleWithImgNode(int titleId, Node& background, Sprite& image);  // hidden for no title
