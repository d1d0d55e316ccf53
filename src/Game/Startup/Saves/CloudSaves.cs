using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

/// <summary>Exchanges saves with the backend. It may respond with a save from another device that contains more progress.</summary>
public sealed class CloudSaves(
    SaveStore saveStore,
    SaveLoader saveLoader,
    SaveSwitcher saveSwitcher,
    AccountLinkController accountLink,
    BackendClient backendClient,
    BackendAccountController backendAccount,
    NewDayNotifier newDayNotifier,
    GameRestart restart,
    StartupProgress startup,
    CancellationToken destroyToken
)
{
    /// <summary>Completes when a save that arrived from the backend during play has replaced the current save.</summary>
    public Task OngoingSaveReplacement { get; private set; } = Task.CompletedTask;

    /// <summary>Uploads the current save. Returns null if the upload failed.</summary>
    public async Task<SaveUploadResponse?> UploadCurrentSave() =>
        await SendSaveUploadRequest(saveStore.PlayerSave, await CompressSave(saveStore.PlayerSave), isGameStart: false);

    /// <summary>Deletes the player's data on the backend. Returns true on success.</summary>
    /// <param name="authType">
    /// The account type of the last login. The save that devices share through this account is deleted as well.
    /// </param>
    /// <param name="platformUserID">The player's ID in that account.</param>
    public async Task<bool> DeleteCloudData(AuthType authType, string platformUserID)
    {
        if (accountLink.AccountLinkEntity is not { } account)
            return false;
        // The new backend expects an upload of the current save before each deletion.
        if (BackendApiConfig.UsesNewBackend())
            await UploadCurrentSave();
        if (!await backendClient.DeleteAccount(CreateDeletionRequest(account, authType, platformUserID), destroyToken))
            return false;
        backendAccount.ClearAccount();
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
        if (saveStore.PlayerSave == null || accountLink.AccountLinkEntity is not { } account)
            return null;
        // If the player of this account has left a save on this computer, sends that save instead of the current one. Otherwise the backend
        // could store another player's save for this account.
        var localSave = isLogout ? null : saveSwitcher.FindLocalSaveOfOtherAccount(platformUserID!);
        var sentSave = localSave?.Save ?? saveStore.PlayerSave;
        var request = new SaveUploadRequest(account, sentSave, await CompressSave(sentSave, isLinkingAccount: true), isGameStart: false);
        request.SetLinkedAccount(authType, platformUserID);
        var response = await backendClient.LinkOrUnlinkAccount(request, isLogout, destroyToken);
        var isSaveReadable = response != null && TryUseSaveFromAccountLinkResponse(response, isLogout, platformUserID, localSave);
        return isSaveReadable ? response : null;
    }

    /// <summary>Returns false if the response contains a save that cannot be read.</summary>
    private bool TryUseSaveFromAccountLinkResponse(
        SaveUploadResponse response,
        bool isLogout,
        string? platformUserID,
        SaveSwitcher.DecompressedSave? localSave
    )
    {
        var containsSave = !string.IsNullOrWhiteSpace(response.new_board_data);
        var usesNewBackend = BackendApiConfig.UsesNewBackend();
        var hasUsableServerSave = containsSave && (usesNewBackend || response.force_board_update);
        // The old backend can also order the game to delete the current save. It then sets force_board_update, but sends no new save.
        var mustDeleteSave = !containsSave && !usesNewBackend && response.force_board_update;
        SaveSwitcher.DecompressedSave? serverSave = null;
        if (hasUsableServerSave)
        {
            serverSave = SaveSwitcher.DecompressSave(response.new_board_data!);
            if (serverSave == null)
            {
                LogManager.Log("SendSocialLoginRequest Board Entity null failed");
                return false;
            }
        }

        if (!isLogout)
            saveSwitcher.SwitchToAccountSave(platformUserID!, localSave, serverSave);
        else if (hasUsableServerSave || mustDeleteSave)
            saveSwitcher.ReplaceSave(serverSave, platformUserID, saveStore.PlayerSave);
        return true;
    }

    /// <summary>
    /// Replaces the current save with one that arrived while the player was playing, and restarts the game, because the next start would
    /// replace it anyway.
    /// </summary>
    private async Task RestartWithServerSave(SaveSwitcher.DecompressedSave serverSave)
    {
        var account = accountLink.AccountLinkEntity;
        await restart.WaitUntilRestartInterruptsNothing();
        if (!accountLink.IsCurrentAccount(account) || saveStore.PlayerSave?.ShouldBeReplacedByServerSave(serverSave.Save) != true)
            return;
        saveSwitcher.ReplaceSave(serverSave, accountLink.AccountIdForPurchases, saveStore.PlayerSave);
        restart.RestartApp();
    }

    public void StartSaveUpload(PlayerSave playerSave) => UploadSave(playerSave).FireAndForget();

    internal async Task UploadSave(PlayerSave? save)
    {
        await Async.WaitForFrames(2, destroyToken);
        await SendSaveUploadRequest(save, await CompressSave(save), isGameStart: false);
    }

    /// <summary>
    /// Uploads the save when the game is paused, so that the player can continue on another device. The save is compressed immediately,
    /// because there may be no further frame.
    /// </summary>
    public void UploadSaveOnPause()
    {
        if (saveStore.PlayerSave is not { IsInitialized: true } save || !accountLink.IsAccountLinked)
            return;
        var compressedSave = JsonUtils.Compress(JsonUtils.SerializeWithRetries(save));
        SendSaveUploadRequest(save, compressedSave, isGameStart: false).FireAndForget();
    }

    /// <summary>Uploads the save at the start of the game, and uses the response's save if it contains more progress.</summary>
    public async Task<SaveUploadResponse?> ExchangeSavesAtGameStart() =>
        await SendSaveUploadRequest(saveStore.PlayerSave, await CleanUpAndCompressSave(), isGameStart: true);

    private async Task<string> CleanUpAndCompressSave()
    {
        if (saveStore.PlayerSave?.BoardTask == null)
            return "";
        await saveStore.PlayerSave.BoardTask.TryShortenCompletedTaskList();
        return await CompressSave(saveStore.PlayerSave);
    }

    private async Task<SaveUploadResponse?> SendSaveUploadRequest(PlayerSave? save, string compressedSave, bool isGameStart)
    {
        if (accountLink.AccountLinkEntity is not { } account)
            return null;
        if (!isGameStart && compressedSave == "")
            return null;
        // While saving is disabled, the linked account may already belong to another player, so the current save must not be uploaded.
        var isSavingEnabled = QueuedSaveWriter.Instance is { IsSavingDisabled: false };
        if (!isSavingEnabled)
            return null;
        var response = await backendClient.UploadSave(new SaveUploadRequest(account, save, compressedSave, isGameStart), destroyToken);
        // Ignores a save in the response if the player has linked or unlinked an account during the request.
        if (accountLink.IsCurrentAccount(account))
            ApplySaveUploadResponse(response, isGameStart);
        return response;
    }

    private void ApplySaveUploadResponse(SaveUploadResponse? response, bool isGameStart)
    {
        if (response?.is_link_lost == true)
            accountLink.RemoveAccountLinkLostByBackend();
        if (isGameStart)
        {
            ReplaceSaveFromStartupResponse(response);
            UpdatePlayerCountry(response);
        }
        else
            ReplaceSaveFromResponseDuringPlay(response);
        newDayNotifier.SaveServerTimeFromResponse(response);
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
        var serverSave = SaveSwitcher.DecompressSave(compressedServerSave);
        if (serverSave == null)
            return;
        var isCurrentSaveKept = saveStore.PlayerSave != null && !saveStore.PlayerSave.ShouldBeReplacedByServerSave(serverSave.Save);
        if (isCurrentSaveKept)
        {
            LogManager.Log("Board Entity Update skipped. No need to change local data.");
            return;
        }
        if (startup.AreFeaturesUsingSave)
        {
            OngoingSaveReplacement = RestartWithServerSave(serverSave);
            OngoingSaveReplacement.FireAndForget();
            return;
        }

        // Uses the new save without a restart, because no feature uses the current save yet.
        saveSwitcher.ReplaceSave(serverSave, accountLink.AccountIdForPurchases, saveStore.PlayerSave);
        // Writes the new save to disk before it is loaded. If it contains values that this version can't read, LoadSave backs them up from
        // the file.
        saveStore.SaveToDiskNow();
        saveLoader.LoadSave();
    }

    private static void UpdatePlayerCountry(SaveUploadResponse? response)
    {
        if (response != null && Installation.SavedData is { } analytics)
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
        var isShared = isLinkingAccount || BackendApiConfig.IsBackendConfigured || accountLink.IsAccountLinked;
        if (save == null || !isShared)
            return "";
        var snapshot = InMemorySaveCopier.CreateCopy(save);
        return await BackgroundJobs.Run(() => JsonUtils.Compress(JsonUtils.SerializeWithRetries(snapshot)));
    }
}
