#pragma once

#include <cstdint>

// Much is allowed so many times a day. Days begin at midnight here, and times are in milliseconds.

int64_t dayOf(int64_t time);      // counted from 1970
int64_t weekOf(int64_t time);     // likewise; the first day is a Monday
int64_t monthOf(int64_t time);    // counted from 1900
int64_t seasonsOf(int64_t time);  // likewise; every fourth is a winter, which begins in December
int seasonOf(int64_t time);       // of the year: 0 is winter

int64_t beginOf(int64_t day);
int64_t endOfDay(int64_t time);
int64_t endOfWeek(int64_t time);

// Whether such a day, week or month is another one than the remembered. The one before isn't: nobody is paid
// twice for a time zone that has moved west.
bool isAnother(int64_t present, int64_t remembered);
bool turnsTo(int64_t present, int64_t& remembered);  // likewise, and remembers it
bool newDay(int64_t& remembered, int64_t time);      // for the day
