#pragma once

namespace brenmoor::carts {

void load_rails();
void load_cart();

}  // namespace brenmoor::carts
