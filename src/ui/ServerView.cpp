/*
 * Registers ServerView as a component, without naming members of its own.
 */
#include "ui/ServerView.h"

MEMBERS(ServerView, Component)
