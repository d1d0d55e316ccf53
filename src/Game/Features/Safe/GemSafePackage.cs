namespace RibbonRoom;

/// <summary>The package that opens the safe and contains its gems.</summary>
public sealed class GemSafePackage : ShopPackage
{
    public override PackageContents Contents => new(CurrentGame.Player?.User.PiggyBankEntity.PiggyBankTotalGemCount ?? 0);

    public override bool IsKnown => !Contents.IsEmpty;

    public override string GemTrigger =>
        $"{AnalyticsEvents.AnalyticsReasonPrefix.GemSafe.Text}_t{CurrentGame.Player!.User.PiggyBankEntity.PiggyBankMainLevel}";

    public override string GetPurchaseReasonForAnalytics(PurchaseClick click, string boardPrefix) =>
        boardPrefix
        + (click.IsOnHomeScreen ? AnalyticsEvents.AnalyticsReasonPrefix.HomeScreen : AnalyticsEvents.AnalyticsReasonPrefix.Board).Text;

    public override void AddOfferDetailsToPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        base.AddOfferDetailsToPurchase(pendingPurchase, click);
        pendingPurchase.OfferRunId = GemSafeHandler.SavedGemSafe.TimesEmptied;
    }

    /// <summary>
    /// Empties the safe after its purchase, and makes it one size larger. Gems gained since the purchase was started go into the next safe.
    /// </summary>
    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        var safe = player.User.PiggyBankEntity;
        EventBus<AnalyticsEvents.GemSafeOpened>.Raise(new(player, grantedContents.Gems, safe.PiggyBankLastTaskId));
        int gainedSincePurchase = CountGemsGainedSincePurchase(safe, pendingPurchase, grantedContents.Gems);
        safe.EmptyAndEnlarge(GemSafeHandler.GemSafeRules.MinMaxGems.Count);
        player.ExpiryBackup?.Safe = null;
        if (gainedSincePurchase > 0)
            safe.AddGems(GemSafeHandler.GemSafeRules, gainedSincePurchase, keepsExcessForNextSafe: false);
    }

    public override void UpdateQueuedPopupsAfterPurchase() => PopupManager.RemovePopupsWaitingToReopen();

    private static int CountGemsGainedSincePurchase(PiggyBankEntity safe, PendingPurchase pendingPurchase, int grantedGems)
    {
        // If the safe was emptied after the purchase was started, it no longer contains the granted gems. Older pending purchases don't
        // contain the count that shows this, so the number of gems is checked as well.
        bool wasEmptiedSincePurchase = safe.TimesEmptied != pendingPurchase.OfferRunId;
        bool containsGrantedGems = !wasEmptiedSincePurchase && safe.PiggyBankTotalGemCount >= grantedGems;
        return safe.PiggyBankTotalGemCount - (containsGrantedGems ? grantedGems : 0);
    }
}

public sealed partial class IAPPackagesConfig
{
    /// <summary>Returns one package for each size of the safe, sorted by price.</summary>
    public List<GemSafePackage> GetGemSafePackages() =>
        [.. Packages.OfType<GemSafePackage>().OrderBy(package => package.GetPriceInCents())];
}
