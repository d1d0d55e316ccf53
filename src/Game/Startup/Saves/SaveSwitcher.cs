using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// Replaces the player's save by one that contains more progress, or by the save of another account. Purchases and coupons of the replaced
/// save are kept.
/// </summary>
public sealed class SaveSwitcher(SaveStore saveStore, AccountLinkController accountLink, StartupProgress startup)
{
    private const string AccountSaveKeyPrefix = "left_game_";

    /// <summary>
    /// Returns the save of this account that is stored on this computer while another player is playing, or null if there is none.
    /// </summary>
    public DecompressedSave? FindLocalSaveOfOtherAccount(string account)
    {
        if (account == accountLink.AccountLinkEntity!.LastUserID)
            return null;
        var compressedSave = KeyValueStore.GetString(AccountSaveKeyPrefix + account);
        return compressedSave == "" ? null : DecompressSave(compressedSave);
    }

    /// <summary>
    /// Switches to the save of the given account: the one on the server or the one on this computer, whichever contains more progress. If
    /// the current save belongs to another player, it is kept on this computer.
    /// </summary>
    public void SwitchToAccountSave(string account, DecompressedSave? localSave, DecompressedSave? serverSave)
    {
        var lastAccount = accountLink.AccountLinkEntity!.LastUserID;
        // If the last account is unknown, the current save is treated as the save of this account.
        var isCurrentSaveOfAccount = localSave == null && (lastAccount == null || lastAccount == account);
        if (isCurrentSaveOfAccount)
        {
            ReplaceCurrentSaveIfServerSaveIsAhead(account, serverSave);
            return;
        }
        StoreCurrentSaveForAccount(lastAccount);
        SwitchToLocalOrServerSave(account, localSave, serverSave);
    }

    private void ReplaceCurrentSaveIfServerSaveIsAhead(string account, DecompressedSave? serverSave)
    {
        // If the current save contains more progress, it is kept. It is then uploaded after the restart and replaces the server's save.
        if (saveStore.PlayerSave!.ShouldBeReplacedByServerSave(serverSave?.Save))
            ReplaceSave(serverSave, account, localAccountSave: saveStore.PlayerSave);
        else
            LogManager.Log("Board Entity Update skipped. No need to change local data.");
    }

    private void SwitchToLocalOrServerSave(string account, DecompressedSave? localSave, DecompressedSave? serverSave)
    {
        var saveOfAccount = IsLocalSaveAheadOfServerSave(localSave?.Save, serverSave?.Save) ? localSave : serverSave;
        if (saveOfAccount != null)
        {
            ReplaceSave(saveOfAccount, account, localAccountSave: localSave?.Save);
            CurrentGame.ProgramSession.IsOtherPlayerNext = true;
        }
        KeyValueStore.Delete(AccountSaveKeyPrefix + account);
    }

    private void StoreCurrentSaveForAccount(string? account)
    {
        IAPController.Instance!.PurchaseProcess.MarkUnconfirmedPurchasesAsGranted(saveStore.PlayerSave!);
        saveStore.SaveToDiskNow();
        var currentSave = KeyValueStore.GetString(StoredSaves.CompressedSaveKeyPrefix + SaveKeys.Player);
        KeyValueStore.SetString(AccountSaveKeyPrefix + account, currentSave);
    }

    private static bool IsLocalSaveAheadOfServerSave(PlayerSave? localSave, PlayerSave? serverSave)
    {
        if (localSave == null)
            return false;
        if (serverSave == null)
            return true;
        if (localSave.User.Level != serverSave.User.Level)
            return localSave.User.Level > serverSave.User.Level;
        // If both saves have reached the same level, the one that was written last has more progress.
        return SaveStore.GetLastSaveTime(localSave) >= SaveStore.GetLastSaveTime(serverSave);
    }

    /// <summary>
    /// All code that replaces the save must use this method. If the player is already playing, it also disables saving, so the caller must
    /// then restart the game.
    /// </summary>
    /// <param name="newSave">The save that replaces the current one. If null, the current save is only deleted.</param>
    /// <param name="account">The account that owns the new save.</param>
    /// <param name="localAccountSave">
    /// The save that the same player has used on this computer so far; null if it was another player's.
    /// </param>
    public void ReplaceSave(DecompressedSave? newSave, string? account, PlayerSave? localAccountSave)
    {
        LogManager.Log("Board Entity Updated with Remote");
        // Backs up the files of the replaced save, because the server may have sent a wrong save.
        saveStore.SaveToDiskNow();
        KeyValueStore.BackUpFiles();
        AvatarPortraitController.DeletePortraitFiles();
        ClearEnteredExperiments();
        var newSaveJson = "";
        if (newSave != null)
        {
            ClockCorrection.SetLastPlayedTimesFromSave(newSave.Save);
            newSaveJson = CopyPurchasesAndCouponsToNewSave(newSave, account, localAccountSave);
        }
        // Does not write the new save to disk yet. After a login, the account is written in the same step. Otherwise a crash in between
        // could assign one player's save to another player's account.
        StoredSaves.ReplaceSaveWithoutWritingToDisk(SaveKeys.Player, newSaveJson, disablesFurtherSaving: startup.AreFeaturesUsingSave);
    }

