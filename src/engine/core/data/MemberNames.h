#pragma once

// FOR_EACH_MEMBER(row, Class, a, b, c) gives row(Class, a), row(Class, b), row(Class, c), each with a
// comma in front. It is for tables in which each member has the same name in the file as in the code.
#define MEMBERS_AGAIN ()
#define MEMBERS_PASS(...) MEMBERS_PASS3(MEMBERS_PASS3(MEMBERS_PASS3(__VA_ARGS__)))
#define MEMBERS_PASS3(...) MEMBERS_PASS2(MEMBERS_PASS2(MEMBERS_PASS2(__VA_ARGS__)))
#define MEMBERS_PASS2(...) MEMBERS_PASS1(MEMBERS_PASS1(MEMBERS_PASS1(__VA_ARGS__)))
#define MEMBERS_PASS1(...) __VA_ARGS__
#define MEMBERS_NEXT(row, Class, name, ...)                                                                  \
    , row(Class, name) __VA_OPT__(MEMBERS_ONWARD MEMBERS_AGAIN(row, Class, __VA_ARGS__))
#define MEMBERS_ONWARD() MEMBERS_NEXT
#define FOR_EACH_MEMBER(row, Class, ...) __VA_OPT__(MEMBERS_PASS(MEMBERS_NEXT(row, Class, __VA_ARGS__)))
