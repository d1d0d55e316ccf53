namespace RibbonRoom;

// What the player needs at once comes before the game opens.
public sealed partial class ContentDownloader : IEventReceiver<BoardEvent.RetryContentDownload>
{
    private const float PopupDelay = 0.5f,
        PatienceSeconds = 0.5f;

    private ContentStatus _status;
    private double _patienceEnds;
    private long _wholeSize;
    private int _percentage;

    public ContentStatus ContentDownloadStatus => Packs.HasHost ? _status : ContentStatus.Valid;

    /// <summary>Whether the host has been asked, successfully or not, so that features can start with the newest content.</summary>
    public bool IsInitialized => _question.IsCompleted || Time.RealNow >= _patienceEnds;

    /// <summary>Asks the host while the start goes on. A first start fetches nothing.</summary>
    public void Initialize(BoardEntity? boardEntity)
    {
        (_status, _wholeSize, _percentage) = (ContentStatus.Empty, 0, 0);
        _patienceEnds = Time.RealNow + PatienceSeconds;
        if (boardEntity != null && Packs.HasHost)
            IsInternetConnectedAwaitable().Forget();
    }

    public void SplashProcedure()
    {
        if (Packs.HasHost)
            FetchForSplash(_question).Forget();
    }

    public void OnEvent(BoardEvent.RetryContentDownload e) => FetchForSplash(IsInternetConnectedAwaitable()).Forget();

    private async Task FetchForSplash(Task<bool> connection)
    {
        var isConnected = false;
        try
        {
            if (CurrentGame.Player is { } player)
            {
                // A host that is slow to answer keeps waiting only who cannot play without it.
                await Async.Until(() => connection.IsCompleted || (Time.RealNow >= _patienceEnds && IsValidToOpenApp(player)));
                if (connection.IsCompleted)
                    isConnected = await connection;
                else
                    CatchUp(connection, player).Forget();
                var labels = LabelsForSplash(player);
                var missing = Packs.MissingBytes(labels);
                LogManager.Log(
                    $"Addressable: CheckInternetConnection {isConnected}, {(missing == 0 ? "No need to download" : $"{missing} bytes")}"
                );
                _wholeSize = Math.Max(_wholeSize, missing);
                // The bar goes on where an earlier try broke off.
                var isWhole =
                    isConnected && await Download(labels, "splash", share => ShowProgress(1 - (1 - share) * missing / _wholeSize));
                if (!isWhole && !IsValidToOpenApp(player))
                {
                    await Async.Delay(PopupDelay);
                    Master.ShowCharDownloadPopup();
                    return;
                }
            }
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            // Nobody is kept out by a fault in here.
            LogManager.LogWarningToAll($"Addressable: The splash content fails: {failure}");
        }
        _status = ContentStatus.Valid;
        foreach (var request in _requests.Values.Where(IsForced).Order().ToList())
            Complete(request);
        if (isConnected)
            await FetchBesideSplash();
    }

    /// <summary>The host answers after all, and she plays already.</summary>
    private async Task CatchUp(Task<bool> connection, BoardEntity player)
    {
        if (!await connection || CurrentGame.Player != player)
            return;
        // What features asked for before anyone knew of it was taken as being here.
        await Download([.. LabelsForSplash(player).Union(_downloaded)], "background");
        await FetchBesideSplash();
    }

    private Task FetchBesideSplash() =>
        RunPass([.. _requests.Values.Where(request => request.ContentDownloadType == ContentDownloadType.SplashBackground)], "splash");

    private List<string> LabelsForSplash(BoardEntity player) =>
        [
            .. CharactersForSplash(player.Meta),
            .. Master.MasterFeatureHandler.GetHandlers<IContentLabelsHandler>().SelectMany(handler => handler.GetContentLabels()),
            .. _requests.Values.Where(IsForced).Order().Select(request => request.ContentLabel),
        ];

    /// <summary>Whether the player can go on with what is here.</summary>
    private bool IsValidToOpenApp(BoardEntity player) =>
        _requests.Values.Where(IsForced).All(request => Packs.Serves(request.ContentLabel))
        && Master
            .MasterFeatureHandler.GetHandlers<IContentLabelsHandler>()
            .Where(handler => handler.IsContentMissed)
            .All(handler => handler.GetContentLabels().All(Packs.Serves))
        && IsValidToOpenCharacter(player.Meta.MetaLevel);

    private void ShowProgress(float share)
    {
        _status = ContentStatus.Downloading;
        var percentage = (int)(100 * share);
        if (percentage == _percentage)
            return;
        _percentage = percentage;
        LogManager.Log($"Download progress: {percentage} status: {_status}");
        Master.SplashScreen.OpenDownloadingState(percentage);
        EventBus<SplashScreenEvent.ForegroundDownloadNewStepStarted>.Raise(new());
    }
}
