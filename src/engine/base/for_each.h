/*
 * Repeats a macro over an argument list by forcing the preprocessor to scan its own output again
 * and again, each scan releasing one more step.
 */
#pragma once
// FOR_EACH(M, a, b) is M(a) M(b); FOR_EACH_WITH(M, x, a, b) is M(x, a) M(x, b). Up to some 340 arguments.
#define FOR_EACH_PARENS ()
// Each tier multiplies the scans by four: 256 at the bottom, and 64 + 16 + 4 + 1 above.
#define FOR_EACH_SCAN(...) FOR_EACH_SCAN4(FOR_EACH_SCAN4(FOR_EACH_SCAN4(FOR_EACH_SCAN4(__VA_ARGS__))))
#define FOR_EACH_SCAN4(...) FOR_EACH_SCAN3(FOR_EACH_SCAN3(FOR_EACH_SCAN3(FOR_EACH_SCAN3(__VA_ARGS__))))
#define FOR_EACH_SCAN3(...) FOR_EACH_SCAN2(FOR_EACH_SCAN2(FOR_EACH_SCAN2(FOR_EACH_SCAN2(__VA_ARGS__))))
#define FOR_EACH_SCAN2(...) FOR_EACH_SCAN1(FOR_EACH_SCAN1(FOR_EACH_SCAN1(FOR_EACH_SCAN1(__VA_ARGS__))))
#define FOR_EACH_SCAN1(...) __VA_ARGS__

#define FOR_EACH(Macro, ...) __VA_OPT__(FOR_EACH_SCAN(FOR_EACH_STEP(Macro, __VA_ARGS__)))
// A macro is not expanded inside itself, so the next step is only spelled out as a name apart from
// its parentheses; the following scan joins them.
#define FOR_EACH_STEP(Macro, first, ...) Macro(first) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_PARENS(Macro, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP

#define FOR_EACH_WITH(Macro, with, ...) __VA_OPT__(FOR_EACH_SCAN(FOR_EACH_WITH_STEP(Macro, with, __VA_ARGS__)))
#define FOR_EACH_WITH_STEP(Macro, with, first, ...) \
    Macro(with, first) __VA_OPT__(FOR_EACH_WITH_AGAIN FOR_EACH_PARENS(Macro, with, __VA_ARGS__))
#define FOR_EACH_WITH_AGAIN() FOR_EACH_WITH_STEP
