using Newtonsoft.Json.Linq;
using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// The player's record on the backend. Its answers may bring the one of another device that is further on.
public sealed partial class MasterController
{
    private const string InactiveAccountSaveKeyPrefix = "left_game_";

    /// <summary>Ends when a further game that came in mid-play has taken the place of this one.</summary>
    public Task SaveReplacement { get; private set; } = Task.CompletedTask;

    /// <summary>Answers nothing when the push failed.</summary>
    public async Task<DataSaveResponse?> UploadCurrentSave() =>
        await SendDataSaveRequest(_boardEntity, await CompressSave(_boardEntity), isInit: false);

    /// <summary>Has the backend forget the player; answers whether it did.</summary>
    /// <param name="authType">The account of her last login; with it goes the game that its devices share.</param>
    /// <param name="platformUserID">Her id there.</param>
    public async Task<bool> ClearCloudData(AuthType authType, string platformUserID)
    {
        if (AccountController.AuthenticationEntity is not { } account)
            return false;
        if (ApiConfig.UsesNewBackend())
            await UploadCurrentSave();
        var request = new DataSaveRequest(account, record: null, "", isInit: false);
        request.SetSocialAccount(authType, authType == AuthType.PASSWORD ? "" : platformUserID);
        if (!await MasterApiController.SendClearDataRequest(request, DestroyToken))
            return false;
        LeaderboardController.ClearAccount();
        InboxService.DeleteAllMails();
        return true;
    }

    /// <summary>Links or unlinks an account. A record that comes back is stored, and takes effect at the next start.</summary>
    public async Task<DataSaveResponse?> ChangeAccountLink(bool isLogout, string? platformUserID, AuthType authType)
    {
        if (_boardEntity == null || AccountController.AuthenticationEntity is not { } account)
            return null;
        // The game in play may be another player's, and where the account has none yet, the backend keeps what comes.
        var inactiveSave = isLogout ? null : FindInactiveAccountSave(platformUserID!);
        var sentSave = inactiveSave ?? _boardEntity;
        var request = new DataSaveRequest(account, sentSave, await CompressSave(sentSave, isLinking: true), isInit: false);
        request.SetSocialAccount(authType, platformUserID);
        var response = await MasterApiController.SendAccountLinkRequest(request, isLogout, DestroyToken);
        if (response == null)
            return null;

        var hasServerSave = !string.IsNullOrWhiteSpace(response.new_board_data);
        var isSaveReplaced = ApiConfig.UsesNewBackend() ? hasServerSave : response.force_board_update;
        BoardEntity? serverSave = null;
        var serverSaveJson = "";
        if (isSaveReplaced && hasServerSave)
        {
            serverSave = DecompressSave(response.new_board_data!, out serverSaveJson);
            if (serverSave == null)
            {
                LogManager.Log("SendSocialLoginRequest Board Entity null failed");
                return null;
            }
        }

        if (!isLogout)
            SwitchToAccountSave(platformUserID!, inactiveSave, serverSave, serverSaveJson);
        else if (isSaveReplaced)
            ReplaceSave(serverSave, serverSaveJson, platformUserID, _boardEntity);
        return response;
    }

    /// <summary>What this account's player has played here, while another player's game goes on.</summary>
    private BoardEntity? FindInactiveAccountSave(string account)
    {
        if (account == AccountController.AuthenticationEntity!.LastUserID)
            return null;
        var compressedSave = Store.GetString(InactiveAccountSaveKeyPrefix + account);
        return compressedSave == "" ? null : DecompressSave(compressedSave, out _);
    }

