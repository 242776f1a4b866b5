# Papyrus in shallow water, with its foot on default:dry_dirt.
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
