namespace RibbonRoom;

/// <summary>Opens the safe: it holds whatever the safe holds.</summary>
public sealed class SafeGemOffer : ShopBasePackage
{
    public override PackageContents Contents => new(CurrentGame.Player?.User.PiggyBankEntity.PiggyBankTotalGemCount ?? 0);

    public override bool IsKnown => !Contents.IsEmpty;

    public override string GemTrigger => $"{ReportEvent.TriggerPrefix.Safe.Value}_t{CurrentGame.Player!.User.PiggyBankEntity.PiggyBankMainLevel}";

    public override string DescribeTrigger(PurchaseClick click, string board) =>
        board + (click.IsMeta ? ReportEvent.TriggerPrefix.Meta : ReportEvent.TriggerPrefix.Board).Value;

    public override void Describe(PendingPurchase slip, PurchaseClick click)
    {
        base.Describe(slip, click);
        slip.Turn = SafeHandler.Record.TimesEmptied;
    }

    /// <summary>What the safe has gained since its price was pressed goes into the next one.</summary>
    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid)
    {
        var safe = player.User.PiggyBankEntity;
        EventBus<ReportEvent.SafeOpen>.Raise(new(player, paid.Gems, safe.PiggyBankLastTaskId));
        // Emptied before the order came, as its day had ended or it was sold twice, it holds nothing of what is paid. Older slips don't tell.
        bool isThere = safe.TimesEmptied == slip.Turn && safe.PiggyBankTotalGemCount >= paid.Gems;
        int gained = safe.PiggyBankTotalGemCount - (isThere ? paid.Gems : 0);
        safe.Upgrade(SafeHandler.Data.MinMaxGems.Count);
        player.RunOut?.Safe = null;
        if (gained > 0)
            safe.AddGems(SafeHandler.Data, gained, keepsOverflow: false);
        PopupManager.Forget<IReturnsAfterShop>();
    }
}

public sealed partial class IAPPackagesConfig
{
    /// <summary>One for each size of safe; the larger, the dearer.</summary>
    public List<SafeGemOffer> GetSafePackages() => [.. Packages.OfType<SafeGemOffer>().OrderBy(package => package.GetPriceCent())];
}