    /// <summary>
    /// The account's game comes, unless she has played further on this computer. Whoever was logged in here before her may have done so, too, since
    /// the last save: that game waits here for its own player.
    /// </summary>
    private void SwitchToAccountSave(string account, BoardEntity? inactiveSave, BoardEntity? serverSave, string serverSaveJson)
    {
        var lastAccount = AccountController.AuthenticationEntity!.LastUserID;
        // Older versions forgot whose game it was once he had his data deleted.
        var isCurrentSaveOfAccount = inactiveSave == null && (lastAccount == null || lastAccount == account);
        if (isCurrentSaveOfAccount)
        {
            // The save after the restart brings the server up to date.
            if (_boardEntity!.ShouldBeReplacedBy(serverSave))
                ReplaceSave(serverSave, serverSaveJson, account, _boardEntity);
            else
                LogManager.Log("Board Entity Update skipped. No need to change local data.");
            return;
        }

        IAPController.MarkSavedPurchasesGranted(_boardEntity!);
        SaveToDiskNow();
        var currentSave = Store.GetString(JsonUtils.CompressedPrefix + MainBoardLabel);
        Store.SetString(InactiveAccountSaveKeyPrefix + lastAccount, currentSave);

        var inactiveSaveKey = InactiveAccountSaveKeyPrefix + account;
        if (IsInactiveSaveAhead(inactiveSave, serverSave))
        {
            var inactiveSaveJson = JsonUtils.Decompress(Store.GetString(inactiveSaveKey));
            ReplaceSave(inactiveSave, inactiveSaveJson, account, inactiveSave);
        }
        else if (serverSave != null)
            ReplaceSave(serverSave, serverSaveJson, account, inactiveSave);
        Store.Delete(inactiveSaveKey);
    }

    private static bool IsInactiveSaveAhead(BoardEntity? inactiveSave, BoardEntity? serverSave)
    {
        if (inactiveSave == null)
            return false;
        if (serverSave == null)
            return true;
        if (inactiveSave.User.Level != serverSave.User.Level)
            return inactiveSave.User.Level > serverSave.User.Level;
        // Within a level the later of the two has what she got since.
        return GetLastSaveTime(inactiveSave) >= GetLastSaveTime(serverSave);
    }

    /// <summary>
    /// The one way in which another game takes the place of this one. In play nothing of the record at hand is saved from here on: whoever calls
    /// this restarts the game, whatever else may fail.
    /// </summary>
    /// <param name="newSave">What takes its place.</param>
    /// <param name="json">The same as it was sent: a newer version of the game may know more of it.</param>
    /// <param name="account">Whose it is.</param>
    /// <param name="localAccountSave">The game that she has played on this computer so far; none where another player has.</param>
    private void ReplaceSave(BoardEntity? newSave, string json, string? account, BoardEntity? localAccountSave)
    {
        LogManager.Log("Board Entity Updated with Remote");
        // Support can give the replaced record back, should the server have been wrong.
        SaveToDiskNow();
        Store.BackUpFiles();
        AvatarPortraitController.DeletePortraits();
        // The experiments that were entered with it no longer count.
        UserAttributes.SetAttributes(
            new() { [UserAttributes.TEST_ENTERED_NAMES] = new JArray(), [UserAttributes.TEST_ENTERED_VALUES] = new JArray() }
        );
        if (newSave != null)
        {
            StoreLastPlayedTimes(newSave);
            json = CopyPurchasesAndCoupons(newSave, json, account, localAccountSave);
        }
        // After a login the account reaches the disk with it: a crash between the two would give one player's game to another.
        JsonUtils.ReplaceSave(MainBoardLabel, json, lockSave: _isSaveFinal);
    }

    /// <summary>What she was paid or has paid for in a game that gives way is still hers; answers the text with it.</summary>
    private string CopyPurchasesAndCoupons(BoardEntity remote, string json, string? account, BoardEntity? localAccountSave)
    {
        var hasPurchasesOfCurrentSave = CopyMissingPurchases(_boardEntity, remote, account);
        var hasPurchasesOfAccountSave = CopyMissingPurchases(localAccountSave, remote, account);
        remote.CouponEntity ??= new();
        var hasCoupons = remote.CouponEntity.AddUnpaidCouponsFrom(localAccountSave?.CouponEntity);
        if (!hasPurchasesOfCurrentSave && !hasPurchasesOfAccountSave && !hasCoupons)
            return json;
        // All else stays as it was sent.
        var game = JsonUtils.Deserialize<JObject>(json)!;
        game.Merge(
            JObject.FromObject(new { remote.PopupOffersEntity, remote.CouponEntity }),
            new JsonMergeSettings { MergeArrayHandling = MergeArrayHandling.Replace }
        );
        return game.ToString(Formatting.None);
    }

