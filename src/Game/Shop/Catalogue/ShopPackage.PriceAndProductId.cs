namespace RibbonRoom;

public abstract partial class ShopPackage
{
    public int GetPriceInCents() => Today.PriceCent ?? 0;

    public string GetProductId() => GetProductIdForPlatform("");

    public virtual string GetProductIdForPlatform(string platform) =>
        IsApplePlatform(platform) ? Today.IOSProductId : Today.AndroidProductId;

    /// <summary>Returns all product ids that the store may report for this package.</summary>
    public IEnumerable<string> GetAllProductIds()
    {
        if (!IsNonConsumable)
            return [GetProductId()];
        var (own, others) = IsApplePlatform("")
            ? (IOSProductId, Today.NonConsumableAppleIDList)
            : (AndroidProductId, Today.NonConsumableAndroidIDList);
        return new[] { GetProductId(), own }.Concat(others ?? []).Distinct();
    }

    /// <summary>Returns the store's current price. If there is none, returns its last known price or the price in the catalogue.</summary>
    public string GetPriceText()
    {
        string id = GetProductId();
        var controller = IAPController.Instance;
        var currentPrice = controller?.FindProduct(id)?.LocalPriceText;
        if (!string.IsNullOrWhiteSpace(currentPrice))
            return currentPrice;
        var savedPrice = controller?.PurchaseLedger.FindPriceInLocalCurrency(id);
        if (!string.IsNullOrEmpty(savedPrice))
            return savedPrice;
        return NumberAndDateFormatter.FormatPrice(GetPriceInCents());
    }

    /// <summary>Returns the store's price, or 0 if the store has not reported it yet.</summary>
    public decimal GetStorePrice() => IAPController.Instance?.FindProduct(GetProductId())?.Price ?? 0;

    /// <summary>Formats an amount of money in the same way as the store formats this package's price.</summary>
    public string GetPriceText(decimal amount) => NumberAndDateFormatter.FormatPriceLikeExample(GetPriceText(), GetStorePrice(), amount);

    private static bool IsApplePlatform(string platformOverride)
    {
        string platform = string.IsNullOrWhiteSpace(platformOverride) ? GeneralUtils.GetPlatformName() : platformOverride;
        return platform == GeneralUtils.IosPlatformName;
    }
}
