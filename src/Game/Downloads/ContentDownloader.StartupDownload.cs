namespace RibbonRoom;

// Downloads the content that the player needs before the game opens.
public sealed partial class ContentDownloader : IEventReceiver<BoardEvents.RetryContentDownload>
{
    private const float DownloadPopupDelaySeconds = 0.5f,
        ContentHostTimeoutSeconds = 0.5f;

    private ContentDownloadStatus _startupDownloadStatus;
    private double _contentHostResponseDeadlineSeconds;
    private long _largestMissingByteCountSoFar;
    private int _downloadPercentage;

    public ContentDownloadStatus StartupDownloadStatus =>
        ContentPacks.HasDownloadHost ? _startupDownloadStatus : ContentDownloadStatus.Valid;

    /// <summary>True if the download host has answered or the wait for it has timed out.</summary>
    public bool IsInitialized => _connectionCheckTask.IsCompleted || Time.RealSeconds >= _contentHostResponseDeadlineSeconds;

    /// <summary>Checks the connection to the host while the game loads. At a new player's first start nothing is downloaded.</summary>
    public void Initialize(PlayerSave? playerSave)
    {
        (_startupDownloadStatus, _largestMissingByteCountSoFar, _downloadPercentage) = (ContentDownloadStatus.Empty, 0, 0);
        _contentHostResponseDeadlineSeconds = Time.RealSeconds + ContentHostTimeoutSeconds;
        if (playerSave != null && ContentPacks.HasDownloadHost)
            CheckContentHostConnection().FireAndForget();
    }

    public void StartDownloadingStartupContent()
    {
        if (ContentPacks.HasDownloadHost)
            DownloadStartupContent(_connectionCheckTask).FireAndForget();
    }

    public void OnEvent(BoardEvents.RetryContentDownload e) => DownloadStartupContent(CheckContentHostConnection()).FireAndForget();

    private async Task DownloadStartupContent(Task<bool> connectionCheck)
    {
        var isConnected = false;
        try
        {
            var player = CurrentGame.Player;
            if (player != null)
            {
                isConnected = await WaitForConnectionCheck(connectionCheck, player);
                var isComplete = await DownloadMissingStartupContent(player, isConnected);
                var canStart = isComplete || CanStartWithLocalContent(player);
                if (!canStart)
                {
                    await Async.Delay(DownloadPopupDelaySeconds);
                    GameRoot.SplashScreen.ShowDownloadPopup();
                    return;
                }
            }
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            // The player must be able to start the game even if the download fails.
            LogManager.LogWarningAlways($"Addressable: The splash content fails: {failure}");
        }
        FinishStartupDownload();
        if (isConnected)
            await DownloadContentNotRequiredAtStart();
    }

    private void FinishStartupDownload()
    {
        _startupDownloadStatus = ContentDownloadStatus.Valid;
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
            connectionCheck.IsCompleted || (Time.RealSeconds >= _contentHostResponseDeadlineSeconds && CanStartWithLocalContent(player))
        );
        if (connectionCheck.IsCompleted)
            return await connectionCheck;
        DownloadContentAfterSlowConnectionCheck(connectionCheck, player).FireAndForget();
        return false;
    }

    private async Task<bool> DownloadMissingStartupContent(PlayerSave player, bool isConnected)
    {
        var labels = GetStartupContentPackLabels(player);
        var missingBytes = ContentPacks.GetMissingByteCount(labels);
        var sizeText = missingBytes == 0 ? "No need to download" : $"{missingBytes} bytes";
        LogManager.Log($"Addressable: CheckInternetConnection {isConnected}, {sizeText}");
        // If a failed download is repeated, the progress bar continues where it stopped.
        _largestMissingByteCountSoFar = Math.Max(_largestMissingByteCountSoFar, missingBytes);
        if (!isConnected)
            return false;
        return await DownloadContentWithLabels(labels, "splash", fraction =>
        {
            var remainingBytes = (1 - fraction) * missingBytes;
            ShowDownloadProgress(1 - remainingBytes / _largestMissingByteCountSoFar);
        });
    }

    private async Task DownloadContentAfterSlowConnectionCheck(Task<bool> connectionCheck, PlayerSave player)
    {
        var isConnected = await connectionCheck;
        if (!isConnected || CurrentGame.Player != player)
            return;
        // The game has started before the host answered, so it did not know which content was missing. This content is downloaded now.
        await DownloadContentWithLabels([.. GetStartupContentPackLabels(player).Union(_downloadedContentPackLabels)], "background");
        await DownloadContentNotRequiredAtStart();
    }

    private Task DownloadContentNotRequiredAtStart() =>
        DownloadRequestedContent(
            [.. _requestsByFeatureId.Values.Where(request => request.DownloadTiming == ContentDownloadTiming.SplashBackground)],
            "splash"
        );

    private List<string> GetStartupContentPackLabels(PlayerSave player) =>
        [
            .. CharacterContent.GetPackLabelsForStartup(player.Meta),
            .. GameRoot.FeatureManager.GetHandlers<IFeatureWithDownloadableContent>().SelectMany(handler => handler.GetContentPackLabels()),
            .. _requestsByFeatureId.Values.Where(IsContentRequiredAtStart).Order().Select(request => request.ContentPackLabel),
        ];

    /// <summary>True if the content on the device is enough to start the game.</summary>
    private bool CanStartWithLocalContent(PlayerSave player)
    {
        var requiredRequests = _requestsByFeatureId.Values.Where(IsContentRequiredAtStart);
        if (!requiredRequests.All(request => ContentPacks.IsPackReadyToUse(request.ContentPackLabel)))
            return false;
        var requiredHandlers = GameRoot
            .FeatureManager.GetHandlers<IFeatureWithDownloadableContent>()
            .Where(handler => handler.IsContentRequiredAtStartup);
        if (!requiredHandlers.All(handler => handler.GetContentPackLabels().All(ContentPacks.IsPackReadyToUse)))
            return false;
        return CharacterContent.IsAvailable(player.Meta.MetaLevel);
    }

    private void ShowDownloadProgress(float fraction)
    {
        _startupDownloadStatus = ContentDownloadStatus.Downloading;
        var percentage = (int)(100 * fraction);
        if (percentage == _downloadPercentage)
            return;
        _downloadPercentage = percentage;
        LogManager.Log($"Download progress: {percentage} status: {_startupDownloadStatus}");
        GameRoot.SplashScreen.LoadingBar.ShowDownloadProgress(percentage);
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
    }
}
