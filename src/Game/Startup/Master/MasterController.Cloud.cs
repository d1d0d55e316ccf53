using Newtonsoft.Json.Linq;
using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// The player's record on the backend. Its answers may bring the one of another device that is further on.
public sealed partial class MasterController
{
    private const string KeyLeftGame = "left_game_";

    /// <summary>Ends when a further game that came in mid-play has taken the place of this one.</summary>
    public Task Takeover { get; private set; } = Task.CompletedTask;

    /// <summary>Answers nothing when the push failed.</summary>
    public async Task<DataSaveResponse?> PushBoardToCloud() =>
        await SendDataSaveRequest(_boardEntity, await Pack(_boardEntity), isInit: false);

    /// <summary>Has the backend forget the player; answers whether it did.</summary>
    /// <param name="authType">The account of her last login; with it goes the game that its devices share.</param>
    /// <param name="platformUserID">Her id there.</param>
    public async Task<bool> ClearCloudData(AuthType authType, string platformUserID)
    {
        if (AccountController.AuthenticationEntity is not { } account)
            return false;
        if (ApiConfig.IsUseNewLeaderboard())
            await PushBoardToCloud();
        var request = new DataSaveRequest(account, record: null, "", isInit: false);
        request.InitSocialLoginRequest(authType, authType == AuthType.PASSWORD ? "" : platformUserID);
        if (!await MasterApiController.ClearDataSaveRequest(request, Life))
            return false;
        LeaderboardController.Forget();
        CouponClientService.Forget();
        return true;
    }

    /// <summary>Links or unlinks an account. A record that comes back is stored, and takes effect at the next start.</summary>
    public async Task<DataSaveResponse?> SocialLogin(bool isLogout, string? platformUserID, AuthType authType)
    {
        if (_boardEntity == null || AccountController.AuthenticationEntity is not { } account)
            return null;
        // The game in play may be another player's, and where the account has none yet, the backend keeps what comes.
        var own = isLogout ? null : FindLeftGame(platformUserID!);
        var sent = own ?? _boardEntity;
        var request = new DataSaveRequest(account, sent, await Pack(sent, isLinking: true), isInit: false);
        request.InitSocialLoginRequest(authType, platformUserID);
        if (await MasterApiController.SendSocialStatusChangeRequest(request, isLogout, Life) is not { } response)
            return null;

        var hasBoard = !string.IsNullOrWhiteSpace(response.new_board_data);
        var isNew = ApiConfig.IsUseNewLeaderboard() ? hasBoard : response.force_board_update;
        var json = "";
        var remote = isNew && hasBoard ? Unpack(response.new_board_data!, out json) : null;
        if (isNew && hasBoard && remote == null)
        {
            LogManager.Log("SendSocialLoginRequest Board Entity null failed");
            return null;
        }
        if (!isLogout)
            GoOnAs(platformUserID!, own, remote, json);
        else if (isNew)
            GiveWayTo(remote, json, platformUserID, _boardEntity);
        return response;
    }

    /// <summary>What this account's player has played here, while another player's game goes on.</summary>
    private BoardEntity? FindLeftGame(string account) =>
        account != AccountController.AuthenticationEntity!.LastUserID && Store.GetString(KeyLeftGame + account) is not "" and var game
            ? Unpack(game, out _)
            : null;

    /// <summary>
    /// The account's game comes, unless she has played further on this computer. Whoever was logged in here before her may have done so, too, since
    /// the last save: that game waits here for its own player.
    /// </summary>
    private void GoOnAs(string account, BoardEntity? own, BoardEntity? remote, string json)
    {
        var last = AccountController.AuthenticationEntity!.LastUserID;
        // Older versions forgot whose game it was once he had his data deleted.
        if (own == null && (last == null || last == account))
        {
            // The save after the restart brings the server up to date.
            if (_boardEntity!.GivesWayTo(remote))
                GiveWayTo(remote, json, account, _boardEntity);
            else
                LogManager.Log("Board Entity Update skipped. No need to change local data.");
            return;
        }

        IAPController.CountAsConfirmed(_boardEntity!);
        FinishSaving();
        Store.SetString(KeyLeftGame + last, Store.GetString(JsonUtils.CompressedPrefix + KeyDefaultBoardLabel));
        // Within a level the later of the two has what she got since.
        if (own != null && (remote == null || Progress(own).CompareTo(Progress(remote)) >= 0))
            GiveWayTo(own, JsonUtils.Decompress(Store.GetString(KeyLeftGame + account)), account, own);
        else if (remote != null)
            GiveWayTo(remote, json, account, own);
        Store.Delete(KeyLeftGame + account);

        static (int, long) Progress(BoardEntity game) => (game.User.Level, LastSaveOf(game));
    }

