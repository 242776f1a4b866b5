# Papyrus in shallow water, with its foot on default:dry_dirt.
# Drawn by `tools/classic_trees.py papyrus_on_dry_dirt`: change it there.
D default:dry_dirt force
P default:papyrus force
p default:papyrus

layer 0
D

layer 1
P

layer 2
p

layer 3-4 chance 150
p
