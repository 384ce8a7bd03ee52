#pragma once
#include "commerce/offers/ServerTimedBundleMgr.h"
#include "popups/ModalDialogDefinition.h"

class GiftItem;

/// Shows a bundle that is sold for a limited time: one of the server's, or that of a gift on the board.
class ServerTimedOfferDefinition : public ModalDialogDefinition {
public:
    explicit ServerTimedOfferDefinition(ServerTimedBundleMgr::Bundle bundle, Shared<GiftItem> gift = {});

    ServerTimedBundleMgr::Bundle BundleDefinition;
    Shared<GiftItem> giftItem;  // none for the server's bundles
};
