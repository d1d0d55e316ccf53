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
    public const string CHAR_PREFIX = "Char";

    private readonly HashSet<string> _downloaded = [];

    /// <summary>The latest open request of each feature.</summary>
    private readonly Dictionary<int, ContentRequest> _requests = [];

    /// <summary>The open requests that a change of screen starts, one for each label.</summary>
    private readonly Dictionary<string, List<ContentRequest>> _triggers = [];

    private Task<bool> _question = Task.FromResult(false);
    private bool _isPassRunning;

    private static MasterController Master => MasterController.Instance;

    public static string FeatureLabel(int featureID) => $"feature_{featureID}";

    public static string CharacterLabel(int level) => $"{CHAR_PREFIX}{level}";

    /// <summary>Whether the board can be built: what running features need for it has been received.</summary>
    public bool IsRequiredContentLoaded() => Master.IsMainSceneStarted || !_requests.Values.Any(IsForced);

    /// <summary>Whether a request for the content has been answered.</summary>
    public bool IsDownloaded(string label) => _downloaded.Contains(label);

    /// <summary>Asks the host whether the line is up, and thereby what is new. Who asks meanwhile shares the answer.</summary>
    public Task<bool> IsInternetConnectedAwaitable() =>
        !Packs.HasHost ? Task.FromResult(Device.IsOnline)
        : _question.IsCompleted ? _question = Packs.Refresh()
        : _question;

    /// <summary>Has the newest content fetched; answers whether all of it is here.</summary>
    public async Task<bool> DownloadContent(params IReadOnlyCollection<string> labels) =>
        !Packs.HasHost || (await IsInternetConnectedAwaitable() && await Download(labels, "background"));

    /// <summary>Fetches a feature's content when it is time for it, and then completes the request.</summary>
    public void AddRequest(ContentRequest request)
    {
        if (Packs.MissingBytes(request.ContentLabel) == 0 && (!Packs.HasHost || request.IsHere()))
        {
            request.Complete(this);
            return;
        }
        LogManager.Log($"Addressable: Addressable Request {request.ContentLabel} is arrived {request}");
        _requests[request.FeatureID] = request;
        if (request.IEventTrigger != "")
        {
            if (!_triggers.TryGetValue(request.IEventTrigger, out var waiting))
                _triggers[request.IEventTrigger] = waiting = [];
            waiting.RemoveAll(other => other.ContentLabel == request.ContentLabel);
            waiting.Add(request);
        }
        if (request.ContentDownloadType == ContentDownloadType.Immediately || (IsForced(request) && Master.IsMainSceneStarted))
            RunPass([request], request.ContentLabel).Forget();
        // The board is being built, and waits for it.
        else if (IsForced(request) && _status == ContentStatus.Valid)
            FetchForSplash(IsInternetConnectedAwaitable()).Forget();
    }

    internal void SetContentDownloaded(string label) => _downloaded.Add(label);

    private static bool IsForced(ContentRequest request) => request.ContentDownloadType == ContentDownloadType.SplashForce;

    /// <summary>Serves requests one after another. What cannot be had stays for the next pass.</summary>
    private async Task RunPass(IReadOnlyCollection<ContentRequest> requests, string trigger)
    {
        if (requests.Count == 0)
            return;
        await Async.Until(() => !_isPassRunning);
        _isPassRunning = true;
        try
        {
            var isConnected = await IsInternetConnectedAwaitable();
            LogManager.Log($"Addressable: {(isConnected ? "" : "NoConnection ")}Background download triggered from {trigger}");
            foreach (var request in requests.Order())
            {
                var label = request.ContentLabel;
                // An update that does not come leaves the version of before.
                if ((isConnected && await Download([label], IsForced(request) ? "splash" : "background")) || Packs.Serves(label))
                    Complete(request);
            }
        }
        finally
        {
            _isPassRunning = false;
        }
    }

    private void Complete(ContentRequest request)
    {
        if (_requests.GetValueOrDefault(request.FeatureID) == request)
            _requests.Remove(request.FeatureID);
        if (!request.IsHere())
            return;
        foreach (var waiting in _triggers.Values)
            waiting.Remove(request);
        Log.Guard(() => request.Complete(this));
    }

    private static async Task<bool> Download(IReadOnlyCollection<string> labels, string trigger, Action<float>? progress = null)
    {
        var (size, began) = (Packs.MissingBytes(labels), DateUtils.CurrentMillisecond());
        if (size == 0)
            return true;
        EventBus<ReportEvent.ContentDownloadEvent>.Raise(new([.. labels], size, trigger, 0, IsStart: true, IsSuccess: false));
        var isSuccess = false;
        try
        {
            return isSuccess = await TaskRunner.Run(Packs.Fetch(labels, progress));
        }
        finally
        {
            var duration = (int)(DateUtils.CurrentMillisecond() - began);
            EventBus<ReportEvent.ContentDownloadEvent>.Raise(new([.. labels], size, trigger, duration, IsStart: false, isSuccess));
            LogManager.Log(
                $"Addressable: Download of {string.Join(' ', labels)}, {GeneralUtils.GetDownloadSizeAsMb(size):0.00} MB, "
                    + $"{(isSuccess ? "succeeded" : "failed")} in {duration}ms"
            );
        }
    }
}
