namespace Tests.PacksTests;

/// <summary>What features ask for is fetched when its moment comes, the most important first.</summary>
public sealed class RequestTests : IDisposable
{
    private readonly PackHost _host = new();
    private readonly HeadlessEngine _bench = new();
    private readonly ContentDownloader _downloader = new();
    private readonly List<string> _heard = [];

    public RequestTests()
    {
        foreach (var label in new[] { "album", "event", "challenge" })
            _host.Put(label, $"content/events/{label}.json", $"\"{label}\"");
        _host.Publish();
        Packs.Open(_host.Address, GameBoot.PackFileReadersByFolder);
        _bench.RunUntilCompleted(Packs.UpdateCatalog());
    }

    public void Dispose()
    {
        _bench.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void A_trigger_starts_its_own_requests_in_order_and_what_fails_waits_for_the_next()
    {
        Ask(1, "challenge", ContentDownloadPriority.DailyChallengeFirst);
        Ask(2, "event", ContentDownloadPriority.RecurringEventFirst);
        Ask(3, "album", ContentDownloadPriority.CardCollectionFirst);
        var reports = new Heard<ReportEvents.ContentDownloadChanged>();
        _downloader.DownloadForTrigger(ContentDownloader.Level2GreaterCameraRequest);
        _bench.RunFor(1);
        Assert.Empty(_heard);

        var lost = Packs.GetHash("\"event\""u8.ToArray());
        _host.Spoil = (name, bytes) => name == lost ? null : bytes;
        Trigger();
        Assert.Equal(["album", "challenge"], _heard);
        Assert.False(_downloader.IsDownloaded("event"));

        _host.Spoil = (_, bytes) => bytes;
        Trigger();
        Trigger();
        Assert.Equal(["album", "challenge", "event"], _heard);
        Assert.All(reports, report => Assert.Equal("background", report.Reason));

        // What is here already is no download.
        reports.Clear();
        Ask(4, "event", ContentDownloadPriority.Unimportant, "event for another");
        Trigger();
        Assert.Equal(("event for another", 0), (_heard[^1], reports.Count));
    }

    [Fact]
    public void HoweverManyRoadsBringTheContentItsFeatureHearsOfItOnce()
    {
        var request = new ContentRequest(1, "event") { OnCompleted = () => _heard.Add("event") };
        Assert.False(_downloader.IsDownloaded("event"));
        request.Complete(_downloader);
        request.Complete(_downloader);
        Assert.Equal(["event"], _heard);
        Assert.True(_downloader.IsDownloaded("event"));
    }

    /// <summary>Then features begin with the newest content, also after a restart inside the game.</summary>
    [Fact]
    public void EachStartWaitsAMomentForTheHostsAnswer()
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
    public void A_label_under_a_trigger_has_one_request_the_latest()
    {
        Ask(1, "event", ContentDownloadPriority.Unimportant, "first");
        Ask(1, "event", ContentDownloadPriority.Unimportant, "second");
        Trigger();
        Assert.Equal(["second"], _heard);
    }

    [Fact]
    public void Without_a_network_nothing_is_asked_and_nothing_is_lost()
    {
        Ask(1, "event", ContentDownloadPriority.Unimportant);
        _host.Asked.Clear();
        Device.IsOnline = false;
        Trigger();
        Assert.Empty(_host.Asked);
        Device.IsOnline = true;
        Trigger();
        Assert.Equal(["event"], _heard);

        // An update that is due keeps nobody from the version that she has.
        _host.Put("event", "content/events/event.json", "\"newer\"").Publish();
        _bench.RunUntilCompleted(Packs.UpdateCatalog());
        Assert.NotEqual(0, Packs.GetMissingBytes("event"));
        Device.IsOnline = false;
        Ask(1, "event", ContentDownloadPriority.Unimportant, "the version of before");
        Trigger();
        Assert.Equal(["event", "the version of before"], _heard);
    }

    private void Ask(int feature, string label, ContentDownloadPriority priority, string? name = null) =>
        _downloader.AddRequest(
            new(feature, label)
            {
                Priority = priority,
                DownloadTrigger = ContentDownloader.CardCollectionCameraRequest,
                OnCompleted = () => _heard.Add(name ?? label),
            }
        );

    private void Trigger()
    {
        _downloader.DownloadForTrigger(ContentDownloader.CardCollectionCameraRequest);
        _bench.RunFor(1);
    }
}
