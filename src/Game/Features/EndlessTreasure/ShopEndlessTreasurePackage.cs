/*
 * Ties a shop package to the trail step that it pays for, with the step's rewards as its contents.
 * AddOfferDetailsToPurchase records the trail's end time, the step index and the free steps that
 * follow, so that IsOfferUnchangedSince can have the trail compare the purchase with its current
 * step. Once the purchase is granted, the trail is told by package ID to complete the bought step.
 */
namespace RibbonRoom;

/// <summary>A package that pays for a step of the trail. The rewards of this step are the contents of the package.</summary>
public sealed class ShopEndlessTreasurePackage : ShopPackage
{
    public override PackageContents Contents => GetPackageContents(TrailStepRewards);

    /// <summary>
    /// Null if there is no trail or it has no step for this ID; IsKnown is then false.
    /// </summary>
    private RewardBundleData? TrailStepRewards => EndlessTreasureHandler.Current?.FindStepOfPackage(ID);

    public override string GetPurchaseReasonForAnalytics(PurchaseClick click, string boardPrefix) =>
        AnalyticsEvents.AnalyticsReasonPrefix.HomeScreen.Text;

    public override string FindNameOfExtraReportAfterPurchase(string productId) => $"purchase_{productId}";

    public override bool IsKnown => TrailStepRewards != null;

    public override bool IsOfferUnchangedSince(PendingPurchase pendingPurchase) =>
        EndlessTreasureHandler.Current?.DoesPurchasePayForCurrentStep(pendingPurchase) == true;

    public override void AddOfferDetailsToPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        base.AddOfferDetailsToPurchase(pendingPurchase, click);
        var trail = EndlessTreasureHandler.Current!;
        pendingPurchase.OfferRunId = trail.TrailEndTimeMs;
        if (!trail.DoesCurrentStepSellPackage(ID))
        {
            pendingPurchase.Step = EndlessTreasureHandler.StepIndexIfPackageNotOffered;
            return;
        }
        pendingPurchase.Step = trail.CurrentStepIndex;
        // The list is built at once and the exact contents are picked now, so the gifts of this
        // purchase no longer depend on a later draw.
        pendingPurchase.Gifts =
        [
            .. trail.GetFreeStepsAfterCurrentStep().Select(gift => GetPackageContents(gift).PickExactContentsToGrant()),
        ];
    }

    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        EndlessTreasureHandler.Current!.CompleteBoughtStep(ID);

    /// <summary>
    /// Without a step, the level of unlimited energy falls back to 0.
    /// </summary>
    private static PackageContents GetPackageContents(RewardBundleData? stepRewards) =>
        PackageContents.CreateFromRewards(stepRewards.GetValidRewards()) with
        {
            UnlimitedEnergyLevel = stepRewards?.UnlimitedEnergy?.Level ?? 0,
        };
}

public sealed partial class IAPPackagesConfig
{
    /// <summary>
    /// GetEndlessTreasurePackages leaves these IDs out unless the group number is above 0: package
    /// 126 can be listed for group 1, but not for group 0.
    /// </summary>
    public static readonly IReadOnlyList<int> PackageIdsHiddenFromFirstBalanceTestGroup = [126, 127];

    /// <summary>Returns the packages of the trail, the most expensive last.</summary>
    public List<ShopEndlessTreasurePackage> GetEndlessTreasurePackages() =>
        [
            .. Packages
                .OfType<ShopEndlessTreasurePackage>()
                .Where(package =>
                    BalanceConfig.GetBalanceTestGroupNumber() > 0 || !PackageIdsHiddenFromFirstBalanceTestGroup.Contains(package.ID)
                )
                .OrderBy(package => package.GetPriceInCents()),
        ];
}
