namespace Tests.PacksTests;

/// <summary>
/// Features request packs for a certain trigger. When the trigger occurs, the downloader starts with the highest priority.
/// </summary>
public sealed class ContentDownloaderTests : IDisposable
{
    private readonly PackHost _host = new();
    private readonly HeadlessEngine _bench = new();
    private readonly ContentDownloader _downloader = new();

    /// <summary>The names of the requests in the order in which they were completed.</summary>
    private readonly List<string> _completedRequests = [];

    public ContentDownloaderTests()
    {
        foreach (var label in new[] { "album", "event", "challenge" })
            _host.AddFile(label, $"content/events/{label}.json", $"\"{label}\"");
        _host.Publish();
        Packs.Open(_host.Url, GameBoot.PackFileReadersByFolder);
        _bench.RunUntilCompleted(Packs.UpdateCatalog());
    }

    public void Dispose()
    {
        _bench.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void ATriggerStartsOnlyItsOwnRequestsInTheOrderOfTheirPriority()
    {
        AddRequest(1, "challenge", ContentDownloadPriority.DailyChallengeFirst);
        AddRequest(2, "event", ContentDownloadPriority.RecurringEventFirst);
        AddRequest(3, "album", ContentDownloadPriority.CardCollectionFirst);
        var otherTrigger = ContentDownloader.Level2GreaterCameraRequest;
        _downloader.DownloadContentForTrigger(otherTrigger);
        _bench.RunFor(1);
        Assert.Empty(_completedRequests);

        DownloadForTrigger();
        Assert.Equal(["album", "event", "challenge"], _completedRequests);
    }

    [Fact]
    public void AFailedRequestDoesNotStopOthersAndIsRepeatedAtTheNextTrigger()
    {
        AddRequest(1, "challenge", ContentDownloadPriority.DailyChallengeFirst);
        AddRequest(2, "event", ContentDownloadPriority.RecurringEventFirst);
        var failingFile = Packs.GetHash("\"event\""u8.ToArray());
        _host.ChangeResponse = (name, bytes) => name == failingFile ? null : bytes;
        DownloadForTrigger();
        Assert.Equal(["challenge"], _completedRequests);
        Assert.False(_downloader.IsContentDownloaded("event"));

        _host.ChangeResponse = (_, bytes) => bytes;
        DownloadForTrigger();
        Assert.Equal(["challenge", "event"], _completedRequests);
        // Completed requests are not repeated.
        DownloadForTrigger();
        Assert.Equal(["challenge", "event"], _completedRequests);
    }

    [Fact]
    public void FailedAndSuccessfulRequestsAreReportedAsBackgroundDownloads()
    {
        var reports = new RecordedEvents<ReportEvents.ContentDownloadChanged>();
        AddRequest(1, "event", ContentDownloadPriority.RecurringEventFirst);
        _host.ChangeResponse = (_, _) => null;
        DownloadForTrigger();
        _host.ChangeResponse = (_, bytes) => bytes;
        DownloadForTrigger();
        Assert.NotEmpty(reports);
        Assert.All(reports, report => Assert.Equal("background", report.Reason));
    }

    [Fact]
    public void ARequestForADownloadedPackCompletesWithoutAReportedDownload()
    {
        AddRequest(1, "event", ContentDownloadPriority.Unimportant);
        DownloadForTrigger();
        var reports = new RecordedEvents<ReportEvents.ContentDownloadChanged>();
        AddRequest(2, "event", ContentDownloadPriority.Unimportant, "event for another feature");
        DownloadForTrigger();
        Assert.Equal("event for another feature", _completedRequests[^1]);
        Assert.Empty(reports);
    }

    [Fact]
    public void ARequestThatIsCompletedTwiceNotifiesItsFeatureOnce()
    {
        var request = new ContentRequest(1, "event") { OnCompleted = () => _completedRequests.Add("event") };
        Assert.False(_downloader.IsContentDownloaded("event"));
        request.Complete(_downloader);
        request.Complete(_downloader);
        Assert.Equal(["event"], _completedRequests);
        Assert.True(_downloader.IsContentDownloaded("event"));
    }

    /// <summary>Each start waits for the catalog, so that features can start with the newest content.</summary>
    [Fact]
    public void EachStartWaitsAMomentForTheCatalog()
    {
        for (var start = 0; start < 2; start++)
        {
            _downloader.Initialize(new BoardEntity());
            Assert.False(_downloader.IsInitialized);
            _bench.RunFor(1);
            Assert.True(_downloader.IsInitialized);
        }
    }

    [Fact]
    public void ANewRequestForTheSamePackAndTriggerReplacesTheOldOne()
    {
        AddRequest(1, "event", ContentDownloadPriority.Unimportant, "first");
        AddRequest(1, "event", ContentDownloadPriority.Unimportant, "second");
        DownloadForTrigger();
        Assert.Equal(["second"], _completedRequests);
    }

    [Fact]
    public void WithoutANetworkConnectionRequestsWaitForTheNextTrigger()
    {
        AddRequest(1, "event", ContentDownloadPriority.Unimportant);
        _host.RequestedFiles.Clear();
        Device.IsOnline = false;
        DownloadForTrigger();
        Assert.Empty(_host.RequestedFiles);
        Device.IsOnline = true;
        DownloadForTrigger();
        Assert.Equal(["event"], _completedRequests);
    }

    [Fact]
    public void WithoutANetworkConnectionTheOldVersionOfAPackIsUsed()
    {
        AddRequest(1, "event", ContentDownloadPriority.Unimportant);
        DownloadForTrigger();
        _host.AddFile("event", "content/events/event.json", "\"newer\"").Publish();
        _bench.RunUntilCompleted(Packs.UpdateCatalog());
        Assert.NotEqual(0, Packs.GetMissingBytes("event"));
        Device.IsOnline = false;
        AddRequest(1, "event", ContentDownloadPriority.Unimportant, "old version");
        DownloadForTrigger();
        Assert.Equal(["event", "old version"], _completedRequests);
    }

    private void AddRequest(int featureId, string label, ContentDownloadPriority priority, string? name = null) =>
        _downloader.AddRequest(
            new(featureId, label)
            {
                Priority = priority,
                DownloadTrigger = ContentDownloader.CardCollectionCameraRequest,
                OnCompleted = () => _completedRequests.Add(name ?? label),
            }
        );

    private void DownloadForTrigger()
    {
        _downloader.DownloadContentForTrigger(ContentDownloader.CardCollectionCameraRequest);
        _bench.RunFor(1);
    }
}
