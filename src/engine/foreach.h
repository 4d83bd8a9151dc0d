#pragma once
// Else the compiler follows a wrong name in a list through thousands of lines of this.
#pragma GCC system_header

// FOR_EACH(F, a, b, c) writes F(a) F(b) F(c); up to about 340 arguments.
#define FOR_EACH(F, ...) __VA_OPT__(FE_ALL(FE_STEP(F, __VA_ARGS__)))
#define FE_STEP(F, x, ...) F(x) __VA_OPT__(FE_MORE FE_PAREN(F, __VA_ARGS__))
#define FE_MORE() FE_STEP
#define FE_PAREN ()
#define FE_ALL(...) FE_4(FE_4(FE_4(FE_4(__VA_ARGS__))))
#define FE_4(...) FE_3(FE_3(FE_3(FE_3(__VA_ARGS__))))
#define FE_3(...) FE_2(FE_2(FE_2(FE_2(__VA_ARGS__))))
#define FE_2(...) FE_1(FE_1(FE_1(FE_1(__VA_ARGS__))))
#define FE_1(...) __VA_ARGS__

// The same with a first argument that every call gets: F(with, a) F(with, b); a few arguments only.
#define FOR_EACH_WITH(F, with, ...) __VA_OPT__(FW_ALL(FW_STEP(F, with, __VA_ARGS__)))
#define FW_STEP(F, with, x, ...) F(with, x) __VA_OPT__(FW_MORE FW_PAREN(F, with, __VA_ARGS__))
#define FW_MORE() FW_STEP
#define FW_PAREN ()
#define FW_ALL(...) FW_2(FW_2(FW_2(FW_2(__VA_ARGS__))))
#define FW_2(...) FW_1(FW_1(FW_1(FW_1(__VA_ARGS__))))
#define FW_1(...) __VA_ARGS__

// IF_PAREN(x, yes, no): yes(x) when x stands in parentheses, else no(x).
#define IF_PAREN(x, yes, no) IP_JOIN(IP_PICK_, IP_SECOND(IP_PROBE x, 0, ))(x, yes, no)
#define IP_PROBE(...) ~, 1
#define IP_SECOND(...) IP_TAKE(__VA_ARGS__)
#define IP_TAKE(a, b, ...) b
#define IP_JOIN(a, b) IP_JOINED(a, b)
#define IP_JOINED(a, b) a##b
#define IP_PICK_1(x, yes, no) yes x
#define IP_PICK_0(x, yes, no) no(x)
