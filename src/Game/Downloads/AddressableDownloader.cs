namespace VevazAzovaz.Downloads;

/// <summary>Whether the content that a start needs is there.</summary>
public enum AddressableStatus
{
    Empty,
    Downloading,
    Valid,
}

/// <summary>
/// The one place that knows where content comes from. A feature names its content by a label ("feature_6", "Char7"), asks for it
/// with <see cref="AddRequest"/> and is told when it is there. All content ships with the desktop game, so that is at once.
/// </summary>
public sealed partial class AddressableDownloader
{
    public const string CHAR_PREFIX = "Char";

    private readonly HashSet<string> _downloaded = [];

    public AddressableStatus AddressableDownloadStatus => AddressableStatus.Valid;

    public static string FeatureLabel(int featureID) => $"feature_{featureID}";

    public static string CharacterLabel(int level) => $"{CHAR_PREFIX}{level}";

    /// <summary>Whether the content that a running feature needs for the board has been received.</summary>
    public bool IsLoadRequiredAddressablesAreLoaded() => true;

    /// <summary>Bytes that would still have to be fetched.</summary>
    public Task<long> GetDownloadSize(params IReadOnlyList<string> labels) => Task.FromResult(0L);

    /// <summary>Has the content fetched now; answers whether all of it is here.</summary>
    public async Task<bool> DownloadAddressable(params IReadOnlyList<string> labels) => await GetDownloadSize(labels) == 0;

    /// <summary>Whether a request for the content has been answered.</summary>
    public bool IsDownloaded(string label) => _downloaded.Contains(label);

    public bool IsDownloaded(IEnumerable<string> labels) => labels.All(IsDownloaded);

    /// <summary>Fetches a feature's content when it is time for it, and then completes the request.</summary>
    public void AddRequest(FeatureAddressableRequest request)
    {
        LogManager.Log($"Addressable: Addressable Request {request.AddressableLabel} is arrived {request}");
        request.Complete(this);
    }

    internal void SetAddressableDownloaded(string label) => _downloaded.Add(label);
}
