namespace Tests.PacksTests;

/// <summary>
/// Features request packs for a certain trigger. When the trigger occurs, the packs are downloaded in the order of their priority.
/// </summary>
public sealed class ContentDownloaderTests : IDisposable
{
    private readonly PackHost _host = new();
    private readonly HeadlessEngine _engine = new();
    private readonly ContentDownloader _downloader = new();

    /// <summary>The names of the requests in the order in which they were completed.</summary>
    private readonly List<string> _completedRequests = [];

    public ContentDownloaderTests()
    {
        foreach (var label in new[] { "album", "event", "challenge" })
            _host.AddFile(label, $"content/events/{label}.json", $"\"{label}\"");
        _host.Publish();
        ContentPacks.Open(_host.Url, GameBoot.PackFileReadersByFolder);
        _engine.RunUntilCompleted(ContentPacks.UpdateCatalog());
    }

    public void Dispose()
    {
        _engine.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void ADownloadTriggerDoesNotStartTheRequestsOfAnotherTrigger()
    {
        AddRequestsWithRisingPriority();
        var otherTrigger = ContentDownloader.Level2GreaterCameraRequest;
        _downloader.DownloadContentForTrigger(otherTrigger);
        _engine.RunFor(1);
        Assert.Empty(_completedRequests);
    }

    [Fact]
    public void TheRequestWithTheHighestPriorityIsDownloadedFirst()
    {
        AddRequestsWithRisingPriority();
        StartDownloadsOfTrigger();
        Assert.Equal(["album", "event", "challenge"], _completedRequests);
    }

    private void AddRequestsWithRisingPriority()
    {
        AddDownloadRequest(1, "challenge", ContentDownloadPriority.DailyChallengeFirst);
        AddDownloadRequest(2, "event", ContentDownloadPriority.RecurringEventFirst);
        AddDownloadRequest(3, "album", ContentDownloadPriority.CardCollectionFirst);
    }

    [Fact]
    public void AFailedDownloadDoesNotStopOtherDownloads()
    {
        StartDownloadsOfChallengeAndFailingEvent();
        Assert.Equal(["challenge"], _completedRequests);
        Assert.False(_downloader.IsContentDownloaded("event"));
    }

    [Fact]
    public void OnlyAFailedDownloadIsRepeatedAtTheNextTrigger()
    {
        StartDownloadsOfChallengeAndFailingEvent();
        _host.RepairDownloads();
        StartDownloadsOfTrigger();
        Assert.Equal(["challenge", "event"], _completedRequests);
        // Now both requests are completed, so a third trigger repeats none.
        StartDownloadsOfTrigger();
        Assert.Equal(["challenge", "event"], _completedRequests);
    }

    private void StartDownloadsOfChallengeAndFailingEvent()
    {
        AddDownloadRequest(1, "challenge", ContentDownloadPriority.DailyChallengeFirst);
        AddDownloadRequest(2, "event", ContentDownloadPriority.RecurringEventFirst);
        var failingFile = ContentPacks.ComputeHash("\"event\""u8.ToArray());
        _host.ChangeResponse = (name, bytes) => name == failingFile ? null : bytes;
        StartDownloadsOfTrigger();
    }

    [Fact]
    public void FailedAndSuccessfulRequestsAreReportedAsBackgroundDownloads()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.ContentDownloadStartedOrEnded>();
        AddDownloadRequest(1, "event", ContentDownloadPriority.RecurringEventFirst);
        _host.ChangeResponse = (_, _) => null;
        StartDownloadsOfTrigger();
        _host.RepairDownloads();
        StartDownloadsOfTrigger();
        Assert.NotEmpty(reports);
        Assert.All(reports, report => Assert.Equal("background", report.Reason));
    }

    [Fact]
    public void ARequestForADownloadedPackCompletesWithoutAReportedDownload()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        StartDownloadsOfTrigger();
        var reports = new RecordedBusEvents<AnalyticsEvents.ContentDownloadStartedOrEnded>();
        AddDownloadRequest(2, "event", ContentDownloadPriority.Unimportant, "event for another feature");
        StartDownloadsOfTrigger();
        Assert.Equal("event for another feature", _completedRequests[^1]);
        Assert.Empty(reports);
    }

    [Fact]
    public void ARequestThatIsCompletedTwiceNotifiesItsFeatureOnce()
    {
        var request = new ContentRequest(1, "event") { CompletedCallback = () => _completedRequests.Add("event") };
        Assert.False(_downloader.IsContentDownloaded("event"));
        request.Complete(_downloader);
        request.Complete(_downloader);
        Assert.Equal(["event"], _completedRequests);
        Assert.True(_downloader.IsContentDownloaded("event"));
    }

    /// <summary>Each start waits for the catalog, so that features can start with the newest content.</summary>
    [Fact]
    public void EachGameStartWaitsAMomentForThePackCatalog()
    {
        AssertStartWaitsForCatalog();
        AssertStartWaitsForCatalog();

        void AssertStartWaitsForCatalog()
        {
            _downloader.Initialize(new BoardEntity());
            Assert.False(_downloader.IsInitialized);
            _engine.RunFor(1);
            Assert.True(_downloader.IsInitialized);
        }
    }

    [Fact]
    public void ANewRequestForTheSamePackAndTriggerReplacesTheOldOne()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant, "first");
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant, "second");
        StartDownloadsOfTrigger();
        Assert.Equal(["second"], _completedRequests);
    }

    [Fact]
    public void WithoutANetworkConnectionDownloadsWaitForTheNextTrigger()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        _host.RequestedFileNames.Clear();
        Device.IsOnline = false;
        StartDownloadsOfTrigger();
        Assert.Empty(_host.RequestedFileNames);
        Device.IsOnline = true;
        StartDownloadsOfTrigger();
        Assert.Equal(["event"], _completedRequests);
    }

    [Fact]
    public void WithoutANetworkConnectionTheOldVersionOfAPackIsUsed()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        StartDownloadsOfTrigger();
        _host.AddFile("event", "content/events/event.json", "\"newer\"").Publish();
        _engine.RunUntilCompleted(ContentPacks.UpdateCatalog());
        Assert.NotEqual(0, ContentPacks.GetMissingBytes("event"));
        Device.IsOnline = false;
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant, "old version");
        StartDownloadsOfTrigger();
        Assert.Equal(["event", "old version"], _completedRequests);
    }

    private void AddDownloadRequest(int featureId, string label, ContentDownloadPriority priority, string? name = null) =>
        _downloader.AddContentRequest(
            new(featureId, label)
            {
                Priority = priority,
                DownloadTrigger = ContentDownloader.CardCollectionCameraRequest,
                CompletedCallback = () => _completedRequests.Add(name ?? label),
            }
        );

    private void StartDownloadsOfTrigger()
    {
        _downloader.DownloadContentForTrigger(ContentDownloader.CardCollectionCameraRequest);
        _engine.RunFor(1);
    }
}
