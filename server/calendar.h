#pragma once

#include <cstdint>

// Much is allowed so many times a day. Days begin at midnight here, and times are in milliseconds.

int64_t dayOf(int64_t time);   // counted from 1970
int64_t weekOf(int64_t time);  // likewise; the first day is a Monday
int64_t beginOf(int64_t day);
int64_t endOfDay(int64_t time);
int64_t endOfWeek(int64_t time);
int seasonOf(int64_t time);  // 0 is winter, which begins in December

// Whether another day has come than the remembered one, which it then is.
bool newDay(int64_t& remembered, int64_t time);
