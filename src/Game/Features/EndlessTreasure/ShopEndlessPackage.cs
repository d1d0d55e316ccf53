/*
 * Sells a step of the trail as a shop package whose contents are looked up by package ID in the
 * current trail on each read, not stored. FillPendingPurchase notes the cycle, the step and the
 * free steps behind it in the pending purchase. IsOfferUnchanged hands that record back to the
 * trail to be checked, and OnGranted lets the trail complete the purchase.
 */
namespace RibbonRoom;

/// <summary>A package that pays for a step of the trail. The step defines the contents.</summary>
public sealed class ShopEndlessPackage : ShopBasePackage
{
    public override PackageContents Contents => GetContents(Step);

    private EndlessTreasureOfferData? Step => EndlessTreasureHandler.Current?.FindStepOfPackage(ID);

    public override string GetPurchaseReason(PurchaseClick click, string boardPrefix) => ReportEvents.ReasonPrefix.Meta.Value;

    public override string FindAdditionalSaleReportName(string productId) => $"purchase_{productId}";

    public override bool IsKnown => Step != null;

    /// <summary>
    /// Comparing with true turns the null of a missing trail into false, so without a trail the
    /// offer counts as changed.
    /// </summary>
    public override bool IsOfferUnchanged(PendingPurchase pendingPurchase) =>
        EndlessTreasureHandler.Current?.IsForOpenStep(pendingPurchase) == true;

    public override void FillPendingPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        base.FillPendingPurchase(pendingPurchase, click);
        var trail = EndlessTreasureHandler.Current!;
        pendingPurchase.Turn = trail.CycleEndMs;
        if (!trail.IsOfferedByOpenStep(ID))
        {
            // The step with this package need not be the open one. The purchase then carries this
            // marker instead of an index, and no gifts are added.
            pendingPurchase.Step = EndlessTreasureHandler.NoOpenStepIndex;
            return;
        }
        pendingPurchase.Step = trail.OpenStepIndex;
        // Random amounts are resolved here, so the pending purchase holds fixed gifts.
        pendingPurchase.Gifts = [.. trail.GetFreeStepsAfterOpenStep().Select(gift => GetContents(gift).ResolveRandomAmounts())];
    }

    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        EndlessTreasureHandler.Current!.CompletePurchase(ID);

    private static PackageContents GetContents(EndlessTreasureOfferData? step) =>
        PackageContents.CreateFromRewards(step.GetValidEntries()) with
        {
            UnlimitedEnergyLevel = step?.UnlimitedEnergy?.Level ?? 0,
        };
}

public sealed partial class IAPPackagesConfig
{
    /// <summary>Players of the first balance group never see these packages.</summary>
    public static readonly IReadOnlyList<int> PackageIdsHiddenFromFirstBalanceGroup = [126, 127];

    /// <summary>Returns the packages of the trail, the most expensive last.</summary>
    public List<ShopEndlessPackage> GetEndlessPackages() =>
        [
            .. Packages
                .OfType<ShopEndlessPackage>()
                .Where(package => BalanceConfig.GetBalanceGroup() > 0 || !PackageIdsHiddenFromFirstBalanceGroup.Contains(package.ID))
                .OrderBy(package => package.GetPriceInCents()),
        ];
}
