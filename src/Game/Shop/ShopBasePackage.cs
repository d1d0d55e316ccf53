/*
 * Describes a product by its store IDs and price, and leaves it to each concrete package to work
 * out its rewards from the board data.
 */
namespace VevazAzovaz.Shop;

/// <summary>Something the store sells for money.</summary>
public abstract partial class ShopBasePackage
{
    public int ID;
    public string Name = "";
    public int PriceCent;
    public string AndroidPackageID = "";
    public string IOSPackageID = "";
    public ShopBasePackage? RootPackage;

    public string GetPlatformBasedPackageID() => AndroidPackageID;

    /// <summary>
    /// Subclasses can charge another price, so read it here and not from the field.
    /// </summary>
    public virtual int GetPriceCent() => PriceCent;

    public virtual bool IsBundleOrDailyBundlePackage() => false;

    public abstract List<RewardData> GetRewards(BoardData boardData, List<object>? additionalParams);
}

/// <summary>A pack of gems and nothing else.</summary>
public abstract partial class ShopGemPackage : ShopBasePackage;