    /// <summary>
    /// The one way in which another game takes the place of this one. In play nothing of the record at hand is saved from here on: whoever calls
    /// this restarts the game, whatever else may fail.
    /// </summary>
    /// <param name="remote">What takes its place.</param>
    /// <param name="json">The same as it was sent: a newer version of the game may know more of it.</param>
    /// <param name="account">Whose it is.</param>
    /// <param name="own">The game that she has played on this computer so far; none where another player has.</param>
    private void GiveWayTo(BoardEntity? remote, string json, string? account, BoardEntity? own)
    {
        LogManager.Log("Board Entity Updated with Remote");
        // Support can give the replaced record back, should the server have been wrong.
        FinishSaving();
        Store.KeepAside();
        AvatarPortraitController.DeletePortraits();
        // The experiments that were entered with it no longer count.
        UserAttributes.SetAttributes(
            new() { [UserAttributes.TEST_ENTERED_NAMES] = new JArray(), [UserAttributes.TEST_ENTERED_VALUES] = new JArray() }
        );
        if (remote != null)
        {
            TakeTimesOf(remote);
            json = BringAlong(remote, json, account, own);
        }
        // After a login the account reaches the disk with it: a crash between the two would give one player's game to another.
        JsonUtils.Replace(KeyDefaultBoardLabel, json, lockSave: _isRecordFinal);
    }

