namespace RibbonRoom;

/// <summary>A package that pays for a step of the trail. The step defines the contents.</summary>
public sealed class ShopEndlessTreasurePackage : ShopBasePackage
{
    public override PackageContents Contents => GetContents(TrailStep);

    private RewardBundleData? TrailStep => EndlessTreasureHandler.Current?.FindStepOfPackage(ID);

    public override string GetPurchaseReason(PurchaseClick click, string boardPrefix) => AnalyticsEvents.ReportReasonPrefix.Meta.Value;

    public override string FindAdditionalSaleReportName(string productId) => $"purchase_{productId}";

    public override bool IsKnown => TrailStep != null;

    public override bool IsOfferUnchanged(PendingPurchase pendingPurchase) =>
        EndlessTreasureHandler.Current?.DoesPurchasePayOpenStep(pendingPurchase) == true;

    public override void AddOfferDetailsToPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        base.AddOfferDetailsToPurchase(pendingPurchase, click);
        var trail = EndlessTreasureHandler.Current!;
        pendingPurchase.Turn = trail.CycleEndMs;
        if (!trail.DoesOpenStepSellPackage(ID))
        {
            pendingPurchase.Step = EndlessTreasureHandler.IndexWithoutOpenStep;
            return;
        }
        pendingPurchase.Step = trail.OpenStepIndex;
        pendingPurchase.Gifts = [.. trail.GetFreeStepsAfterOpenStep().Select(gift => GetContents(gift).PickRandomAmounts())];
    }

    public override void OnPurchaseGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        EndlessTreasureHandler.Current!.CompletePackagePurchase(ID);

    private static PackageContents GetContents(RewardBundleData? step) =>
        PackageContents.CreateFromRewards(step.GetValidRewards()) with
        {
            UnlimitedEnergyLevel = step?.UnlimitedEnergy?.Level ?? 0,
        };
}

public sealed partial class IAPPackagesConfig
{
    public static readonly IReadOnlyList<int> PackageIdsHiddenFromFirstBalanceGroup = [126, 127];

    /// <summary>Returns the packages of the trail, the most expensive last.</summary>
    public List<ShopEndlessTreasurePackage> GetEndlessTreasurePackages() =>
        [
            .. Packages
                .OfType<ShopEndlessTreasurePackage>()
                .Where(package => BalanceConfig.GetBalanceGroupNumber() > 0 || !PackageIdsHiddenFromFirstBalanceGroup.Contains(package.ID))
                .OrderBy(package => package.GetPriceInCents()),
        ];
}