    private static void ClearEnteredExperiments() =>
        UserAttributes.Current.SetAttributes(
            new()
            {
                [UserAttributes.ENTERED_EXPERIMENT_NAMES] = new JArray(),
                [UserAttributes.ENTERED_EXPERIMENT_VARIATIONS] = new JArray(),
            }
        );

    /// <summary>
    /// Copies purchases and unclaimed coupons from the replaced saves to the new one. Returns the new save's JSON with them.
    /// </summary>
    private string CopyPurchasesAndCouponsToNewSave(DecompressedSave save, string? account, PlayerSave? localAccountSave)
    {
        var (newSave, newSaveJson) = save;
        var arePurchasesOfCurrentSaveCopied = CopyMissingPurchases(saveStore.PlayerSave, newSave, account);
        var arePurchasesOfAccountSaveCopied = CopyMissingPurchases(localAccountSave, newSave, account);
        newSave.CouponEntity ??= new();
        var areCouponsCopied = newSave.CouponEntity.AddMissingCouponsFrom(localAccountSave?.CouponEntity);
        var isNewSaveChanged = arePurchasesOfCurrentSaveCopied || arePurchasesOfAccountSaveCopied || areCouponsCopied;
        return isNewSaveChanged ? ReplaceOffersAndCouponsInJson(newSaveJson, newSave) : newSaveJson;
    }

    // Changes only the offers and the coupons in the JSON.
    private static string ReplaceOffersAndCouponsInJson(string saveJson, PlayerSave save)
    {
        var json = JsonUtils.Deserialize<JObject>(saveJson)!;
        json.Merge(
            JObject.FromObject(new { save.PopupOffersEntity, save.CouponEntity }),
            new JsonMergeSettings { MergeArrayHandling = MergeArrayHandling.Replace }
        );
        return json.ToString(Formatting.None);
    }

    /// <summary>Copies purchases, both granted and pending, that the new save does not contain. Returns true if there were any.</summary>
    private static bool CopyMissingPurchases(PlayerSave? replacedSave, PlayerSave newSave, string? account)
    {
        if (replacedSave == null)
            return false;
        var areGrantedPurchasesCopied = CopyMissingGrantedPurchases(replacedSave, newSave, account);
        var arePendingPurchasesCopied = CopyMissingPendingPurchases(replacedSave.GetPopupOffersEntity(), newSave.GetPopupOffersEntity());
        return areGrantedPurchasesCopied || arePendingPurchasesCopied;
    }

    // Copies purchases although they are not paid yet, because the player may pay for them later.
    private static bool CopyMissingPendingPurchases(PopupOffersEntity replacedOffers, PopupOffersEntity newOffers)
    {
        var missingPurchases = replacedOffers.PendingPurchases.FindAll(pending =>
            !newOffers.PendingPurchases.Exists(known => known.Number == pending.Number)
        );
        missingPurchases.ForEach(newOffers.AddPurchaseStartedInOtherSave);
        return missingPurchases.Count > 0;
    }

    private static bool CopyMissingGrantedPurchases(PlayerSave replacedSave, PlayerSave newSave, string? account)
    {
        var grantedPurchases = replacedSave
            .GetPopupOffersEntity()
            .PurchasesFromReplacedSave.Concat(replacedSave.Meta.PurchasedItemEntities ?? []);
        var copiedPurchases = newSave.GetPopupOffersEntity().PurchasesFromReplacedSave;
        var missingPurchases = grantedPurchases
            .Where(purchase => purchase.PurchaseDetails != null && purchase.Account == account)
            .Where(purchase => !newSave.Meta.HasPurchaseWithTransaction(purchase.TransactionID))
            .Where(purchase => !copiedPurchases.Exists(known => known.TransactionID == purchase.TransactionID))
            .ToList();
        copiedPurchases.AddRange(missingPurchases);
        foreach (var purchase in missingPurchases)
            purchase.PurchaseDetails!.OfferRunId = PendingPurchase.OfferRunIdForPurchaseFromOtherSave;
        return missingPurchases.Count > 0;
    }

    /// <summary>
    /// Repairs the save like one that is loaded from disk. Without the repairs, a save with characters that this version does not know
    /// would always seem to be further ahead than the same save on this computer.
    /// </summary>
    public static DecompressedSave? DecompressSave(string compressedSave)
    {
        try
        {
            var json = JsonUtils.Decompress(compressedSave);
            var save = JsonUtils.Deserialize<PlayerSave>(json);
            if (!DamagedSaveRepair.HasAllRequiredSaveParts(save))
                return null;
            new DamagedSaveRepair(CurrentGame.MainBoardData).RepairSave(save!);
            return new(save!, json);
        }
        catch (Exception e) when (e is FormatException or InvalidDataException)
        {
            LogManager.LogWarning($"Error while deserializing \nMessage: {e}");
            return null;
        }
    }

    /// <param name="Save">The save with the repairs.</param>
    /// <param name="Json">The save as it was sent or stored. It may contain values that only newer versions of the game know.</param>
    public sealed record DecompressedSave(PlayerSave Save, string Json);
}
