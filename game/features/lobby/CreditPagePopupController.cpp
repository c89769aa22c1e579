/*
 * Only registers the popup, whose whole behaviour is in its class.
 */
#include "game/features/lobby/CreditPagePopupController.h"

COMPONENT(CreditPagePopupController)
