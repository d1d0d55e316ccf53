namespace RibbonRoom;

/// <summary>The package that opens the safe. It contains the gems that are in the safe.</summary>
public sealed class SafePackage : ShopBasePackage
{
    public override PackageContents Contents => new(CurrentGame.Player?.User.PiggyBankEntity.PiggyBankTotalGemCount ?? 0);

    public override bool IsKnown => !Contents.IsEmpty;

    public override string GemTrigger =>
        $"{AnalyticsEvents.ReportReasonPrefix.Safe.Text}_t{CurrentGame.Player!.User.PiggyBankEntity.PiggyBankMainLevel}";

    public override string GetPurchaseReason(PurchaseClick click, string boardPrefix) =>
        boardPrefix + (click.IsOnHomeScreen ? AnalyticsEvents.ReportReasonPrefix.Meta : AnalyticsEvents.ReportReasonPrefix.Board).Text;

    public override void AddOfferDetailsToPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        base.AddOfferDetailsToPurchase(pendingPurchase, click);
        pendingPurchase.Turn = SafeHandler.SavedSafe.TimesEmptied;
    }

    /// <summary>Gems that the safe has gained since the purchase was started go into the next safe.</summary>
    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        var safe = player.User.PiggyBankEntity;
        EventBus<AnalyticsEvents.SafeOpened>.Raise(new(player, grantedContents.Gems, safe.PiggyBankLastTaskId));
        int gainedSincePurchase = CountGemsGainedSincePurchase(safe, pendingPurchase, grantedContents.Gems);
        safe.EmptyAndEnlargeSafe(SafeHandler.SafeRules.MinMaxGems.Count);
        player.RunOut?.Safe = null;
        if (gainedSincePurchase > 0)
            safe.AddGemsToSafe(SafeHandler.SafeRules, gainedSincePurchase, keepsOverflow: false);
        PopupManager.RemoveFromQueue<IReopensAfterShop>();
    }

    private static int CountGemsGainedSincePurchase(PiggyBankEntity safe, PendingPurchase pendingPurchase, int grantedGems)
    {
        // If the safe was emptied before the purchase was confirmed, the granted gems are no longer in it and must not be subtracted. This
        // happens if the offer has ended or the safe was bought twice. Older pending purchases don't contain the number of the safe, so the
        // gems in it are checked as well.
        bool wasEmptiedSincePurchase = safe.TimesEmptied != pendingPurchase.Turn;
        bool containsGrantedGems = !wasEmptiedSincePurchase && safe.PiggyBankTotalGemCount >= grantedGems;
        return safe.PiggyBankTotalGemCount - (containsGrantedGems ? grantedGems : 0);
    }
}

public sealed partial class IAPPackagesConfig
{
    /// <summary>Returns one package for each size of the safe, sorted by price.</summary>
    public List<SafePackage> GetSafePackages() => [.. Packages.OfType<SafePackage>().OrderBy(package => package.GetPriceInCents())];
}
