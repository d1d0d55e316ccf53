namespace RibbonRoom;

// Downloads the content that the player needs before the game opens.
public sealed partial class ContentDownloader : IEventReceiver<BoardEvents.RetryContentDownload>
{
    private const float DownloadPopupDelaySeconds = 0.5f,
        HostTimeoutSeconds = 0.5f;

    private ContentDownloadStatus _splashDownloadStatus;
    private double _hostWaitEndTime;
    private long _totalDownloadBytes;
    private int _downloadPercentage;

    public ContentDownloadStatus SplashDownloadStatus => ContentPacks.HasDownloadHost ? _splashDownloadStatus : ContentDownloadStatus.Valid;

    /// <summary>True if the download host has answered or the wait for it has timed out.</summary>
    public bool IsInitialized => _connectionCheckTask.IsCompleted || Time.RealSeconds >= _hostWaitEndTime;

    /// <summary>Checks the connection to the host while the game loads. At a new player's first start nothing is downloaded.</summary>
    public void Initialize(PlayerSave? playerSave)
    {
        (_splashDownloadStatus, _totalDownloadBytes, _downloadPercentage) = (ContentDownloadStatus.Empty, 0, 0);
        _hostWaitEndTime = Time.RealSeconds + HostTimeoutSeconds;
        if (playerSave != null && ContentPacks.HasDownloadHost)
            CheckContentHostConnection().FireAndForget();
    }

    public void StartSplashDownload()
    {
        if (ContentPacks.HasDownloadHost)
            DownloadSplashContent(_connectionCheckTask).FireAndForget();
    }

    public void OnEvent(BoardEvents.RetryContentDownload e) => DownloadSplashContent(CheckContentHostConnection()).FireAndForget();

    private async Task DownloadSplashContent(Task<bool> connectionCheck)
    {
        var isConnected = false;
        try
        {
            var player = CurrentGame.Player;
            if (player != null)
            {
                isConnected = await WaitForConnectionCheck(connectionCheck, player);
                var isComplete = await DownloadMissingSplashContent(player, isConnected);
                var canStart = isComplete || CanStartWithLocalContent(player);
                if (!canStart)
                {
                    await Async.Delay(DownloadPopupDelaySeconds);
                    Master.ShowCharacterDownloadPopup();
                    return;
                }
            }
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            // The player must be able to start the game even if the download fails.
            LogManager.LogWarningAlways($"Addressable: The splash content fails: {failure}");
        }
        FinishSplashDownload();
        if (isConnected)
            await DownloadSplashBackgroundContent();
    }

    private void FinishSplashDownload()
    {
        _splashDownloadStatus = ContentDownloadStatus.Valid;
        foreach (var request in _requestsByFeatureId.Values.Where(IsContentRequiredAtStart).Order().ToList())
            CompleteContentRequest(request);
    }

    /// <summary>
    /// Returns true if the host has answered. Returns false if the host is slow and the player can start without the content, which is then
    /// downloaded later.
    /// </summary>
    private async Task<bool> WaitForConnectionCheck(Task<bool> connectionCheck, PlayerSave player)
    {
        await Async.WaitUntil(() =>
            connectionCheck.IsCompleted || (Time.RealSeconds >= _hostWaitEndTime && CanStartWithLocalContent(player))
        );
        if (connectionCheck.IsCompleted)
            return await connectionCheck;
        DownloadContentAfterSlowConnectionCheck(connectionCheck, player).FireAndForget();
        return false;
    }

    private async Task<bool> DownloadMissingSplashContent(PlayerSave player, bool isConnected)
    {
        var labels = GetSplashContentLabels(player);
        var missingBytes = ContentPacks.GetMissingBytes(labels);
        var sizeText = missingBytes == 0 ? "No need to download" : $"{missingBytes} bytes";
        LogManager.Log($"Addressable: CheckInternetConnection {isConnected}, {sizeText}");
        // If a failed download is repeated, the progress bar continues where it stopped.
        _totalDownloadBytes = Math.Max(_totalDownloadBytes, missingBytes);
        if (!isConnected)
            return false;
        return await DownloadContentWithLabels(labels, "splash", fraction =>
        {
            var remainingBytes = (1 - fraction) * missingBytes;
            ShowDownloadProgress(1 - remainingBytes / _totalDownloadBytes);
        });
    }

    private async Task DownloadContentAfterSlowConnectionCheck(Task<bool> connectionCheck, PlayerSave player)
    {
        var isConnected = await connectionCheck;
        if (!isConnected || CurrentGame.Player != player)
            return;
        // The game has completed these requests without knowing which content was missing, so the missing content is downloaded now.
        await DownloadContentWithLabels([.. GetSplashContentLabels(player).Union(_downloadedContentLabels)], "background");
        await DownloadSplashBackgroundContent();
    }

    private Task DownloadSplashBackgroundContent() =>
        DownloadRequestedContent(
            [.. _requestsByFeatureId.Values.Where(request => request.DownloadTiming == ContentDownloadTiming.SplashBackground)],
            "splash"
        );

    private List<string> GetSplashContentLabels(PlayerSave player) =>
        [
            .. GetCharacterContentLabelsForSplash(player.Meta),
            .. Master.FeatureManager.GetHandlers<IFeatureWithDownloadableContent>().SelectMany(handler => handler.GetContentLabels()),
            .. _requestsByFeatureId.Values.Where(IsContentRequiredAtStart).Order().Select(request => request.ContentLabel),
        ];

    /// <summary>True if the content on the device is enough to start the game.</summary>
    private bool CanStartWithLocalContent(PlayerSave player)
    {
        var requiredRequests = _requestsByFeatureId.Values.Where(IsContentRequiredAtStart);
        if (!requiredRequests.All(request => ContentPacks.IsPackReadyToUse(request.ContentLabel)))
            return false;
        var requiredHandlers = Master
            .FeatureManager.GetHandlers<IFeatureWithDownloadableContent>()
            .Where(handler => handler.IsContentRequiredAtStart);
        if (!requiredHandlers.All(handler => handler.GetContentLabels().All(ContentPacks.IsPackReadyToUse)))
            return false;
        return IsCharacterContentAvailable(player.Meta.MetaLevel);
    }

    private void ShowDownloadProgress(float fraction)
    {
        _splashDownloadStatus = ContentDownloadStatus.Downloading;
        var percentage = (int)(100 * fraction);
        if (percentage == _downloadPercentage)
            return;
        _downloadPercentage = percentage;
        LogManager.Log($"Download progress: {percentage} status: {_splashDownloadStatus}");
        Master.SplashScreen.ShowDownloadProgress(percentage);
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
    }
}
