/*
 * Sells the current content of the safe, and on booking reports the sale, upgrades the safe and
 * withdraws popup requests.
 */
namespace VevazAzovaz.Shop;

/// <summary>Opens the safe: it holds whatever the safe holds.</summary>
public sealed class OrlansSafeGemOffer : ShopBaseSpecialOffer
{
    /// <summary>
    /// Read anew on each access, so it follows the safe as it fills; without a player it is 0.
    /// </summary>
    public override PackageContents Contents => new(Live.Player?.User.PiggyBankEntity.PiggyBankTotalGemCount ?? 0);

    public override string GemTrigger =>
        $"{FirebaseEvent.TriggerPrefix.OrlanSafe.Value}_t{Live.Player!.User.PiggyBankEntity.PiggyBankMainLevel}";

    public override void Book(BoardEntity player)
    {
        var safe = player.User.PiggyBankEntity;
        // Raised before the upgrade, so that the event carries the count and task of the safe
        // being opened.
        EventBus<FirebaseEvent.OrlanSafeOpen>.Raise(new(player, safe.PiggyBankTotalGemCount, safe.PiggyBankLastTaskId));
        safe.UpgradePiggyBank(OrlansSafeHandler.Data.MinMaxGems.Count);
        PopupManager.RemoveRequest(PopupType.OrlansSafe);
        PopupManager.RemoveRequestForceTriggers();
    }
}
