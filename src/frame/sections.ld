/* The library's own code stands in a section of its own, behind the entry stubs. */
SECTIONS { ZEQCODE : { *.cpp.o(.text .text.*) } } INSERT AFTER .text;
