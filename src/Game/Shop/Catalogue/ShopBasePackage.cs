namespace RibbonRoom;

/// <summary>Something the store sells for money: its entry in the catalogue, and what its kind does beyond giving its contents.</summary>
public abstract partial class ShopBasePackage : PackageEntry
{
    [ContentReference(ContentReferenceKind.Text)]
    public string Name = "";

    [ContentReference(ContentReferenceKind.Text)]
    public string Description = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string Image = "";
    public bool IsNonConsumable;

    /// <summary>A report of its own to the service that knows the advertisements.</summary>
    public string SaleEvent = "";

    /// <summary>Granted together with this one.</summary>
    public ShopBasePackage? ExtraPackage;

    /// <summary>The variant for players who have bought before, unless there is a ladder of them.</summary>
    public ShopBasePackage? PurchaserPackage;

    /// <summary>The offer of which this is a variant.</summary>
    public ShopBasePackage? RootPackage;

    public List<ShopBasePackage?> PurchaserTierPackages = [];

    public Sprite? ItemImage => Image == "" ? null : Sprite.Get(Image);
    public bool EndsAds => this is ShopNoAdsPackage || ExtraPackage is ShopNoAdsPackage;

    /// <summary>With all that the balance says of it.</summary>
    public PackageEntry Today
    {
        get
        {
            var overrides = CurrentGame.Balance.BalanceShopConfig.Packages.Where(entry => entry.ID == ID);
            return overrides.Append(this).Aggregate((merged, next) => merged.WithDefaultsFrom(next));
        }
    }

    public virtual PackageContents Contents => Today.OwnContents;

    /// <summary>What it is called where nothing else says what is in it.</summary>
    public virtual string Title => Localizer.GetText(Name);

    /// <summary>The offer that sells it, if it is one with a name of its own.</summary>
    public virtual ReportedOffer? ReportedOffer => null;

    /// <summary>In reports, where its gems come from, unless that is the purchase.</summary>
    public virtual string? GemTrigger => null;

    /// <summary>In reports, why the player buys it.</summary>
    /// <param name="click">The press on its price.</param>
    /// <param name="boardPrefix">Names the event's board on which that was, if any.</param>
    public virtual string GetPurchaseReason(PurchaseClick click, string boardPrefix) =>
        boardPrefix + PendingPurchase.GetPurchaseLocation(click);

    /// <summary>The report of its own, by the product that was bought; null for none.</summary>
    public virtual string? GetSaleEventName(string productId) => SaleEvent == "" ? null : SaleEvent;

    /// <summary>Bought on the board of an event, its energy goes to that event.</summary>
    public virtual bool PaysEventEnergy => true;

    /// <summary>Whether anything says what is in it. An order that nobody noted down has to wait for that.</summary>
    public virtual bool IsKnown => true;

    /// <summary>Notes what stands beside the price, and what sells it.</summary>
    public virtual void FillPendingPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        pendingPurchase.Contents = Contents.ResolveRandomAmounts();
        pendingPurchase.Offer = ReportedOffer;
    }

    /// <summary>Whether what sold it still stands as it did then. If not, the order moves nothing there, and its gifts come along.</summary>
    public virtual bool IsOfferUnchanged(PendingPurchase pendingPurchase) => true;

    /// <summary>What an awaited sale changes besides giving the contents. It reaches the disk together with them.</summary>
    public virtual void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents) { }

    /// <summary>Thanks the player and shows her what she has got.</summary>
    public virtual void ShowPurchaseComplete(PackageContents grantedContents, PendingPurchase pendingPurchase)
    {
        PopupManager.Close<ShopLoadingPopup>();
        PopupManager.Open<PurchaseCompletePopup>(popup => popup.Initialize(this, grantedContents, pendingPurchase));
    }

    public int GetPriceCent() => Today.PriceCent ?? 0;

    public string GetProductId() => GetProductIdForPlatform("");

    public virtual string GetProductIdForPlatform(string platform) =>
        IsApplePlatform(platform) ? Today.IOSPackageID : Today.AndroidPackageID;

    /// <summary>The products under which the store knows it: one that is bought for good keeps those of earlier days.</summary>
    public IEnumerable<string> GetAllProductIds()
    {
        if (!IsNonConsumable)
            return [GetProductId()];
        var (own, others) = IsApplePlatform("")
            ? (IOSPackageID, Today.NonConsumableAppleIDList)
            : (AndroidPackageID, Today.NonConsumableAndroidIDList);
        return new[] { GetProductId(), own }.Concat(others ?? []).Distinct();
    }

    /// <summary>The store's price, else the last one it named, else the list price.</summary>
    public string GetPriceText()
    {
        string id = GetProductId();
        var controller = IAPController.Instance;
        var currentPrice = controller?.FindProduct(id)?.LocalPrice;
        if (!string.IsNullOrWhiteSpace(currentPrice))
            return currentPrice;
        var savedPrice = controller?.PurchaseLedger.FindLocalPrice(id);
        if (!string.IsNullOrEmpty(savedPrice))
            return savedPrice;
        return Written.FormatPrice(GetPriceCent());
    }

    /// <summary>0 until the store has named it.</summary>
    public decimal GetStorePrice() => IAPController.Instance?.FindProduct(GetProductId())?.Price ?? 0;

    /// <summary>Another price, written as the store writes this package's own.</summary>
    public string GetPriceText(decimal price) => Written.FormatPriceLikeExample(GetPriceText(), GetStorePrice(), price);

    /// <summary>The next variant for a payer; none when the ladder is used up.</summary>
    public ShopBasePackage? FindVariantForPayer(MetaEntity? metaEntity)
    {
        if (metaEntity is null || PurchaserTierPackages.Count == 0)
            return PurchaserPackage;
        int firstTier = metaEntity.HasPurchased(this) ? 1 : 0;
        return PurchaserTierPackages.Skip(firstTier).FirstOrDefault(tier => tier != null && !metaEntity.HasPurchased(tier));
    }

    private static bool IsApplePlatform(string platformOverride)
    {
        string platform = string.IsNullOrWhiteSpace(platformOverride) ? GeneralUtils.GetPlatformName() : platformOverride;
        return platform == GeneralUtils.PlatformIOS;
    }
}
