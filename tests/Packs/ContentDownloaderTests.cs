/*
 * Checks how ContentDownloader queues pack requests, starts them when their trigger occurs and
 * tells features about the result. The constructor publishes three packs of one file each,
 * initializes ContentPacks and loads the catalog, so a test only has to add requests and fire a
 * trigger. Completed requests add their name to a shared list, whose order and length show what
 * was finished, when and how often. Failures are produced by the host, which breaks connections,
 * or by switching the device offline.
 */
namespace Tests.PacksTests;

/// <summary>Features request packs for a trigger. When it occurs, the packs are downloaded by priority.</summary>
public sealed class ContentDownloaderTests : IDisposable
{
    private const string AlbumDownloadTriggerName = ContentDownloader.CardAlbumDownloadTrigger,
        PlayerLevelDownloadTriggerName = ContentDownloader.PlayerLevel2DownloadTrigger;

    private readonly ContentPackHost _host = new();
    private readonly HeadlessGame _game = new();
    private readonly ContentDownloader _downloader = new();

    /// <summary>
    /// Holds the names in the order of completion. A failed request leaves no entry.
    /// </summary>
    private readonly List<string> _namesOfCompletedRequests = [];

    public ContentDownloaderTests()
    {
        foreach (var label in new[] { "album", "event", "challenge" })
            _host.AddFile(label, $"content/events/{label}.json", $"\"{label}\"");
        // The order matters: the packs must be published before the catalog is loaded, and
        // ContentPacks must know the host and the file readers before it can load anything.
        _host.PublishPacks();
        ContentPacks.Initialize(_host.Url, GameBoot.ContentPackFileReadersByFolder);
        _game.RunUntilCompleted(ContentPacks.UpdateCatalog());
    }

    public void Dispose()
    {
        // The game ends before the host deletes the folders it serves from.
        _game.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void ADownloadTriggerDoesNotStartTheRequestsOfAnotherTrigger()
    {
        AddRequestsWithRisingPriority("challenge", "event", "album", trigger: AlbumDownloadTriggerName);
        _downloader.DownloadContentForTrigger(PlayerLevelDownloadTriggerName);
        // One second is also the time that StartRequestedDownloads allows, and there it is enough
        // for a download. An empty list is therefore not just the result of a short wait.
        _game.RunFor(1);
        Assert.Empty(_namesOfCompletedRequests);
    }

    [Fact]
    public void TheRequestWithTheHighestPriorityIsDownloadedFirst()
    {
        // The requests are added from the lowest to the highest priority, so handling them in the
        // order of arrival would give the reverse of the expected list.
        AddRequestsWithRisingPriority("challenge", "event", "album");
        StartRequestedDownloads();
        Assert.Equal(["album", "event", "challenge"], _namesOfCompletedRequests);
    }

    /// <summary>
    /// The position of a pack sets its priority: the first gets the lowest and the third the
    /// highest.
    /// </summary>
    private void AddRequestsWithRisingPriority(
        string firstPack,
        string secondPack,
        string thirdPack,
        string trigger = AlbumDownloadTriggerName
    )
    {
        AddDownloadRequest(1, firstPack, ContentDownloadPriority.DailyChallengeFirst, trigger: trigger);
        AddDownloadRequest(2, secondPack, ContentDownloadPriority.RecurringEventFirst, trigger: trigger);
        AddDownloadRequest(3, thirdPack, ContentDownloadPriority.CardCollectionFirst, trigger: trigger);
    }

    [Fact]
    public void AFailedDownloadDoesNotStopOtherDownloads()
    {
        // The failing pack has the higher priority and is tried first, so the other one can only
        // complete if the queue goes on after a failure.
        StartTwoDownloads(workingPack: "challenge", failingPack: "event");
        Assert.Equal(["challenge"], _namesOfCompletedRequests);
        Assert.False(_downloader.IsContentDownloaded("event"));
    }

    [Fact]
    public void OnlyAFailedDownloadIsRepeatedAtTheNextTrigger()
    {
        StartTwoDownloads(workingPack: "challenge", failingPack: "event");
        _host.EnableFileDownloads();
        StartRequestedDownloads();
        Assert.Equal(["challenge", "event"], _namesOfCompletedRequests);
        // The third trigger finds nothing left to do. A repeated download or callback would add a
        // third name.
        StartRequestedDownloads();
        Assert.Equal(["challenge", "event"], _namesOfCompletedRequests);
    }

    private void StartTwoDownloads(string workingPack, string failingPack)
    {
        AddDownloadRequest(1, workingPack, ContentDownloadPriority.DailyChallengeFirst);
        AddDownloadRequest(2, failingPack, ContentDownloadPriority.RecurringEventFirst);
        // The host recognizes a file by the hash of its text. The constructor wrote the label in
        // quotes as the text of each pack, so the same text is built here.
        _host.DisableDownloadOfFile($"\"{failingPack}\"");
        StartRequestedDownloads();
    }

    [Fact]
    public void FailedAndSuccessfulRequestsAreReportedAsBackgroundDownloads()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.ContentDownloadStartedOrEnded>();
        AddDownloadRequest(1, "event", ContentDownloadPriority.RecurringEventFirst);
        // Breaks every response, even that of the catalog, which the constructor has already
        // loaded.
        _host.ResponseTransformer = (_, _) => null;
        StartRequestedDownloads();
        _host.EnableFileDownloads();
        StartRequestedDownloads();
        // Assert.All passes for an empty list, so this line ensures that there are reports to
        // check.
        Assert.NotEmpty(reports);
        Assert.All(reports, report => Assert.Equal("background", report.Reason));
    }

