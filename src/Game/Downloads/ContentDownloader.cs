namespace RibbonRoom;

/// <summary>Whether the content that a start needs is there.</summary>
public enum ContentStatus
{
    Empty,
    Downloading,
    Valid,
}

/// <summary>
/// The one place that knows where content comes from. A feature names its content by a label ("feature_6", "Char7"), asks for it
/// with <see cref="AddRequest"/> and is told when it is there. What ships, or has come in a pack before, is there at once.
/// </summary>
public sealed partial class ContentDownloader
{
    public const string CharacterLabelPrefix = "Char";

    private readonly HashSet<string> _downloadedLabels = [];

    /// <summary>The latest open request of each feature.</summary>
    private readonly Dictionary<int, ContentRequest> _requestsByFeature = [];

    /// <summary>The open requests that a change of screen starts, one for each label.</summary>
    private readonly Dictionary<string, List<ContentRequest>> _requestsByTrigger = [];

    private Task<bool> _connectionCheck = Task.FromResult(false);
    private bool _isDownloadingRequests;

    private static MasterController Master => MasterController.Instance;

    public static string GetFeatureLabel(int featureID) => $"feature_{featureID}";

    public static string GetCharacterLabel(int level) => $"{CharacterLabelPrefix}{level}";

    /// <summary>Whether the board can be built: what running features need for it has been received.</summary>
    public bool IsRequiredContentLoaded() => Master.IsMainSceneStarted || !_requestsByFeature.Values.Any(IsRequiredForStart);

    /// <summary>Whether a request for the content has been answered.</summary>
    public bool IsDownloaded(string label) => _downloadedLabels.Contains(label);

    /// <summary>Asks the host whether the line is up, and thereby what is new. Who asks meanwhile shares the answer.</summary>
    public Task<bool> CheckConnection()
    {
        if (!Packs.HasHost)
            return Task.FromResult(Device.IsOnline);
        if (_connectionCheck.IsCompleted)
            _connectionCheck = Packs.UpdateCatalog();
        return _connectionCheck;
    }

    /// <summary>Has the newest content fetched; answers whether all of it is here.</summary>
    public async Task<bool> DownloadContent(params IReadOnlyCollection<string> labels)
    {
        if (!Packs.HasHost)
            return true;
        var isConnected = await CheckConnection();
        return isConnected && await Download(labels, "background");
    }

    /// <summary>Fetches a feature's content when it is time for it, and then completes the request.</summary>
    public void AddRequest(ContentRequest request)
    {
        var isOnDevice = Packs.GetMissingBytes(request.ContentLabel) == 0;
        if (isOnDevice && (!Packs.HasHost || request.IsContentAvailable()))
        {
            request.Complete(this);
            return;
        }
        LogManager.Log($"Addressable: Addressable Request {request.ContentLabel} is arrived {request}");
        _requestsByFeature[request.FeatureID] = request;
        if (request.DownloadTrigger != "")
            AddRequestToTrigger(request);

        var isRequiredForStart = IsRequiredForStart(request);
        var isDueNow = request.ContentDownloadType == ContentDownloadType.Immediately || (isRequiredForStart && Master.IsMainSceneStarted);
        if (isDueNow)
            DownloadRequests([request], request.ContentLabel).FireAndForget();
        // The splash content was complete, but the board cannot be built without this content.
        else if (isRequiredForStart && _status == ContentStatus.Valid)
            DownloadSplashContent(CheckConnection()).FireAndForget();
    }

    private void AddRequestToTrigger(ContentRequest request)
    {
        if (!_requestsByTrigger.TryGetValue(request.DownloadTrigger, out var requests))
        {
            requests = [];
            _requestsByTrigger[request.DownloadTrigger] = requests;
        }
        requests.RemoveAll(other => other.ContentLabel == request.ContentLabel);
        requests.Add(request);
    }

    internal void MarkDownloaded(string label) => _downloadedLabels.Add(label);

    private static bool IsRequiredForStart(ContentRequest request) => request.ContentDownloadType == ContentDownloadType.SplashForce;

    /// <summary>Serves requests one after another. What cannot be had stays for the next pass.</summary>
    private async Task DownloadRequests(IReadOnlyCollection<ContentRequest> requests, string trigger)
    {
        if (requests.Count == 0)
            return;
        await Async.WaitUntil(() => !_isDownloadingRequests);
        _isDownloadingRequests = true;
        try
        {
            var isConnected = await CheckConnection();
            LogManager.Log($"Addressable: {(isConnected ? "" : "NoConnection ")}Background download triggered from {trigger}");
            foreach (var request in requests.Order())
            {
                var label = request.ContentLabel;
                var reason = IsRequiredForStart(request) ? "splash" : "background";
                var isDownloaded = isConnected && await Download([label], reason);
                // If an update cannot be downloaded, the earlier version on the device is used.
                if (isDownloaded || Packs.IsAvailable(label))
                    CompleteRequest(request);
            }
        }
        finally
        {
            _isDownloadingRequests = false;
        }
    }

    private void CompleteRequest(ContentRequest request)
    {
        if (_requestsByFeature.GetValueOrDefault(request.FeatureID) == request)
            _requestsByFeature.Remove(request.FeatureID);
        if (!request.IsContentAvailable())
            return;
        foreach (var waiting in _requestsByTrigger.Values)
            waiting.Remove(request);
        Log.RunAndLogErrors(() => request.Complete(this));
    }

    private static async Task<bool> Download(IReadOnlyCollection<string> labels, string trigger, Action<float>? progress = null)
    {
        var size = Packs.GetMissingBytes(labels);
        var startedAt = DateUtils.GetCurrentMilliseconds();
        if (size == 0)
            return true;
        EventBus<ReportEvents.ContentDownloadChanged>.Raise(new([.. labels], size, trigger, 0, IsStart: true, IsSuccess: false));
        var isSuccess = false;
        try
        {
            isSuccess = await LoggingTaskRunner.Run(Packs.Download(labels, progress));
            return isSuccess;
        }
        finally
        {
            var duration = (int)(DateUtils.GetCurrentMilliseconds() - startedAt);
            EventBus<ReportEvents.ContentDownloadChanged>.Raise(new([.. labels], size, trigger, duration, IsStart: false, isSuccess));
            LogManager.Log(
                $"Addressable: Download of {string.Join(' ', labels)}, {GeneralUtils.BytesToMegabytes(size):0.00} MB, "
                    + $"{(isSuccess ? "succeeded" : "failed")} in {duration}ms"
            );
        }
    }
}
