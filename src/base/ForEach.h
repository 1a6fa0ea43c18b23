#pragma once
// FOR_EACH(m, a, b, c) writes m(a) m(b) m(c), for up to 340 names: four in each round. Each EXPAND level multiplies the
// rounds by four, and the compile time.
#define PARENTHESES ()
#define EXPAND(...) EXPAND3(EXPAND3(EXPAND3(EXPAND3(__VA_ARGS__))))
#define EXPAND3(...) EXPAND2(EXPAND2(EXPAND2(EXPAND2(__VA_ARGS__))))
#define EXPAND2(...) EXPAND1(EXPAND1(EXPAND1(EXPAND1(__VA_ARGS__))))
#define EXPAND1(...) __VA_ARGS__
#define FOR_EACH(m, ...) __VA_OPT__(EXPAND(FOR_EACH_1(m, __VA_ARGS__)))
#define FOR_EACH_1(m, a, ...) m(a) __VA_OPT__(FOR_EACH_2(m, __VA_ARGS__))
#define FOR_EACH_2(m, a, ...) m(a) __VA_OPT__(FOR_EACH_3(m, __VA_ARGS__))
#define FOR_EACH_3(m, a, ...) m(a) __VA_OPT__(FOR_EACH_4(m, __VA_ARGS__))
#define FOR_EACH_4(m, a, ...) m(a) __VA_OPT__(FOR_EACH_AGAIN PARENTHESES(m, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_1
