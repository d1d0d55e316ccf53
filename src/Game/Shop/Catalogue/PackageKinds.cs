using static RibbonRoom.BalanceShopConfigModel;

namespace RibbonRoom;

/// <summary>A pack of gems, to which the balance may add items.</summary>
public sealed class ShopGemPackage : ShopBaseSpecialOffer
{
    public int GemAmount;

    public int FetchedGemAmount => Remote?.GemAmount ?? GemAmount;
    public List<GameItemReward> FetchedItemsExtra => Remote?.Items ?? [];
    public override PackageContents Contents => new(FetchedGemAmount) { Items = FetchedItemsExtra.ConvertAll(ToExtra) };
    public override string Title =>
        ExtraPackage is null ? $"{FetchedGemAmount} {Localizer.Text($"key_shop_currency_{(int)CollectableType.Gem}")}" : base.Title;
    protected override BalanceGemPackageModel? Remote => EntryIn(Balance.GemPackageList);

    private static BundleItemExtra ToExtra(GameItemReward reward)
    {
        var item = StringUtils.ParseSetIDAndLevelItemInfo(reward.SetIDLevel);
        return new()
        {
            SetID = item.SetID,
            LevelID = item.Level,
            Amount = reward.Quantity,
            Odds = reward.QuantityWeightList is { Count: > 0 } odds ? odds : null,
        };
    }
}

/// <summary>Gems with items and boosters.</summary>
public sealed class ShopBundlePackage : ShopBasePackage
{
    public int GemAmount;
    public List<BundleItemExtra> BundleItemsExtra = [];
    public List<BundleBoosterExtra> BundleBoosterItemsExtra = [];

    public override PackageContents Contents =>
        new(Remote?.GemAmount ?? GemAmount)
        {
            Boosters = Remote?.BundleBoosterItemsExtra ?? BundleBoosterItemsExtra,
            Items = Remote?.BundleItemsExtra ?? BundleItemsExtra,
        };

    protected override BalanceBundlePackageModel? Remote => EntryIn(Balance.BundlePackageList);
}

/// <summary>Gems, energy and the same number of every booster.</summary>
public sealed class ShopGemEnergyBundlePackage : ShopBaseSpecialOffer
{
    private const int BoosterKinds = 4;

    public int GemAmount,
        EnergyAmount,
        BoosterCount;

    public override PackageContents Contents =>
        new(Remote?.GemAmount ?? GemAmount, Remote?.EnergyAmount ?? EnergyAmount)
        {
            Boosters = PackageContents.BoostersOf(Enumerable.Repeat(Remote?.BoosterCount ?? BoosterCount, BoosterKinds)),
        };

    protected override BalanceGemEnergyBundleModel? Remote => EntryIn(Balance.GemEnergyBundleList);
}

/// <summary>Gems, energy and a count for each booster.</summary>
public sealed class ShopGemEnergyBoosterPackage : ShopBaseSpecialOffer
{
    public int GemAmount,
        EnergyAmount;
    public List<int> BoosterCountById = [];

    public override PackageContents Contents =>
        new(Remote?.GemAmount ?? GemAmount, Remote?.EnergyAmount ?? EnergyAmount)
        {
            Boosters = PackageContents.BoostersOf(Remote?.BoosterCountById ?? BoosterCountById),
        };

    protected override BalanceGemEnergyBoosterModel? Remote => EntryIn(Balance.GemEnergyBoosterList);

    public override void Book(BoardEntity player, OrderSlip slip, PackageContents paid) => PopupManager.Forget<IReturnsAfterShop>();
}

/// <summary>More room in the bag, with gems and energy.</summary>
public sealed class ShopInventorySlotPackage : ShopBaseSpecialOffer
{
    public int SlotCount,
        GemAmount,
        EnergyAmount;

    public int FetchedSlotCount => Remote?.SlotCount ?? SlotCount;
    public int FetchedGemAmount => Remote?.GemAmount ?? GemAmount;
    public int FetchedEnergyAmount => Remote?.EnergyAmount ?? EnergyAmount;
    public override PackageContents Contents => new(FetchedGemAmount, FetchedEnergyAmount) { Slots = FetchedSlotCount };
    protected override BalanceInventorySlotPackageModel? Remote => EntryIn(Balance.InventorySlotPackageList);

    public override void Book(BoardEntity player, OrderSlip slip, PackageContents paid)
    {
        if (PopupManager.IsGameplayActive)
            PopupManager.OpenLater<InventoryPopup>(popup => popup.Initialize());
    }
}

/// <summary>The pack offered when the energy runs out.</summary>
public sealed class ShopOutOfEnergyPackage : ShopBaseSpecialOffer
{
    public int GemAmount,
        EnergyAmount;

    public override PackageContents Contents => new(Remote?.GemAmount ?? GemAmount, Remote?.EnergyAmount ?? EnergyAmount);
    protected override BalanceOutOfEnergyPackageModel? Remote => EntryIn(Balance.OutOfEnergyPackageList);

    /// <summary>One that was bought yesterday takes none of today's.</summary>
    public override void Book(BoardEntity player, OrderSlip slip, PackageContents paid)
    {
        if (DateUtils.ReturnDaysSinceTimeParallel(slip.Time) == 0)
            player.GetShopEntity().OutOfEnergyPackEntity.PackPurchased();
    }
}

/// <summary>Energy with one kind of booster.</summary>
public sealed class EnergyPopupOfferPackage : ShopBaseSpecialOffer
{
    public int EnergyAmount,
        BoosterId,
        BoosterCount;

    public override PackageContents Contents =>
        new(Energy: Remote?.EnergyAmount ?? EnergyAmount)
        {
            Boosters = [new() { BoosterID = Remote?.BoosterId ?? BoosterId, Amount = Remote?.BoosterCount ?? BoosterCount }],
        };

    protected override BalanceEnergyPopupPackageModel? Remote => EntryIn(Balance.EnergyPopupPackageList);

    public override void Book(BoardEntity player, OrderSlip slip, PackageContents paid)
    {
        if (slip.FindEvent(player) is null)
            (player.User.EnergizedBundlePurchasedBefore, player.User.EnergizedBundlePurchasedTime) = (true, DateUtils.CurrentMillisecond());
        PopupManager.Forget<IReturnsAfterShop>();
    }
}

/// <summary>The end of ads between screens.</summary>
public sealed class ShopNoAdsPackage : ShopBasePackage;

/// <summary>What is left of a package that is no longer sold, and been paid for: its slip.</summary>
public sealed class ShopSoldPackage : ShopBasePackage
{
    private readonly string _product;

    public ShopSoldPackage(OrderSlip slip) =>
        (_product, ID, PriceCent, Image) = (slip.ProductID, slip.PackageID, slip.PriceCent, "shop/bundle-2");

    public override bool IsAwaited(OrderSlip slip) => false;

    public override string GetPlatformPackageID(string platformOverride) => _product;
}
