/*
 * Shows one portrait; selecting it hides it and then calls the handler, deselecting it shows it
 * again.
 */
#include "Login/IconBtnView.h"

#include "Looks/PlayerPictures.h"
#include "platform/Sprite.h"

void IconBtnView::setModel(int id) {
    m_id = id;
    setPlayerIconNodeImage(need<Sprite>("touxiang"), id, "", qualityOf(id));
}

void IconBtnView::setSelect(bool isSelected) {
    setVisible(!isSelected);
    if (isSelected && m_onSelect) m_onSelect();
}
