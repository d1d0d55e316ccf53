namespace Tests.PacksTests;

/// <summary>
/// Features request packs for a certain trigger. When the trigger occurs, the packs are downloaded in the order of their priority.
/// </summary>
public sealed class ContentDownloaderTests : IDisposable
{
    private const string AlbumTrigger = ContentDownloader.CardCollectionCameraRequest,
        LevelTrigger = ContentDownloader.Level2GreaterCameraRequest;

    private readonly PackHost _host = new();
    private readonly HeadlessEngine _engine = new();
    private readonly ContentDownloader _downloader = new();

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
        AddAlbumTriggerRequestsWithRisingPriority();
        _downloader.DownloadContentForTrigger(LevelTrigger);
        _engine.RunFor(1);
        Assert.Empty(_completedRequests);
    }

    [Fact]
    public void TheRequestWithTheHighestPriorityIsDownloadedFirst()
    {
        AddAlbumTriggerRequestsWithRisingPriority();
        RaiseAlbumTrigger();
        Assert.Equal(["album", "event", "challenge"], _completedRequests);
    }

    private void AddAlbumTriggerRequestsWithRisingPriority()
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
        RaiseAlbumTrigger();
        Assert.Equal(["challenge", "event"], _completedRequests);
        RaiseAlbumTrigger();
        Assert.Equal(["challenge", "event"], _completedRequests);
    }

    private void StartDownloadsOfChallengeAndFailingEvent()
    {
        AddDownloadRequest(1, "challenge", ContentDownloadPriority.DailyChallengeFirst);
        AddDownloadRequest(2, "event", ContentDownloadPriority.RecurringEventFirst);
        var failingFile = ContentPacks.ComputeHash("\"event\""u8.ToArray());
        _host.ChangeResponse = (name, bytes) => name == failingFile ? null : bytes;
        RaiseAlbumTrigger();
    }

    [Fact]
    public void FailedAndSuccessfulRequestsAreReportedAsBackgroundDownloads()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.ContentDownloadStartedOrEnded>();
        AddDownloadRequest(1, "event", ContentDownloadPriority.RecurringEventFirst);
        _host.ChangeResponse = (_, _) => null;
        RaiseAlbumTrigger();
        _host.RepairDownloads();
        RaiseAlbumTrigger();
        Assert.NotEmpty(reports);
        Assert.All(reports, report => Assert.Equal("background", report.Reason));
    }

    [Fact]
    public void ARequestForADownloadedPackCompletesWithoutAReportedDownload()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        RaiseAlbumTrigger();
        var reports = new RecordedBusEvents<AnalyticsEvents.ContentDownloadStartedOrEnded>();
        AddDownloadRequest(2, "event", ContentDownloadPriority.Unimportant, "event for another feature");
        RaiseAlbumTrigger();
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
        RaiseAlbumTrigger();
        Assert.Equal(["second"], _completedRequests);
    }

    [Fact]
    public void DownloadsThatFailOfflineWaitForTheNextTrigger()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        _host.RequestedFileNames.Clear();
        Device.IsOnline = false;
        RaiseAlbumTrigger();
        Assert.Empty(_host.RequestedFileNames);
        Device.IsOnline = true;
        RaiseAlbumTrigger();
        Assert.Equal(["event"], _completedRequests);
    }

    [Fact]
    public void TheOldVersionOfAPackIsUsedOffline()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        RaiseAlbumTrigger();
        _host.AddFile("event", "content/events/event.json", "\"newer\"").Publish();
        _engine.RunUntilCompleted(ContentPacks.UpdateCatalog());
        Assert.NotEqual(0, ContentPacks.GetMissingBytes("event"));
        Device.IsOnline = false;
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant, "old version");
        RaiseAlbumTrigger();
        Assert.Equal(["event", "old version"], _completedRequests);
    }

    private void AddDownloadRequest(int featureId, string packLabel, ContentDownloadPriority priority, string? requestName = null) =>
        _downloader.AddContentRequest(
            new(featureId, packLabel)
            {
                Priority = priority,
                DownloadTrigger = AlbumTrigger,
                CompletedCallback = () => _completedRequests.Add(requestName ?? packLabel),
            }
        );

    private void RaiseAlbumTrigger()
    {
        _downloader.DownloadContentForTrigger(AlbumTrigger);
        _engine.RunFor(1);
    }
}
