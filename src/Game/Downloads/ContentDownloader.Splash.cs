namespace RibbonRoom;

// What the player needs at once comes before the game opens.
public sealed partial class ContentDownloader : IEventReceiver<BoardEvents.RetryContentDownload>
{
    private const float PopupDelaySeconds = 0.5f,
        HostTimeoutSeconds = 0.5f;

    private ContentStatus _status;
    private double _hostTimeoutAt;
    private long _totalBytes;
    private int _percentage;

    public ContentStatus ContentDownloadStatus => Packs.HasHost ? _status : ContentStatus.Valid;

    /// <summary>Whether the host has been asked, successfully or not, so that features can start with the newest content.</summary>
    public bool IsInitialized => _connectionCheck.IsCompleted || Time.RealSeconds >= _hostTimeoutAt;

    /// <summary>Asks the host while the start goes on. A first start fetches nothing.</summary>
    public void Initialize(BoardEntity? boardEntity)
    {
        (_status, _totalBytes, _percentage) = (ContentStatus.Empty, 0, 0);
        _hostTimeoutAt = Time.RealSeconds + HostTimeoutSeconds;
        if (boardEntity != null && Packs.HasHost)
            CheckConnection().FireAndForget();
    }

    public void StartSplashDownload()
    {
        if (Packs.HasHost)
            DownloadSplashContent(_connectionCheck).FireAndForget();
    }

    public void OnEvent(BoardEvents.RetryContentDownload e) => DownloadSplashContent(CheckConnection()).FireAndForget();

    private async Task DownloadSplashContent(Task<bool> connectionCheck)
    {
        var isConnected = false;
        try
        {
            if (CurrentGame.Player is { } player)
            {
                // A host that is slow to answer keeps waiting only who cannot play without it.
                await Async.WaitUntil(() =>
                    connectionCheck.IsCompleted || (Time.RealSeconds >= _hostTimeoutAt && CanStartWithLocalContent(player))
                );
                if (connectionCheck.IsCompleted)
                    isConnected = await connectionCheck;
                else
                    DownloadAfterLateResponse(connectionCheck, player).FireAndForget();
                var labels = GetSplashLabels(player);
                var missing = Packs.GetMissingBytes(labels);
                LogManager.Log(
                    $"Addressable: CheckInternetConnection {isConnected}, {(missing == 0 ? "No need to download" : $"{missing} bytes")}"
                );
                _totalBytes = Math.Max(_totalBytes, missing);
                // The bar goes on where an earlier try broke off.
                var isWhole =
                    isConnected && await Download(labels, "splash", share => ShowProgress(1 - (1 - share) * missing / _totalBytes));
                if (!isWhole && !CanStartWithLocalContent(player))
                {
                    await Async.Delay(PopupDelaySeconds);
                    Master.ShowCharacterDownloadPopup();
                    return;
                }
            }
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            // Nobody is kept out by a fault in here.
            LogManager.LogWarningAlways($"Addressable: The splash content fails: {failure}");
        }
        _status = ContentStatus.Valid;
        foreach (var request in _requestsByFeature.Values.Where(IsRequiredForStart).Order().ToList())
            CompleteRequest(request);
        if (isConnected)
            await DownloadSplashBackgroundContent();
    }

    /// <summary>The host answers after all, and she plays already.</summary>
    private async Task DownloadAfterLateResponse(Task<bool> connectionCheck, BoardEntity player)
    {
        if (!await connectionCheck || CurrentGame.Player != player)
            return;
        // What features asked for before anyone knew of it was taken as being here.
        await Download([.. GetSplashLabels(player).Union(_downloadedLabels)], "background");
        await DownloadSplashBackgroundContent();
    }

    private Task DownloadSplashBackgroundContent() =>
        DownloadRequests(
            [.. _requestsByFeature.Values.Where(request => request.ContentDownloadType == ContentDownloadType.SplashBackground)],
            "splash"
        );

    private List<string> GetSplashLabels(BoardEntity player) =>
        [
            .. GetCharacterLabelsForSplash(player.Meta),
            .. Master.MasterFeatureHandler.GetHandlers<IContentLabelsHandler>().SelectMany(handler => handler.GetContentLabels()),
            .. _requestsByFeature.Values.Where(IsRequiredForStart).Order().Select(request => request.ContentLabel),
        ];

    /// <summary>Whether the player can go on with what is here.</summary>
    private bool CanStartWithLocalContent(BoardEntity player) =>
        _requestsByFeature.Values.Where(IsRequiredForStart).All(request => Packs.IsAvailable(request.ContentLabel))
        && Master
            .MasterFeatureHandler.GetHandlers<IContentLabelsHandler>()
            .Where(handler => handler.IsContentRequiredAtStart)
            .All(handler => handler.GetContentLabels().All(Packs.IsAvailable))
        && CanShowCharacter(player.Meta.MetaLevel);

    private void ShowProgress(float fraction)
    {
        _status = ContentStatus.Downloading;
        var percentage = (int)(100 * fraction);
        if (percentage == _percentage)
            return;
        _percentage = percentage;
        LogManager.Log($"Download progress: {percentage} status: {_status}");
        Master.SplashScreen.ShowDownloadProgress(percentage);
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
    }
}