    [Fact]
    public void ARequestForADownloadedPackCompletesWithoutAReportedDownload()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        StartRequestedDownloads();
        // The recorder starts after the first download, whose reports would otherwise make the
        // last check fail.
        var reports = new RecordedBusEvents<AnalyticsEvents.ContentDownloadStartedOrEnded>();
        AddDownloadRequest(2, "event", ContentDownloadPriority.Unimportant, "event for another feature");
        StartRequestedDownloads();
        Assert.Equal("event for another feature", _namesOfCompletedRequests[^1]);
        Assert.Empty(reports);
    }

    [Fact]
    public void ARequestThatIsCompletedTwiceNotifiesItsFeatureOnce()
    {
        // The request is completed by hand and never added to the downloader, so the callback
        // count depends on the request alone.
        var request = new ContentDownloadRequest(1, "event") { CompletedCallback = () => _namesOfCompletedRequests.Add("event") };
        request.Complete(_downloader);
        request.Complete(_downloader);
        Assert.Equal(["event"], _namesOfCompletedRequests);
    }

    [Fact]
    public void ContentCountsAsDownloadedWhenItsRequestIsCompleted()
    {
        // Nothing is downloaded here. Completing the request is enough to change the downloader's
        // answer for the label.
        var request = new ContentDownloadRequest(1, "event");
        Assert.False(_downloader.IsContentDownloaded("event"));
        request.Complete(_downloader);
        Assert.True(_downloader.IsContentDownloaded("event"));
    }

    /// <summary>The catalog lets features start with the newest content.</summary>
    [Fact]
    public void EachGameStartWaitsBrieflyForThePackCatalog()
    {
        AssertStartWaitsForCatalog();
        // The second start uses the same downloader, so Initialize must set IsInitialized back to
        // false before it waits again.
        AssertStartWaitsForCatalog();

        void AssertStartWaitsForCatalog()
        {
            _downloader.Initialize(new PlayerSave());
            Assert.False(_downloader.IsInitialized);
            _game.RunFor(1);
            Assert.True(_downloader.IsInitialized);
        }
    }

    [Fact]
    public void ANewRequestForTheSamePackAndTriggerReplacesTheOldOne()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant, "first");
        // Feature, pack and trigger equal those of the first request. Its callback must not run,
        // so "first" is missing in the result.
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant, "second");
        StartRequestedDownloads();
        Assert.Equal(["second"], _namesOfCompletedRequests);
    }

    [Fact]
    public void DownloadsThatFailOfflineWaitForTheNextTrigger()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        // Removes the catalog request of the constructor, so that an empty list proves that the
        // game sent nothing while offline.
        _host.RequestedFileNames.Clear();
        Device.IsOnline = false;
        StartRequestedDownloads();
        Assert.Empty(_host.RequestedFileNames);
        Device.IsOnline = true;
        StartRequestedDownloads();
        Assert.Equal(["event"], _namesOfCompletedRequests);
    }

    [Fact]
    public void TheOldVersionOfAPackIsUsedOffline()
    {
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant);
        StartRequestedDownloads();
        // The old and the new text both have 7 characters. The game can tell the versions apart by
        // their hash but not by their size.
        _host.AddFile("event", "content/events/event.json", "\"newer\"").PublishPacks();
        _game.RunUntilCompleted(ContentPacks.UpdateCatalog());
        Assert.NotEqual(0, ContentPacks.GetMissingByteCount("event"));
        Device.IsOnline = false;
        AddDownloadRequest(1, "event", ContentDownloadPriority.Unimportant, "offline request");
        StartRequestedDownloads();
        // The second request is completed although the download failed.
        Assert.Equal(["event", "offline request"], _namesOfCompletedRequests);
        Assert.Equal("\"event\"", Assets.ReadText("events/event.json"));
    }

    /// <summary>
    /// Completion is recorded under the request name, or under the pack label if no name is given.
    /// Separate names distinguish several requests for one pack.
    /// </summary>
    private void AddDownloadRequest(
        int featureId,
        string packLabel,
        ContentDownloadPriority priority,
        string? requestName = null,
        string trigger = AlbumDownloadTriggerName
    ) =>
        _downloader.AddContentRequest(
            new(featureId, packLabel)
            {
                Priority = priority,
                DownloadTrigger = trigger,
                CompletedCallback = () => _namesOfCompletedRequests.Add(requestName ?? packLabel),
            }
        );

    /// <summary>
    /// Fires the album trigger, which is the default of AddDownloadRequest, and gives the downloads
    /// one second of game time to finish or fail.
    /// </summary>
    private void StartRequestedDownloads()
    {
        _downloader.DownloadContentForTrigger(AlbumDownloadTriggerName);
        _game.RunFor(1);
    }
}
