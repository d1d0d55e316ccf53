namespace RibbonRoom;

/// <summary>A paid step of the endless trail, which says what is in it.</summary>
public sealed class ShopEndlessPackage : ShopBasePackage
{
    public override PackageContents Contents => ContentsOf(Step);

    private EndlessTreasureOfferData? Step => EndlessTreasureOfferHandler.Current?.FindStep(ID);

    public override string DescribeTrigger(PurchaseClick click, string board) => ReportEvent.TriggerPrefix.Meta.Value;

    public override string NameSale(string product) => $"purchase_{product}";

    public override bool IsKnown => Step != null;

    public override bool IsAwaited(PendingPurchase slip) => EndlessTreasureOfferHandler.Current?.IsAwaited(slip) == true;

    public override void Describe(PendingPurchase slip, PurchaseClick click)
    {
        base.Describe(slip, click);
        var trail = EndlessTreasureOfferHandler.Current!;
        slip.Turn = trail.CycleEnd;
        slip.Step = trail.IsOpen(ID) ? trail.EndlessIndex : EndlessTreasureOfferHandler.NoStep;
        if (trail.IsOpen(ID))
            slip.Gifts = [.. trail.GetGiftsBehind().Select(gift => ContentsOf(gift).Settle())];
    }

    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid) => EndlessTreasureOfferHandler.Current!.Book(ID);

    private static PackageContents ContentsOf(EndlessTreasureOfferData? step) =>
        PackageContents.Of(step.Read()) with
        {
            UnlimitedEnergyLevel = step?.UnlimitedEnergy?.Level ?? 0,
        };
}

public sealed partial class IAPPackagesConfig
{
    /// <summary>Players of the first balance group never meet these.</summary>
    public static readonly IReadOnlyList<int> NotForFirstGroup = [126, 127];

    /// <summary>The paid steps of the trail, the dearest last.</summary>
    public List<ShopEndlessPackage> GetEndlessPackages() =>
        [
            .. Packages
                .OfType<ShopEndlessPackage>()
                .Where(package => BalanceConfig.GetBalanceGroup() > 0 || !NotForFirstGroup.Contains(package.ID))
                .OrderBy(package => package.GetPriceCent()),
        ];
}
