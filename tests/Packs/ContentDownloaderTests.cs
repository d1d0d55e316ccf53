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
        RaiseDownloadTrigger();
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
        RaiseDownloadTrigger();
        Assert.Equal(["challenge", "event"], _completedRequests);
        // Now both requests are completed, so a third trigger repeats none.
        RaiseDownloadTrigger();
        Assert.Equal(["challenge", "event"], _completedRequests);
    }

    private void StartDownloadsOfChallengeAndFailingEvent()
    {
        AddDownloadRequest(1, "challenge", ContentDownloadPriority.DailyChallengeFirst);
        AddDownloadRequest(2, "event", ContentDownloadPriority.RecurringEventFirst);
        var failingFile = ContentPacks.ComputeHash("\"event\""u8.ToArray());
        _host.ChangeResponse = (name, bytes) => name == failingFile ? null : bytes;
        RaiseDownloadTrigger();
    }

    [Fact]
    public void FailedAndSuccessfulRequestsAreReportedAsBackgroundDownloads()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.ContentDownloadStartedOrEnded>();
        AddDownloadRequest(1, "event", ContentDownloadPriority.RecurringEventFirst);
        _host.ChangeResponse = (_, _) => null;
        RaiseDownloadTrigger();
        _host.RepairDownloads();
        RaiseDownloadTrigger();
        Assert.NotEmpty(reports);
        Assert.All(reports, report => Assert.Equal("background", report.Reason));
    }

    [Fact]
    public void ARequestForADownloadedPackCompletesWithoutAReportedDownload()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        RaiseDownloadTrigger();
        var reports = new RecordedBusEvents<AnalyticsEvents.ContentDownloadStartedOrEnded>();
        AddDownloadRequest(2, "event", ContentDownloadPriority.Unimportant, "event for another feature");
        RaiseDownloadTrigger();
        Assert.Equal("event for another feature", _completedRequests[^1]);
        Assert.Empty(reports);
    }

    [Fact]
    public void ARequestThatIsCompletedTwiceNotifiesItsFeatureOnce()
    {
        var request = new ContentDownloadRequest(1, "event") { CompletedCallback = () => _completedRequests.Add("event") };
        Assert.False(_downloader.IsContentDownloaded("event"));
        request.Complete(_downloader);
        request.Complete(_downloader);
        Assert.Equal(["event"], _completedRequests);
        Assert.True(_downloader.IsContentDownloaded("event"));
    }

    /// <summary>Each start waits for the catalog, so that features can start with the newest content.</summary>
    [Fact]
    public void EachGameStartWaitsBrieflyForThePackCatalog()
    {
        AssertStartWaitsForCatalog();
        AssertStartWaitsForCatalog();

        void AssertStartWaitsForCatalog()
        {
            _downloader.Initialize(new PlayerSave());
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
        RaiseDownloadTrigger();
        Assert.Equal(["second"], _completedRequests);
    }

    [Fact]
    public void DownloadsThatFailOfflineWaitForTheNextTrigger()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        _host.RequestedFileNames.Clear();
        Device.IsOnline = false;
        RaiseDownloadTrigger();
        Assert.Empty(_host.RequestedFileNames);
        Device.IsOnline = true;
        RaiseDownloadTrigger();
        Assert.Equal(["event"], _completedRequests);
    }

    [Fact]
    public void TheOldVersionOfAPackIsUsedOffline()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        RaiseDownloadTrigger();
        _host.AddFile("event", "content/events/event.json", "\"newer\"").Publish();
        _engine.RunUntilCompleted(ContentPacks.UpdateCatalog());
        Assert.NotEqual(0, ContentPacks.GetMissingBytes("event"));
        Device.IsOnline = false;
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant, "old version");
        RaiseDownloadTrigger();
        Assert.Equal(["event", "old version"], _completedRequests);
    }

    private void AddDownloadRequest(int featureId, string packLabel, ContentDownloadPriority priority, string? requestName = null) =>
        _downloader.AddContentRequest(
            new(featureId, packLabel)
            {
                Priority = priority,
                DownloadTrigger = ContentDownloader.CardCollectionCameraRequest,
                CompletedCallback = () => _completedRequests.Add(requestName ?? packLabel),
            }
        );

    private void RaiseDownloadTrigger()
    {
        _downloader.DownloadContentForTrigger(ContentDownloader.CardCollectionCameraRequest);
        _engine.RunFor(1);
    }
}
