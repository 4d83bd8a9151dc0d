#include "production/FactoryPaw.h"

MEMBERS(FactoryPaw, Component, itemNode)
