#pragma once
// FOR_EACH(m, a, b, c) writes m(a) m(b) m(c), for up to 341 names. Each EXPAND level multiplies the reach by four.
#define PARENTHESES ()
#define EXPAND(...) EXPAND4(EXPAND4(EXPAND4(EXPAND4(__VA_ARGS__))))
#define EXPAND4(...) EXPAND3(EXPAND3(EXPAND3(EXPAND3(__VA_ARGS__))))
#define EXPAND3(...) EXPAND2(EXPAND2(EXPAND2(EXPAND2(__VA_ARGS__))))
#define EXPAND2(...) EXPAND1(EXPAND1(EXPAND1(EXPAND1(__VA_ARGS__))))
#define EXPAND1(...) __VA_ARGS__
#define FOR_EACH(m, ...) __VA_OPT__(EXPAND(FOR_EACH_STEP(m, __VA_ARGS__)))
#define FOR_EACH_STEP(m, a, ...) m(a) __VA_OPT__(FOR_EACH_AGAIN PARENTHESES(m, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP
