using Newtonsoft.Json.Linq;
using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

// Exchanges saves with the backend. It may respond with a save from another device that contains more progress.
public sealed partial class GameRoot
{
    private const string AccountSaveKeyPrefix = "left_game_";

    /// <summary>Completes when a save that arrived from the backend during play has replaced the current save.</summary>
    public Task OngoingSaveReplacement { get; private set; } = Task.CompletedTask;

    /// <summary>Uploads the current save. Returns null if the upload failed.</summary>
    public async Task<SaveUploadResponse?> UploadCurrentSave() =>
        await SendSaveUploadRequest(SaveStore.PlayerSave, await CompressSave(SaveStore.PlayerSave), isGameStart: false);

    /// <summary>Deletes the player's data on the backend. Returns true on success.</summary>
    /// <param name="authType">
    /// The account type of the last login. The save that devices share through this account is deleted as well.
    /// </param>
    /// <param name="platformUserID">The player's ID in that account.</param>
    public async Task<bool> DeleteCloudData(AuthType authType, string platformUserID)
    {
        if (AccountLinkController.AccountLinkEntity is not { } account)
            return false;
        // The new backend expects an upload of the current save before each deletion.
        if (BackendApiConfig.UsesNewBackend())
            await UploadCurrentSave();
        if (!await BackendClient.DeleteAccount(CreateDeletionRequest(account, authType, platformUserID), DestroyToken))
            return false;
        BackendAccountController.ClearAccount();
        InboxService.DeleteAllMails();
        return true;
    }

    private static SaveUploadRequest CreateDeletionRequest(AccountLinkEntity account, AuthType authType, string platformUserID)
    {
        var requestWithoutSave = new SaveUploadRequest(account, playerSave: null, compressedSave: "", isGameStart: false);
        requestWithoutSave.SetLinkedAccount(authType, authType == AuthType.PASSWORD ? "" : platformUserID);
        return requestWithoutSave;
    }

    /// <summary>If the response contains a save, it is stored and takes effect at the next start.</summary>
    public async Task<SaveUploadResponse?> LinkOrUnlinkAccount(bool isLogout, string? platformUserID, AuthType authType)
    {
        if (SaveStore.PlayerSave == null || AccountLinkController.AccountLinkEntity is not { } account)
            return null;
        // If the player of this account has left a save on this computer, sends that save instead of the current one. Otherwise the backend
        // could store another player's save for this account.
        var localSave = isLogout ? null : FindLocalSaveOfOtherAccount(platformUserID!);
        var sentSave = localSave?.Save ?? SaveStore.PlayerSave;
        var request = new SaveUploadRequest(account, sentSave, await CompressSave(sentSave, isLinkingAccount: true), isGameStart: false);
        request.SetLinkedAccount(authType, platformUserID);
        var response = await BackendClient.LinkOrUnlinkAccount(request, isLogout, DestroyToken);
        var isSaveReadable = response != null && TryUseSaveFromAccountLinkResponse(response, isLogout, platformUserID, localSave);
        return isSaveReadable ? response : null;
    }

    /// <summary>Returns false if the response contains a save that cannot be read.</summary>
    private bool TryUseSaveFromAccountLinkResponse(
        SaveUploadResponse response,
        bool isLogout,
        string? platformUserID,
        DecompressedSave? localSave
    )
    {
        var containsSave = !string.IsNullOrWhiteSpace(response.new_board_data);
        var usesNewBackend = BackendApiConfig.UsesNewBackend();
        var hasUsableServerSave = containsSave && (usesNewBackend || response.force_board_update);
        // The old backend can also order the game to delete the current save. It then sets force_board_update, but sends no new save.
        var mustDeleteSave = !containsSave && !usesNewBackend && response.force_board_update;
        DecompressedSave? serverSave = null;
        if (hasUsableServerSave)
        {
            serverSave = DecompressSave(response.new_board_data!);
            if (serverSave == null)
            {
                LogManager.Log("SendSocialLoginRequest Board Entity null failed");
                return false;
            }
        }

        if (!isLogout)
            SwitchToAccountSave(platformUserID!, localSave, serverSave);
        else if (hasUsableServerSave || mustDeleteSave)
            ReplaceSave(serverSave, platformUserID, SaveStore.PlayerSave);
        return true;
    }

    /// <summary>
    /// Returns the save of this account that is stored on this computer while another player is playing, or null if there is none.
    /// </summary>
    private DecompressedSave? FindLocalSaveOfOtherAccount(string account)
    {
        if (account == AccountLinkController.AccountLinkEntity!.LastUserID)
            return null;
        var compressedSave = KeyValueStore.GetString(AccountSaveKeyPrefix + account);
        return compressedSave == "" ? null : DecompressSave(compressedSave);
    }

    /// <summary>
    /// Switches to the save of the given account: the one on the server or the one on this computer, whichever contains more progress. If
    /// the current save belongs to another player, it is kept on this computer.
    /// </summary>
    private void SwitchToAccountSave(string account, DecompressedSave? localSave, DecompressedSave? serverSave)
    {
        var lastAccount = AccountLinkController.AccountLinkEntity!.LastUserID;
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
        if (SaveStore.PlayerSave!.ShouldBeReplacedByServerSave(serverSave?.Save))
            ReplaceSave(serverSave, account, localAccountSave: SaveStore.PlayerSave);
        else
            LogManager.Log("Board Entity Update skipped. No need to change local data.");
    }

    private void SwitchToLocalOrServerSave(string account, DecompressedSave? localSave, DecompressedSave? serverSave)
    {
        var saveOfAccount = IsLocalSaveAheadOfServerSave(localSave?.Save, serverSave?.Save) ? localSave : serverSave;
        if (saveOfAccount != null)
            ReplaceSave(saveOfAccount, account, localAccountSave: localSave?.Save);
        KeyValueStore.Delete(AccountSaveKeyPrefix + account);
    }

    private void StoreCurrentSaveForAccount(string? account)
    {
        IAPController.MarkUnconfirmedPurchasesAsGranted(SaveStore.PlayerSave!);
        SaveStore.SaveToDiskNow();
        var currentSave = KeyValueStore.GetString(JsonUtils.CompressedSaveKeyPrefix + SaveKeys.Player);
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
    private void ReplaceSave(DecompressedSave? newSave, string? account, PlayerSave? localAccountSave)
    {
        LogManager.Log("Board Entity Updated with Remote");
        // Backs up the files of the replaced save, because the server may have sent a wrong save.
        SaveStore.SaveToDiskNow();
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
        JsonUtils.ReplaceSaveWithoutWritingToDisk(SaveKeys.Player, newSaveJson, disablesFurtherSaving: _areFeaturesUsingSave);
    }

    private static void ClearEnteredExperiments() =>
        UserAttributes.SetAttributes(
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
        var arePurchasesOfCurrentSaveCopied = CopyMissingPurchases(SaveStore.PlayerSave, newSave, account);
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

    /// <summary>
    /// Replaces the current save with one that arrived while the player was playing, and restarts the game, because the next start would
    /// replace it anyway.
    /// </summary>
    private async Task RestartWithServerSave(DecompressedSave serverSave)
    {
        var account = AccountLinkController.AccountLinkEntity;
        await Async.WaitUntil(() => IsMainSceneStarted && !InputBlocker.IsAnyBlockActive && !WouldRestartInterruptPlayer, DestroyToken);
        if (!AccountLinkController.IsCurrentAccount(account) || SaveStore.PlayerSave?.ShouldBeReplacedByServerSave(serverSave.Save) != true)
            return;
        ReplaceSave(serverSave, AccountLinkController.AccountIdForPurchases, SaveStore.PlayerSave);
        RestartApp();
    }

    public void StartSaveUpload(PlayerSave playerSave) => UploadSave(playerSave).FireAndForget();

    internal async Task UploadSave(PlayerSave? save)
    {
        await Async.WaitForFrames(2, DestroyToken);
        await SendSaveUploadRequest(save, await CompressSave(save), isGameStart: false);
    }

    /// <summary>
    /// Uploads the save when the game is paused, so that the player can continue on another device. The save is compressed immediately,
    /// because there may be no further frame.
    /// </summary>
    private void UploadSaveOnPause()
    {
        if (SaveStore.PlayerSave is not { IsInitialized: true } save || !AccountLinkController.IsAccountLinked)
            return;
        var compressedSave = JsonUtils.Compress(JsonUtils.SerializeWithRetries(save));
        SendSaveUploadRequest(save, compressedSave, isGameStart: false).FireAndForget();
    }

    private async Task<string> CleanUpAndCompressSave()
    {
        if (SaveStore.PlayerSave?.BoardTask == null)
            return "";
        await SaveStore.PlayerSave.BoardTask.TryShortenCompletedTaskList();
        return await CompressSave(SaveStore.PlayerSave);
    }

    private async Task<SaveUploadResponse?> SendSaveUploadRequest(PlayerSave? save, string compressedSave, bool isGameStart)
    {
        if (AccountLinkController.AccountLinkEntity is not { } account)
            return null;
        if (!isGameStart && compressedSave == "")
            return null;
        // While saving is disabled, the linked account may already belong to another player, so the current save must not be uploaded.
        var isSavingEnabled = QueuedSaveWriter.Instance is { IsSavingDisabled: false };
        if (!isSavingEnabled)
            return null;
        var response = await BackendClient.UploadSave(new SaveUploadRequest(account, save, compressedSave, isGameStart), DestroyToken);
        // Ignores a save in the response if the player has linked or unlinked an account during the request.
        if (AccountLinkController.IsCurrentAccount(account))
            ApplySaveUploadResponse(response, isGameStart);
        return response;
    }

    private void ApplySaveUploadResponse(SaveUploadResponse? response, bool isGameStart)
    {
        if (response?.is_link_lost == true)
            AccountLinkController.RemoveAccountLinkLostByBackend();
        if (isGameStart)
        {
            ReplaceSaveFromStartupResponse(response);
            UpdatePlayerCountry(response);
        }
        else
            ReplaceSaveFromResponseDuringPlay(response);
        _newDayNotifier.SaveServerTimeFromResponse(response);
    }

    private void ReplaceSaveFromStartupResponse(SaveUploadResponse? response)
    {
        if (response == null || string.IsNullOrWhiteSpace(response.new_board_data))
        {
            LogManager.Log("SendInitRequest response " + (response == null ? "fail" : "success but new_board_data null."));
            return;
        }

        LogManager.Log("SendInitRequest response success with new_board_data filled");
        UseServerSaveIfAhead(response.new_board_data);
    }

    private void UseServerSaveIfAhead(string compressedServerSave)
    {
        var serverSave = DecompressSave(compressedServerSave);
        if (serverSave == null)
            return;
        var isCurrentSaveKept = SaveStore.PlayerSave != null && !SaveStore.PlayerSave.ShouldBeReplacedByServerSave(serverSave.Save);
        if (isCurrentSaveKept)
        {
            LogManager.Log("Board Entity Update skipped. No need to change local data.");
            return;
        }
        if (_areFeaturesUsingSave)
        {
            OngoingSaveReplacement = RestartWithServerSave(serverSave);
            OngoingSaveReplacement.FireAndForget();
            return;
        }

        // Uses the new save without a restart, because no feature uses the current save yet.
        ReplaceSave(serverSave, AccountLinkController.AccountIdForPurchases, SaveStore.PlayerSave);
        // Writes the new save to disk before it is loaded. If it contains values that this version can't read, LoadSave backs them up from
        // the file.
        SaveStore.SaveToDiskNow();
        LoadSave();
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
        var missingPurchases = replacedOffers.OrderSlips.FindAll(pending =>
            !newOffers.OrderSlips.Exists(known => known.Number == pending.Number)
        );
        missingPurchases.ForEach(newOffers.AddPurchaseStartedInOtherSave);
        return missingPurchases.Count > 0;
    }

    private static bool CopyMissingGrantedPurchases(PlayerSave replacedSave, PlayerSave newSave, string? account)
    {
        var grantedPurchases = replacedSave.GetPopupOffersEntity().BroughtAlong.Concat(replacedSave.Meta.PurchasedItemEntities ?? []);
        var copiedPurchases = newSave.GetPopupOffersEntity().BroughtAlong;
        var missingPurchases = grantedPurchases
            .Where(purchase => purchase.Slip != null && purchase.Account == account)
            .Where(purchase => !newSave.Meta.HasPurchaseWithTransaction(purchase.TransactionID))
            .Where(purchase => !copiedPurchases.Exists(known => known.TransactionID == purchase.TransactionID))
            .ToList();
        copiedPurchases.AddRange(missingPurchases);
        foreach (var purchase in missingPurchases)
            purchase.Slip!.Turn = PendingPurchase.OfferRunIdForPurchaseFromOtherSave;
        return missingPurchases.Count > 0;
    }

    private static void UpdatePlayerCountry(SaveUploadResponse? response)
    {
        if (response != null && AdsAndAnalyticsController.Instance?.AnalyticsSaveData is { } analytics)
        {
            LogManager.Log("ProcessRemoteConfig started");
            analytics.SaveCountryIfChanged(response.country);
        }
        else
            LogManager.LogWarning("ProcessRemoteConfig not started");
    }

    private void ReplaceSaveFromResponseDuringPlay(SaveUploadResponse? response)
    {
        if (response == null)
            LogManager.LogWarning("ProcessDataUpdateResponse response null");
        else if (response.is_updated)
            LogManager.Log("ProcessDataUpdateResponse response success and updated");
        else
            LogManager.LogWarning("ProcessDataUpdateResponse response is not updated");
        // The response contains a save if the player has played on another device.
        if (!string.IsNullOrWhiteSpace(response?.new_board_data))
            UseServerSaveIfAhead(response.new_board_data);
    }

    /// <summary>
    /// Returns an empty string if there is no save, or if it is not shared because neither a backend nor a linked account exists.
    /// </summary>
    private async Task<string> CompressSave(PlayerSave? save, bool isLinkingAccount = false)
    {
        var isShared = isLinkingAccount || BackendApiConfig.IsBackendConfigured || AccountLinkController.IsAccountLinked;
        if (save == null || !isShared)
            return "";
        var snapshot = InMemorySaveCopier.CreateCopy(save);
        return await BackgroundJobs.Run(() => JsonUtils.Compress(JsonUtils.SerializeWithRetries(snapshot)));
    }

    /// <summary>
    /// Repairs the save like one that is loaded from disk. Without the repairs, a save with characters that this version does not know
    /// would always seem to be further ahead than the same save on this computer.
    /// </summary>
    private DecompressedSave? DecompressSave(string compressedSave)
    {
        try
        {
            var json = JsonUtils.Decompress(compressedSave);
            var save = JsonUtils.Deserialize<PlayerSave>(json);
            if (!SaveRepair.HasAllRequiredSaveParts(save))
                return null;
            new SaveRepair(MainBoardData).RepairSave(save!);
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
    private sealed record DecompressedSave(PlayerSave Save, string Json);
}
