/* The library's own code stands in a section of its own, behind the entry stubs: what runs in inner loops lies on
   neighbouring pages, and profilers and debuggers tell it from what only leads there. */
SECTIONS { ZEQCODE : { *.cpp.o(.text .text.*) } } INSERT AFTER .text;