    /// <summary>What she was paid or has paid for in a game that gives way is still hers; answers the text with it.</summary>
    private string BringAlong(BoardEntity remote, string json, string? account, BoardEntity? own)
    {
        var isMore =
            BringPurchases(_boardEntity, remote, account)
            | BringPurchases(own, remote, account)
            | (remote.CouponEntity ??= new()).TakeOver(own?.CouponEntity);
        if (!isMore)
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
    private async Task RestartWith(BoardEntity remote, string json)
    {
        var account = AccountController.AuthenticationEntity;
        await Async.Until(() => IsMainSceneStarted && !ScreenInput.IsBusy && !HasSomethingUnderWay, Life);
        if (!AccountController.IsPresent(account) || _boardEntity?.GivesWayTo(remote) != true)
            return;
        GiveWayTo(remote, json, AccountController.AccountID, _boardEntity);
        RestartApp();
    }

    public void SaveDataToCloud(BoardEntity record) => UpdateUserDataInCloudDelayed(record).Forget();

    internal async Task UpdateUserDataInCloudDelayed(BoardEntity? entity)
    {
        await Async.Frames(2, Life);
        await SendDataSaveRequest(entity, await Pack(entity), isInit: false);
    }

    /// <summary>
    /// What was played since the last level lies nowhere else, and her other devices shall go on with it. No frame may follow, so a linked
    /// game is packed inside the call.
    /// </summary>
    private void ShareBeforeLeaving()
    {
        if (_boardEntity is { IsInitialized: true } record && AccountController.IsLinked)
            SendDataSaveRequest(record, JsonUtils.Compress(JsonUtils.ForceSerializeToJson(record)), isInit: false).Forget();
    }

    private async Task<string> GetSavedGzipBoard()
    {
        if (_boardEntity?.BoardTask == null)
            return "";
        await _boardEntity.BoardTask.OptimizeCompletedTaskData();
        return await Pack(_boardEntity);
    }

    private async Task<DataSaveResponse?> SendDataSaveRequest(BoardEntity? entity, string compressed, bool isInit)
    {
        // Under the lock the stored record is already another one, and the account may be another player's.
        if (
            AccountController.AuthenticationEntity is not { } account
            || (!isInit && compressed == "")
            || SaveWorker.Instance is not { IsLocked: false }
        )
            return null;
        var response = await MasterApiController.SendDataSaveRequest(new DataSaveRequest(account, entity, compressed, isInit), Life);
        // She has linked or unlinked the game meanwhile, and it has started anew or is about to.
        if (!AccountController.IsPresent(account))
            return response;
        if (response?.is_link_lost == true)
            AccountController.LoseLink();
        if (isInit)
        {
            ProcessInitResponse(response);
            ProcessRemoteConfig(response);
        }
        else
            ProcessDataUpdateResponse(response);
        _dateAndTimeHandler.ProcessServerTime(response);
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
        TakeIfFurther(response.new_board_data);
    }

    private void TakeIfFurther(string board)
    {
        if (Unpack(board, out var json) is not { } remote)
            return;
        if (_boardEntity?.GivesWayTo(remote) == false)
        {
            LogManager.Log("Board Entity Update skipped. No need to change local data.");
            return;
        }
        if (_isRecordFinal)
        {
            (Takeover = RestartWith(remote, json)).Forget();
            return;
        }

        // In time for this start to go on with it.
        GiveWayTo(remote, json, AccountController.AccountID, _boardEntity);
        // What this version would drop of it is kept aside from the disk.
        FinishSaving();
        LoadRecord();
    }

    /// <summary>
    /// Purchases in a level that the other game has left behind, and what was promised beside a price that she has yet to pay; answers whether
    /// there is any.
    /// </summary>
    private static bool BringPurchases(BoardEntity? left, BoardEntity remote, string? account)
    {
        if (left == null)
            return false;
        var (ours, theirs) = (left.GetOffers(), remote.GetOffers());
        var known = theirs.BroughtAlong;
        var missing = ours
            .BroughtAlong.Concat(left.Meta.PurchasedItemEntities ?? [])
            .Where(purchase =>
                purchase.Slip != null
                && purchase.Account == account
                && !remote.Meta.HasOrder(purchase.TransactionID)
                && !known.Exists(each => each.TransactionID == purchase.TransactionID)
            )
            .ToList();
        known.AddRange(missing);
        missing.ForEach(purchase => purchase.Slip!.Turn = PendingPurchase.NoTurn);
        // The store of this device reports to whichever game is in play.
        var unpaid = ours.OrderSlips.FindAll(slip => !theirs.OrderSlips.Exists(each => each.Number == slip.Number));
        unpaid.ForEach(theirs.TakeOver);
        return missing.Count + unpaid.Count > 0;
    }

    private static void ProcessRemoteConfig(DataSaveResponse? response)
    {
        if (response != null && SDKController.Instance?.AnalyticsEntity is { } analytics)
        {
            LogManager.Log("ProcessRemoteConfig started");
            analytics.UpdateRemoteConfig(analytics, response.country);
        }
        else
            LogManager.LogWarning("ProcessRemoteConfig not started");
    }

    private void ProcessDataUpdateResponse(DataSaveResponse? response)
    {
        if (response == null)
            LogManager.LogWarning("ProcessDataUpdateResponse response null");
        else if (response.is_updated)
            LogManager.Log("ProcessDataUpdateResponse response success and updated");
        else
            LogManager.LogWarning("ProcessDataUpdateResponse response is not updated");
        // Meanwhile she has played on another device.
        if (!string.IsNullOrWhiteSpace(response?.new_board_data))
            TakeIfFurther(response.new_board_data);
    }

    /// <summary>The record as the backend takes it; empty when there is no record, or nobody to share it with.</summary>
    private async Task<string> Pack(BoardEntity? entity, bool isLinking = false)
    {
        var isShared = isLinking || ApiConfig.HasServer || AccountController.IsLinked;
        if (entity == null || !isShared)
            return "";
        var snapshot = SaveSnapshot.Of(entity);
        return await BackgroundJobs.Run(() => JsonUtils.Compress(JsonUtils.ForceSerializeToJson(snapshot)));
    }

    /// <summary>
    /// As this game would load it: compared as it was sent, a record of a version that knows more friends would stay further than its own copy.
    /// </summary>
    private BoardEntity? Unpack(string compressed, out string json)
    {
        try
        {
            json = JsonUtils.Decompress(compressed);
            var record = JsonUtils.Deserialize<BoardEntity>(json);
            if (!SaveRepair.HasAllParts(record))
                return null;
            new SaveRepair(MainBoardData).Mend(record!);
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
