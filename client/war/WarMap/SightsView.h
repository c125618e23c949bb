#pragma once

#include "WarMap/WarGround.h"
#include "platform/Node.h"

// The mountains, woods and fields of a map. The view is one node for all of them, because there are several hundred.
class SightsView : public Node {
public:
    explicit SightsView(const std::vector<WarGround::Sight>& sights);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    std::vector<std::pair<std::shared_ptr<Texture>, Rect>> m_sights;
    // The textures that haven't been drawn yet. Each frame draws one of them, so that the map doesn't stutter when the
    // player moves it.
    std::vector<std::shared_ptr<Texture>> m_missing;
};
