#include "Battle/BattleSceneConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(BattleSceneConfig);
REGISTER_TABLE(BattleSoilderConfig);

void BattleSceneConfig::Image::bind(Columns<Image>& c) {
    c("file", &Image::file)("scalex", &Image::scalex)("scaley", &Image::scaley)("x", &Image::x)("y", &Image::y);
    c("dixing", &Image::dixing);
}
void BattleSceneConfig::Troop::bind(Columns<Troop>& c) {
    c("x", &Troop::x)("y", &Troop::y)("scale", &Troop::scale)("zorder", &Troop::zorder);
}
void BattleSceneConfig::Effect::bind(Columns<Effect>& c) {
    c("scale", &Effect::scale)("numberscale", &Effect::numberscale);
}
void BattleSceneConfig::bind(Columns<BattleSceneConfig>& c) {
    c("id", &BattleSceneConfig::id)("image", &BattleSceneConfig::image)("troop", &BattleSceneConfig::troop);
    c("soilder", &BattleSceneConfig::soilder)("effect", &BattleSceneConfig::effect);
}

void BattleSoilderConfig::Soilder::bind(Columns<Soilder>& c) {
    c("x", &Soilder::x)("y", &Soilder::y)("scale", &Soilder::scale);
}
void BattleSoilderConfig::Point::bind(Columns<Point>& c) { c("x", &Point::x)("y", &Point::y); }
void BattleSoilderConfig::bind(Columns<BattleSoilderConfig>& c) {
    c("id", &BattleSoilderConfig::id)("soilder_id", &BattleSoilderConfig::soilder_id);
    c("stand_format", &BattleSoilderConfig::stand_format)("attack_format", &BattleSoilderConfig::attack_format);
    c("attack_point", &BattleSoilderConfig::attack_point)("hitted_point", &BattleSoilderConfig::hitted_point);
}
