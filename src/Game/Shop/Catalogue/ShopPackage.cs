namespace RibbonRoom;

/// <summary>A package that is sold for money. Derived classes define what a purchase does besides granting the contents.</summary>
public abstract partial class ShopPackage : PackageConfig
{
    [ContentReference(ContentReferenceKind.Text)]
    public string Name = "";

    [ContentReference(ContentReferenceKind.Text)]
    public string Description = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string Image = "";
    public bool IsNonConsumable;

    /// <summary>
    /// The name of an additional report that is sent to the attribution service when the package is sold. Empty if there is none.
    /// </summary>
    public string SaleEvent = "";

    /// <summary>A second package that is granted together with this package.</summary>
    public ShopPackage? ExtraPackage;

    /// <summary>
    /// The variant of this package for players who have bought something before. Not used if <see cref="PurchaserTierPackages"/> has
    /// entries.
    /// </summary>
    public ShopPackage? PurchaserPackage;

    /// <summary>The original offer, if this package is a variant.</summary>
    public ShopPackage? RootPackage;

    public List<ShopPackage?> PurchaserTierPackages = [];

    public Sprite? ItemImage => Image == "" ? null : Sprite.Get(Image);
    public bool EndsAds => this is ShopNoAdsPackage || ExtraPackage is ShopNoAdsPackage;

    /// <summary>The package's current values: those from the catalogue, changed by the overrides in the player's balance values.</summary>
    public PackageConfig Today
    {
        get
        {
            var overrides = CurrentGame.Balance.ShopPackagesConfig.Packages.Where(entry => entry.ID == ID);
            return overrides.Append(this).Aggregate((merged, next) => merged.CopyWithMissingValuesFrom(next));
        }
    }

    public virtual PackageContents Contents => Today.ConfiguredContents;

    /// <summary>The title for places that do not show the contents.</summary>
    public virtual string Title => Localizer.GetText(Name);

    /// <summary>How reports describe the offer that sells this package, or null if it is not part of a reported offer.</summary>
    public virtual OfferReportValues? ReportedOffer => null;

    /// <summary>
    /// The reason that is reported when the player gets the package's gems. If null, the reason for the purchase is reported.
    /// </summary>
    public virtual string? GemTrigger => null;

    /// <summary>Returns why the player buys the package, for reports.</summary>
    /// <param name="boardPrefix">A prefix that names the event, if the player clicked on an event board.</param>
    public virtual string GetPurchaseReasonForAnalytics(PurchaseClick click, string boardPrefix) =>
        boardPrefix + PendingPurchase.GetPurchaseReasonForAnalytics(click);

    /// <summary>Returns the name of the additional report that is sent when this product is sold, or null if there is none.</summary>
    public virtual string? FindNameOfExtraReportAfterPurchase(string productId) => SaleEvent == "" ? null : SaleEvent;

    /// <summary>True if the energy in the package goes to an event when the player buys it on the board of that event.</summary>
    public virtual bool PaysEventEnergy => true;

    /// <summary>
    /// True if the game knows the contents of the package. If not, a paid order can be granted only if a pending purchase with its contents
    /// was saved.
    /// </summary>
    public virtual bool IsKnown => true;

    /// <summary>Stores in the pending purchase what was offered to the player, and by which offer.</summary>
    public virtual void AddOfferDetailsToPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        pendingPurchase.Contents = Contents.PickExactContentsToGrant();
        pendingPurchase.Offer = ReportedOffer;
    }

    /// <summary>
    /// True if the offer is still at the step at which the player clicked the price. If not, the purchase does not advance the offer to its
    /// next step, and the player also gets the free gifts that belong to the clicked step.
    /// </summary>
    public virtual bool IsOfferUnchangedSince(PendingPurchase pendingPurchase) => true;

    /// <summary>
    /// Applies what a purchase does besides granting the contents, for example ending the offer. These changes are saved together with the
    /// contents.
    /// </summary>
    public virtual void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents) { }

    /// <summary>Removes queued popups that the player no longer needs after the purchase, or queues another one.</summary>
    public virtual void UpdateQueuedPopupsAfterPurchase() { }

    /// <summary>True if <see cref="ShowPurchase"/> can't show this package together with others that were granted at the same time.</summary>
    public virtual bool HasOwnPurchasePopup => false;

    public virtual void ShowPurchase(PackageContents grantedContents, PendingPurchase pendingPurchase)
    {
        PopupManager.Close<ShopLoadingPopup>();
        PopupManager.Open<PurchaseCompletePopup>(popup => popup.Initialize(this, grantedContents, pendingPurchase));
    }

    /// <summary>Creates the entry of the purchase history, with the current name and price.</summary>
    public CompletedPurchaseEntity CreateCompletedPurchase() =>
        new()
        {
            ID = ID,
            Name = Name,
            PriceCent = GetPriceInCents(),
            AndroidPackageID = GetProductIdForPlatform(GeneralUtils.AndroidPlatformName),
            IOSPackageID = GetProductIdForPlatform(GeneralUtils.IosPlatformName),
            PurchaseTime = DateUtils.GetCurrentUnixMilliseconds(),
            PurchaseVersion = App.Version,
        };

    /// <summary>
    /// Returns the next variant of the offer for a player who has bought something before, or null if there is none left.
    /// </summary>
    public ShopPackage? FindNextOfferVariantForPayingPlayer(MetaEntity? metaEntity)
    {
        if (metaEntity is null || PurchaserTierPackages.Count == 0)
            return PurchaserPackage;
        int firstTier = metaEntity.HasPurchasedPackage(this) ? 1 : 0;
        return PurchaserTierPackages.Skip(firstTier).FirstOrDefault(tier => tier != null && !metaEntity.HasPurchasedPackage(tier));
    }
}