    /// <summary>The answer has come in mid-play. Played on, the record at hand would only be replaced at the next start.</summary>
    private async Task RestartWithRemoteSave(BoardEntity remote, string json)
    {
        var account = AccountController.AuthenticationEntity;
        await Async.WaitUntil(() => IsMainSceneStarted && !ScreenInput.IsAnyBlockActive && !IsPlayerOccupied, DestroyToken);
        if (!AccountController.IsCurrentAccount(account) || _boardEntity?.ShouldBeReplacedBy(remote) != true)
            return;
        ReplaceSave(remote, json, AccountController.AccountID, _boardEntity);
        RestartApp();
    }

    public void StartSaveUpload(BoardEntity boardEntity) => UploadSave(boardEntity).FireAndForget();

    internal async Task UploadSave(BoardEntity? entity)
    {
        await Async.WaitForFrames(2, DestroyToken);
        await SendDataSaveRequest(entity, await CompressSave(entity), isInit: false);
    }

    /// <summary>
    /// What was played since the last level lies nowhere else, and her other devices shall go on with it. No frame may follow, so a linked
    /// game is packed inside the call.
    /// </summary>
    private void UploadSaveOnPause()
    {
        if (_boardEntity is not { IsInitialized: true } save || !AccountController.IsLinked)
            return;
        var compressedSave = JsonUtils.Compress(JsonUtils.SerializeWithRetries(save));
        SendDataSaveRequest(save, compressedSave, isInit: false).FireAndForget();
    }

    private async Task<string> GetCompressedSave()
    {
        if (_boardEntity?.BoardTask == null)
            return "";
        await _boardEntity.BoardTask.CompactCompletedTasks();
        return await CompressSave(_boardEntity);
    }

    private async Task<DataSaveResponse?> SendDataSaveRequest(BoardEntity? entity, string compressed, bool isInit)
    {
        if (AccountController.AuthenticationEntity is not { } account)
            return null;
        if (!isInit && compressed == "")
            return null;
        // Under the lock the stored record is already another one, and the account may be another player's.
        if (SaveWorker.Instance is not { IsLocked: false })
            return null;
        var response = await MasterApiController.SendDataSaveRequest(
            new DataSaveRequest(account, entity, compressed, isInit),
            DestroyToken
        );
        // She has linked or unlinked the game meanwhile, and it has started anew or is about to.
        if (!AccountController.IsCurrentAccount(account))
            return response;
        if (response?.is_link_lost == true)
            AccountController.RemoveLostLink();
        if (isInit)
        {
            ProcessInitResponse(response);
            UpdatePlayerCountry(response);
        }
        else
            ProcessSaveResponse(response);
        _dayAndServerTimeTracker.SaveServerTime(response);
        return response;
    }

    private void ProcessInitResponse(DataSaveResponse? response)
    {
        if (response == null || string.IsNullOrWhiteSpace(response.new_board_data))
        {
            LogManager.Log("SendInitRequest response " + (response == null ? "fail" : "success but new_board_data null."));
            return;
        }

        LogManager.Log("SendInitRequest response success with new_board_data filled");
        ReplaceSaveIfServerIsAhead(response.new_board_data);
    }

    private void ReplaceSaveIfServerIsAhead(string compressedSave)
    {
        var serverSave = DecompressSave(compressedSave, out var json);
        if (serverSave == null)
            return;
        if (_boardEntity?.ShouldBeReplacedBy(serverSave) == false)
        {
            LogManager.Log("Board Entity Update skipped. No need to change local data.");
            return;
        }
        if (_isSaveFinal)
        {
            SaveReplacement = RestartWithRemoteSave(serverSave, json);
            SaveReplacement.FireAndForget();
            return;
        }

        // In time for this start to go on with it.
        ReplaceSave(serverSave, json, AccountController.AccountID, _boardEntity);
        // What this version would drop of it is kept aside from the disk.
        SaveToDiskNow();
        LoadSave();
    }

