#pragma once

#include <memory>
#include <string>

#include "platform/Node.h"
#include "platform/Texture.h"

// The picture of a file or, where it is missing, what stands in for it. Null without either.
std::shared_ptr<Texture> pictureOf(const std::string& file);

// A picture, by default in its own size and centred on its position.
class Sprite : public Node {
public:
    Sprite();
    explicit Sprite(const std::string& file);
    explicit Sprite(std::shared_ptr<Texture> texture);

    // If the file is missing, the sprite shows the art that stands in for it, or else the texture of setMissing(). If
    // there is neither, the first drawing logs the file.
    void setImage(const std::string& file);
    void setTexture(std::shared_ptr<Texture> texture);
    void setMissing(std::shared_ptr<Texture> texture);
    const std::string& getImage() const { return m_file; }
    // The box stays when the picture changes. A picture of another shape lies in its middle.
    void setFixedSize(Size size);
    // Covers the room, and sticks out of it where their shapes differ.
    void cover(Size room);
    void setFlippedX(bool flipped) { m_flipped = flipped; }

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    std::string m_file;
    std::shared_ptr<Texture> m_texture, m_missing;
    bool m_fixed = false, m_flipped = false;
};
