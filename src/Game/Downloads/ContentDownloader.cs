namespace RibbonRoom;

/// <summary>The state of the content that is needed to start the game.</summary>
public enum ContentDownloadStatus
{
    Empty,
    Downloading,
    Valid,
}

/// <summary>
/// Downloads content. A feature names its content by a label ("feature_6", "Char7"), requests it with <see cref="AddContentRequest"/> and
/// is notified when it is available.
/// </summary>
public sealed partial class ContentDownloader
{
    private readonly HashSet<string> _downloadedContentPackLabels = [];

    /// <summary>The latest open request of each feature.</summary>
    private readonly Dictionary<int, ContentDownloadRequest> _requestsByFeatureId = [];

    /// <summary>The open requests by trigger, with at most one request per label.</summary>
    private readonly Dictionary<string, List<ContentDownloadRequest>> _requestsByDownloadTrigger = [];

    private Task<bool> _connectionCheckTask = Task.FromResult(false);
    private bool _isDownloadingRequestedContent;

    private static GameRoot GameRoot => GameRoot.Instance;

    public static string GetFeaturePackLabel(int featureID) => $"feature_{featureID}";

    /// <summary>True if the game has started, or if no content that it needs to start is missing.</summary>
    public bool IsStartupContentLoaded() =>
        GameRoot.Progress.IsMainSceneStarted || !_requestsByFeatureId.Values.Any(IsContentRequiredAtStart);

    /// <summary>True if a request for this content has been completed.</summary>
    public bool IsContentDownloaded(string label) => _downloadedContentPackLabels.Contains(label);

    /// <summary>Checks the connection to the host and loads its list of content. Calls during a running check share its result.</summary>
    public Task<bool> CheckContentHostConnection()
    {
        if (!ContentPacks.HasDownloadHost)
            return Task.FromResult(Device.IsOnline);
        if (_connectionCheckTask.IsCompleted)
            _connectionCheckTask = ContentPacks.UpdateCatalog();
        return _connectionCheckTask;
    }

    /// <summary>Downloads the newest version. Returns true if all content is available.</summary>
    public async Task<bool> DownloadContent(params IReadOnlyCollection<string> labels)
    {
        if (!ContentPacks.HasDownloadHost)
            return true;
        var isConnected = await CheckContentHostConnection();
        return isConnected && await DownloadContentWithLabels(labels, "background");
    }

    /// <param name="onProgress">Receives the downloaded fraction, from 0 to 1.</param>
    public async Task<bool> DownloadWhilePlayerWaits(IReadOnlyCollection<string> labels, Action<float> onProgress)
    {
        var isConnected = await CheckContentHostConnection();
        return isConnected && await DownloadContentWithLabels(labels, "splash", onProgress);
    }

    /// <summary>Downloads a feature's content at the requested time, then completes the request.</summary>
    public void AddContentRequest(ContentDownloadRequest request)
    {
        if (CanCompleteWithoutDownload(request))
        {
            request.Complete(this);
            return;
        }
        LogManager.Log($"Addressable: Addressable Request {request.ContentPackLabel} is arrived {request}");
        _requestsByFeatureId[request.FeatureID] = request;
        if (request.DownloadTrigger != "")
            RegisterRequestByDownloadTrigger(request);

        var isRequiredForStart = IsContentRequiredAtStart(request);
        var hasMissedSplashScreen = isRequiredForStart && GameRoot.Progress.IsMainSceneStarted;
        var isStartupDownloadFinished = _startupDownloadStatus == ContentDownloadStatus.Valid;
        if (request.DownloadTiming == ContentDownloadTiming.Immediately || hasMissedSplashScreen)
            DownloadRequestedContent([request], request.ContentPackLabel).FireAndForget();
        // The startup download has already finished, but this content is also required, so another download starts.
        else if (isRequiredForStart && isStartupDownloadFinished)
            DownloadStartupContent(CheckContentHostConnection()).FireAndForget();
    }

    private static bool CanCompleteWithoutDownload(ContentDownloadRequest request)
    {
        var isOnDevice = ContentPacks.GetMissingByteCount(request.ContentPackLabel) == 0;
        if (!isOnDevice)
            return false;
        var canDownloadNewerVersion = ContentPacks.HasDownloadHost;
        return !canDownloadNewerVersion || request.IsContentAvailable();
    }

