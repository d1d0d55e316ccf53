/*
 * Looks up the package in the current special offers by its product id and takes its contents from
 * there. If no offer lists it, the package that the player clicked last keeps it known.
 * AddOfferDetailsToPurchase settles the contents, step and gifts on the pending purchase, and
 * OnPurchaseGranted hands that purchase to the offer handler to complete. No result is stored
 * here, so each read of Contents repeats the lookup.
 */
namespace RibbonRoom;

/// <summary>A package whose contents are defined by a special offer.</summary>
public sealed partial class ShopSpecialOfferPackage : ShopPackage
{
    public override PackageContents Contents => OfferAndPackageIndex is var (offer, index) ? GetPackageContents(offer, index) : new();

    private (SpecialOfferConfig, int)? OfferAndPackageIndex => SpecialOfferHandler.Current?.FindOfferAndPackageIndex(GetProductId());

    /// <summary>The package that the player clicked last. It is known even if its offer is no longer in the configuration.</summary>
    private SpecialOfferPackageConfig? LastClickedPackage =>
        CurrentGame.Player?.PopupOffersEntity?.LastClickedOfferPackage is { } clicked && clicked.PackageID == GetProductId()
            ? clicked
            : null;

    /// <summary>
    /// The with expression makes a copy, so the configured contents keep their own EventID. The ID
    /// is 0 if the offer has no event or its event isn't found.
    /// </summary>
    public static PackageContents GetPackageContents(SpecialOfferConfig offer, int packageIndex) =>
        offer.Packages[packageIndex].Rewards.ConfiguredContents with
        {
            EventID = offer.FindEventHandler()?.ID ?? 0,
        };

    public override bool IsKnown => OfferAndPackageIndex != null || LastClickedPackage != null;

    public override bool IsOfferUnchangedSince(PendingPurchase pendingPurchase) =>
        SpecialOfferHandler.Current?.IsOfferStillAvailable(pendingPurchase) == true;

    public override void AddOfferDetailsToPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        var clickedPackage = click.SpecialOfferPackage ?? LastClickedPackage;
        var offerWithPackageIndex = SpecialOfferHandler.Current?.FindOfferAndPackageIndex(clickedPackage) ?? OfferAndPackageIndex;
        if (offerWithPackageIndex == null)
        {
            // No current offer lists the package, so the player gets what was clicked, or nothing
            // if no click is known. The offer fields of the purchase are left untouched.
            pendingPurchase.Contents = clickedPackage?.Rewards.ConfiguredContents.PickExactContentsToGrant() ?? new();
            return;
        }

        var (offer, index) = offerWithPackageIndex.Value;
        pendingPurchase.Contents = GetPackageContents(offer, index).PickExactContentsToGrant();
        pendingPurchase.Offer = CreateOfferReportValues(offer, index);
        pendingPurchase.OfferTrigger = offer.GetPurchaseReasonForAnalytics(index);
        pendingPurchase.OfferID = offer.OfferID;
        // The index counts from 0. In an offer with one paid and two free packages, buying index 0
        // unlocks the gifts at 1 and 2.
        pendingPurchase.Step = index;
        pendingPurchase.OfferRunId = SpecialOfferHandler.FindSavedOffer(offer.OfferID)?.FirstSeenTime ?? 0;
        pendingPurchase.Gifts = offer.GetGiftsUnlockedByPackage(index);
    }

    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        SpecialOfferHandler.Current!.CompletePurchase(pendingPurchase);
}
