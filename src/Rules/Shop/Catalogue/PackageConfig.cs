using System.Reflection;

namespace RibbonRoom;

/// <summary>
/// The configured values of a package. They come from the catalogue, from the remote balance values or from an offer. A value is null if
/// its source does not set it.
/// </summary>
public class PackageConfig
{
    private const int BoosterTypeCount = 4;

    private static readonly FieldInfo[] ConfigFields = typeof(PackageConfig).GetFields(BindingFlags.Public | BindingFlags.Instance);

    public int ID;
    public int? PriceCent;

    /// <summary>The product ids of the package in the two phone stores.</summary>
    public string? SerializedAndroidPackageID;
    public string? SerializedIOSPackageID;

    /// <summary>Additional product ids of a package that can be bought only once, for example from earlier versions of the game.</summary>
    public List<string>? NonConsumableAndroidIDList;
    public List<string>? NonConsumableAppleIDList;

    /// <summary>
    /// The amount of event currency in the package. It belongs to the event whose offer sells the package, so only special offers can
    /// contain it.
    /// </summary>
    public int? EventCurrency;
    public int? GemAmount;
    public int? EnergyAmount;

    /// <summary>Additional inventory slots.</summary>
    public int? SlotCount;

    /// <summary>The number of boosters of each type. Entry i belongs to the booster with id i + 1.</summary>
    public List<int>? BoosterCountById;
    public List<PackageBooster>? BundleBoosterItemsExtra;

    /// <summary>The count of the booster <see cref="BoosterId"/>, or of every booster if no id is set.</summary>
    public int? BoosterCount;
    public int? BoosterId;
    public List<PackageItem>? BundleItemsExtra;

    /// <summary>Items that may have a random amount.</summary>
    public List<ConfiguredItemReward>? Items;

    public int? TierNo;
    public int? TierIndex;

    [JsonIgnore]
    public string AndroidProductId =>
        BuildConfig.Instance.GetShopPackageIdPrefix(GeneralUtils.AndroidPlatformName) + SerializedAndroidPackageID;

    [JsonIgnore]
    public string IOSProductId => BuildConfig.Instance.GetShopPackageIdPrefix(GeneralUtils.IosPlatformName) + SerializedIOSPackageID;

    /// <summary>The contents of the package, as far as they are configured here.</summary>
    [JsonIgnore]
    public PackageContents ConfiguredContents =>
        new(GemAmount ?? 0, EnergyAmount ?? 0)
        {
            EventCurrency = EventCurrency ?? 0,
            Slots = SlotCount ?? 0,
            Boosters = GetBoosters(),
            Items = [.. BundleItemsExtra ?? [], .. (Items ?? []).Select(CreatePackageItem)],
        };

    /// <summary>Returns a copy in which missing values are taken from <paramref name="fallback"/>.</summary>
    public PackageConfig CopyWithMissingValuesFrom(PackageConfig fallback)
    {
        PackageConfig both = new();
        foreach (var member in ConfigFields)
        {
            var ownValue = member.GetValue(this);
            bool isSet = ownValue is not (null or "");
            member.SetValue(both, isSet ? ownValue : member.GetValue(fallback));
        }
        return both;
    }

    private List<PackageBooster> GetBoosters()
    {
        List<PackageBooster> boosters = [.. BundleBoosterItemsExtra ?? []];
        for (int i = 0; i < BoosterCountById?.Count; i++)
            boosters.Add(CreatePackageBooster(i + 1, BoosterCountById[i]));
        IEnumerable<int> idsWithSameCount = BoosterId is { } id ? [id] : Enumerable.Range(1, BoosterTypeCount);
        foreach (int boosterId in idsWithSameCount)
            boosters.Add(CreatePackageBooster(boosterId, BoosterCount ?? 0));
        boosters.RemoveAll(booster => booster.Amount <= 0);
        return boosters;
    }

    private static PackageBooster CreatePackageBooster(int id, int count) => new() { BoosterID = id, Amount = count };

    private static PackageItem CreatePackageItem(ConfiguredItemReward reward)
    {
        var item = reward.ToItemInfo();
        return new()
        {
            SetID = item.SetID,
            LevelID = item.Level,
            Amount = reward.Quantity,
            AmountWeights = reward.QuantityWeightList is { Count: > 0 } odds ? odds : null,
        };
    }
}

public class PackageItem
{
    public int LevelID;
    public int SetID;
    public int Amount = 1;

    /// <summary>
    /// The possible amounts of the item and their chances, if the amount is random. The amount is picked when the package is bought.
    /// </summary>
    [JsonIgnore]
    public List<RewardAmountWeight>? AmountWeights;
}

public class PackageBooster
{
    public int BoosterID;
    public int Amount = 1;
}
