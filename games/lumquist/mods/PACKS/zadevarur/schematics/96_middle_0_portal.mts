# Drawn by `tools/rooms.py 96_middle_0_portal`: change it there.
A br_core:concrete_grey
B br_core:carpet_grey_1
C br_core:concrete_white
D br_core:ceiling_light_0
E br_core:wallpaper_white_2
F br_core:portal_0

layer 0
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA
AAAAAAAAAAAAAAAA

layer 1
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB
BBBBBBBBBBBBBBBB

layer 2-4
EEEEEE....EEEEEE
E..............E
E..............E
E.........EEE..E
E.........EFE..E
E..............E
................
................
................
................
E..............E
E..............E
E..............E
E..............E
E..............E
EEEEEE....EEEEEE

layer 5
EEEEEE....EEEEEE
E..............E
E..............E
E.........EEE..E
E.........EEE..E
E..............E
................
................
................
................
E..............E
E..............E
E..............E
E..............E
E..............E
EEEEEE....EEEEEE

layer 6
EEEEEE....EEEEEE
E..............E
E..............E
E..............E
E..............E
E..............E
................
................
................
................
E..............E
E..............E
E..............E
E..............E
E..............E
EEEEEE....EEEEEE

layer 7
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCDCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCDCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
CCCCCCCCCCCCCCCC