    private void RegisterRequestByDownloadTrigger(ContentDownloadRequest request)
    {
        if (!_requestsByDownloadTrigger.TryGetValue(request.DownloadTrigger, out var requests))
        {
            requests = [];
            _requestsByDownloadTrigger[request.DownloadTrigger] = requests;
        }
        requests.RemoveAll(other => other.ContentPackLabel == request.ContentPackLabel);
        requests.Add(request);
    }

    internal void MarkContentDownloaded(string label) => _downloadedContentPackLabels.Add(label);

    private static bool IsContentRequiredAtStart(ContentDownloadRequest request) =>
        request.DownloadTiming == ContentDownloadTiming.SplashForce;

    /// <summary>Processes the requests one after another. A request without available content stays open.</summary>
    private async Task DownloadRequestedContent(IReadOnlyCollection<ContentDownloadRequest> requests, string reason)
    {
        if (requests.Count == 0)
            return;
        await Async.WaitUntil(() => !_isDownloadingRequestedContent);
        _isDownloadingRequestedContent = true;
        try
        {
            var isConnected = await CheckContentHostConnection();
            LogManager.Log($"Addressable: {(isConnected ? "" : "NoConnection ")}Background download triggered from {reason}");
            foreach (var request in requests.Order())
                await DownloadAndCompleteRequest(request, isConnected);
        }
        finally
        {
            _isDownloadingRequestedContent = false;
        }
    }

    private async Task DownloadAndCompleteRequest(ContentDownloadRequest request, bool isConnected)
    {
        var label = request.ContentPackLabel;
        var reason = IsContentRequiredAtStart(request) ? "splash" : "background";
        var isDownloaded = isConnected && await DownloadContentWithLabels([label], reason);
        // If the newest version could not be downloaded, the earlier version on the device is used.
        if (isDownloaded || ContentPacks.IsPackReadyToUse(label))
            CompleteContentRequest(request);
    }

    private void CompleteContentRequest(ContentDownloadRequest request)
    {
        if (_requestsByFeatureId.GetValueOrDefault(request.FeatureID) == request)
            _requestsByFeatureId.Remove(request.FeatureID);
        if (!request.IsContentAvailable())
            return;
        foreach (var waiting in _requestsByDownloadTrigger.Values)
            waiting.Remove(request);
        Log.RunAndLogErrors(() => request.Complete(this));
    }

    private static async Task<bool> DownloadContentWithLabels(
        IReadOnlyCollection<string> labels,
        string reason,
        Action<float>? onProgress = null
    )
    {
        var size = ContentPacks.GetMissingByteCount(labels);
        var startedAt = DateUtils.GetCurrentUnixMilliseconds();
        if (size == 0)
            return true;
        EventBus<AnalyticsEvents.ContentDownloadStartedOrEnded>.Raise(new([.. labels], size, reason, 0, IsStart: true, IsSuccess: false));
        var isSuccess = false;
        try
        {
            isSuccess = await AsyncResultLogger.RunAndLogResult(ContentPacks.Download(labels, onProgress));
            return isSuccess;
        }
        finally
        {
            var duration = (int)(DateUtils.GetCurrentUnixMilliseconds() - startedAt);
            ReportAndLogEndOfDownload(labels, size, reason, duration, isSuccess);
        }
    }

    private static void ReportAndLogEndOfDownload(
        IReadOnlyCollection<string> labels,
        long sizeInBytes,
        string reason,
        int durationMs,
        bool isSuccess
    )
    {
        EventBus<AnalyticsEvents.ContentDownloadStartedOrEnded>.Raise(
            new([.. labels], sizeInBytes, reason, durationMs, IsStart: false, isSuccess)
        );
        LogManager.Log(
            $"Addressable: Download of {string.Join(' ', labels)}, {GeneralUtils.BytesToMegabytes(sizeInBytes):0.00} MB, "
                + $"{(isSuccess ? "succeeded" : "failed")} in {durationMs}ms"
        );
    }
}