    /// <summary>
    /// Purchases in a level that the other game has left behind, and what was promised beside a price that she has yet to pay; answers whether
    /// there is any.
    /// </summary>
    private static bool CopyMissingPurchases(BoardEntity? replacedSave, BoardEntity newSave, string? account)
    {
        if (replacedSave == null)
            return false;
        var replacedOffers = replacedSave.GetOffers();
        var newOffers = newSave.GetOffers();

        var knownPurchases = newOffers.BroughtAlong;
        var missingPurchases = replacedOffers
            .BroughtAlong.Concat(replacedSave.Meta.PurchasedItemEntities ?? [])
            .Where(purchase => purchase.Slip != null && purchase.Account == account)
            .Where(purchase => !newSave.Meta.HasTransaction(purchase.TransactionID))
            .Where(purchase => !knownPurchases.Exists(known => known.TransactionID == purchase.TransactionID))
            .ToList();
        knownPurchases.AddRange(missingPurchases);
        foreach (var purchase in missingPurchases)
            purchase.Slip!.Turn = PendingPurchase.NoEventRun;

        // The store of this device reports to whichever game is in play.
        var missingPendingPurchases = replacedOffers.OrderSlips.FindAll(pending =>
            !newOffers.OrderSlips.Exists(known => known.Number == pending.Number)
        );
        missingPendingPurchases.ForEach(newOffers.AddPurchaseOfOtherSave);
        return missingPurchases.Count > 0 || missingPendingPurchases.Count > 0;
    }

    private static void UpdatePlayerCountry(DataSaveResponse? response)
    {
        if (response != null && SDKController.Instance?.AnalyticsEntity is { } analytics)
        {
            LogManager.Log("ProcessRemoteConfig started");
            analytics.UpdateCountry(analytics, response.country);
        }
        else
            LogManager.LogWarning("ProcessRemoteConfig not started");
    }

    private void ProcessSaveResponse(DataSaveResponse? response)
    {
        if (response == null)
            LogManager.LogWarning("ProcessDataUpdateResponse response null");
        else if (response.is_updated)
            LogManager.Log("ProcessDataUpdateResponse response success and updated");
        else
            LogManager.LogWarning("ProcessDataUpdateResponse response is not updated");
        // Meanwhile she has played on another device.
        if (!string.IsNullOrWhiteSpace(response?.new_board_data))
            ReplaceSaveIfServerIsAhead(response.new_board_data);
    }

    /// <summary>The record as the backend takes it; empty when there is no record, or nobody to share it with.</summary>
    private async Task<string> CompressSave(BoardEntity? entity, bool isLinking = false)
    {
        var isShared = isLinking || ApiConfig.HasServer || AccountController.IsLinked;
        if (entity == null || !isShared)
            return "";
        var snapshot = SaveSnapshot.Create(entity);
        return await BackgroundJobs.Run(() => JsonUtils.Compress(JsonUtils.SerializeWithRetries(snapshot)));
    }

    /// <summary>
    /// As this game would load it: compared as it was sent, a record of a version that knows more friends would stay further than its own copy.
    /// </summary>
    private BoardEntity? DecompressSave(string compressed, out string json)
    {
        try
        {
            json = JsonUtils.Decompress(compressed);
            var record = JsonUtils.Deserialize<BoardEntity>(json);
            if (!SaveRepair.HasAllParts(record))
                return null;
            new SaveRepair(MainBoardData).Repair(record!);
            return record;
        }
        catch (Exception e) when (e is FormatException or InvalidDataException)
        {
            LogManager.LogWarning($"Error while deserializing \nMessage: {e}");
            json = "";
            return null;
        }
    }
}
