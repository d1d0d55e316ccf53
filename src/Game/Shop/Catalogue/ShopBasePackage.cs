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
    public PackageEntry Today =>
        CurrentGame.Balance.BalanceShopConfig.Packages.Where(entry => entry.ID == ID).Append(this).Aggregate((above, below) => above.Over(below));

    public virtual PackageContents Contents => Today.Goods;

    /// <summary>What it is called where nothing else says what is in it.</summary>
    public virtual string Title => Localizer.Text(Name);

    /// <summary>The offer that sells it, if it is one with a name of its own.</summary>
    public virtual ReportedOffer? ReportedOffer => null;

    /// <summary>In reports, where its gems come from, unless that is the purchase.</summary>
    public virtual string? GemTrigger => null;

    /// <summary>In reports, why the player buys it.</summary>
    /// <param name="click">The press on its price.</param>
    /// <param name="board">Names the event's board on which that was, if any.</param>
    public virtual string DescribeTrigger(PurchaseClick click, string board) => board + PendingPurchase.EntryPointOf(click);

    /// <summary>The report of its own, by the product that was bought; null for none.</summary>
    public virtual string? NameSale(string product) => SaleEvent == "" ? null : SaleEvent;

    /// <summary>Bought on the board of an event, its energy goes to that event.</summary>
    public virtual bool PaysEventEnergy => true;

    /// <summary>Whether anything says what is in it. An order that nobody noted down has to wait for that.</summary>
    public virtual bool IsKnown => true;

    /// <summary>Notes what stands beside the price, and what sells it.</summary>
    public virtual void Describe(PendingPurchase slip, PurchaseClick click) => (slip.Contents, slip.Offer) = (Contents.Settle(), ReportedOffer);

    /// <summary>Whether what sold it still stands as it did then. If not, the order moves nothing there, and its gifts come along.</summary>
    public virtual bool IsAwaited(PendingPurchase slip) => true;

    /// <summary>What an awaited sale changes besides giving the contents. It reaches the disk together with them.</summary>
    public virtual void Book(BoardEntity player, PendingPurchase slip, PackageContents paid) { }

    /// <summary>Thanks the player and shows her what she has got.</summary>
    public virtual void ShowThanks(PackageContents paid, PendingPurchase slip)
    {
        PopupManager.Close<ShopLoadingPopup>();
        PopupManager.Open<PurchaseCompletePopup>(popup => popup.Initialize(this, paid, slip));
    }

    public int GetPriceCent() => Today.PriceCent ?? 0;

    public string GetPlatformBasedPackageID() => GetPlatformPackageID("");

    public virtual string GetPlatformPackageID(string platformOverride) =>
        IsApple(platformOverride) ? Today.IOSPackageID : Today.AndroidPackageID;

    /// <summary>The products under which the store knows it: one that is bought for good keeps those of earlier days.</summary>
    public IEnumerable<string> GetProductIDs()
    {
        if (!IsNonConsumable)
            return [GetPlatformBasedPackageID()];
        var (own, others) = IsApple("")
            ? (IOSPackageID, Today.NonConsumableAppleIDList)
            : (AndroidPackageID, Today.NonConsumableAndroidIDList);
        return new[] { GetPlatformBasedPackageID(), own }.Concat(others ?? []).Distinct();
    }

    /// <summary>The store's price, else the last one it named, else the list price.</summary>
    public string GetPurchasePrice()
    {
        var (controller, id) = (IAPController.Instance, GetPlatformBasedPackageID());
        if (controller?.GetProductWithId(id)?.LocalPrice is { } current && !string.IsNullOrWhiteSpace(current))
            return current;
        if (controller?.Ledger.GetLocalPriceWithId(id) is { Length: > 0 } saved)
            return saved;
        return Written.Price(GetPriceCent());
    }

    /// <summary>0 until the store has named it.</summary>
    public decimal GetPackagePrice() => IAPController.Instance?.GetProductWithId(GetPlatformBasedPackageID())?.Price ?? 0;

    /// <summary>Another price, written as the store writes this package's own.</summary>
    public string GetPurchasePrice(decimal price) => Written.PriceLike(GetPurchasePrice(), GetPackagePrice(), price);

    /// <summary>The next variant for a payer; none when the ladder is used up.</summary>
    public ShopBasePackage? GetPurchaserPackage(MetaEntity? metaEntity)
    {
        if (metaEntity is null || PurchaserTierPackages.Count == 0)
            return PurchaserPackage;
        return PurchaserTierPackages
            .Skip(metaEntity.HasBought(this) ? 1 : 0)
            .FirstOrDefault(tier => tier != null && !metaEntity.HasBought(tier));
    }

    private static bool IsApple(string platformOverride) =>
        (string.IsNullOrWhiteSpace(platformOverride) ? GeneralUtils.GetPlatformName() : platformOverride) == GeneralUtils.PlatformIOS;
}
