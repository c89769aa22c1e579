/*
 * Registers the icon component, whose only method is inline in its header.
 */
#include "game/features/social/UI_MailIconNode.h"

COMPONENT(UI_MailIconNode)
