namespace RibbonRoom;

/// <summary>Opens the safe: it holds whatever the safe holds.</summary>
public sealed class SafePackage : ShopBasePackage
{
    public override PackageContents Contents => new(CurrentGame.Player?.User.PiggyBankEntity.PiggyBankTotalGemCount ?? 0);

    public override bool IsKnown => !Contents.IsEmpty;

    public override string GemTrigger =>
        $"{ReportEvents.ReasonPrefix.Safe.Value}_t{CurrentGame.Player!.User.PiggyBankEntity.PiggyBankMainLevel}";

    public override string GetPurchaseReason(PurchaseClick click, string boardPrefix) =>
        boardPrefix + (click.IsOnHomeScreen ? ReportEvents.ReasonPrefix.Meta : ReportEvents.ReasonPrefix.Board).Value;

    public override void FillPendingPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        base.FillPendingPurchase(pendingPurchase, click);
        pendingPurchase.Turn = SafeHandler.PlayerSafe.TimesEmptied;
    }

    /// <summary>What the safe has gained since its price was pressed goes into the next one.</summary>
    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        var safe = player.User.PiggyBankEntity;
        EventBus<ReportEvents.SafeOpened>.Raise(new(player, grantedContents.Gems, safe.PiggyBankLastTaskId));
        // Emptied before the order came, as its day had ended or it was sold twice, it holds nothing of what is paid. Older slips don't tell.
        bool areGrantedGemsInSafe = safe.TimesEmptied == pendingPurchase.Turn && safe.PiggyBankTotalGemCount >= grantedContents.Gems;
        int gainedSincePurchase = safe.PiggyBankTotalGemCount - (areGrantedGemsInSafe ? grantedContents.Gems : 0);
        safe.EmptyAndEnlargeSafe(SafeHandler.SafeData.MinMaxGems.Count);
        player.RunOut?.Safe = null;
        if (gainedSincePurchase > 0)
            safe.AddGems(SafeHandler.SafeData, gainedSincePurchase, keepsOverflow: false);
        PopupManager.RemoveFromQueue<IReopensAfterShop>();
    }
}

public sealed partial class IAPPackagesConfig
{
    /// <summary>One for each size of safe; the larger, the dearer.</summary>
    public List<SafePackage> GetSafePackages() => [.. Packages.OfType<SafePackage>().OrderBy(package => package.GetPriceCent())];
}
