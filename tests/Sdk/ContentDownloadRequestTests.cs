/*
 * Checks how ContentDownloader completes requests for feature content, what happens without a
 * download host, and how requests are sorted. Each test has its own HeadlessGame, created with the
 * test instance and disposed after it.
 */
namespace Tests.SdkTests;

public sealed class ContentDownloadRequestTests : IDisposable
{
    private const int FeatureId = 6;

    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ARequestAddedTwiceCompletesOnceAndOnlyWhenItsContentIsDownloaded()
    {
        var downloader = new ContentDownloader();
        var label = ContentDownloader.GetFeaturePackLabel(FeatureId);
        var request = new ContentDownloadRequest(FeatureId, label);
        // Gets one entry per completion, with the download state at that moment, so the single
        // expected true covers both the count and the order of events.
        var wasDownloadedAtCompletion = new List<bool>();
        request.CompletedCallback += () => wasDownloadedAtCompletion.Add(downloader.IsContentDownloaded(label));

        Assert.False(downloader.IsContentDownloaded(label));
        downloader.AddContentRequest(request);
        // The assertion follows at once, so completion has to come within these two calls, and the
        // repeated request must not raise it again.
        downloader.AddContentRequest(request);
        Assert.Equal([true], wasDownloadedAtCompletion);
    }

    [Fact]
    public void WithoutADownloadHostNoContentIsMissing()
    {
        Assert.False(ContentPacks.HasDownloadHost);
        var label = ContentDownloader.GetFeaturePackLabel(FeatureId);
        Assert.Equal(0, ContentPacks.GetMissingByteCount(label));
        // A download with nothing missing must still finish and report success.
        Assert.True(_game.RunUntilCompleted(new ContentDownloader().DownloadContent(label)));
    }

    [Fact]
    public void RequestsAreOrderedByPriorityAndThenByTheTimeTheyAreNeeded()
    {
        const int Unimportant = 1,
            EventNeededLater = 2,
            EventNeededSooner = 3,
            CardCollection = 4;
        // Listed in exactly the reverse of the expected order. The unimportant request is needed
        // first, at 1, yet comes last, so priority outranks time; the two events share a priority,
        // and 5 goes before 9.
        ContentDownloadRequest[] requests =
        [
            CreateRequest(Unimportant, ContentDownloadPriority.Unimportant, neededAt: 1),
            CreateRequest(EventNeededLater, ContentDownloadPriority.RecurringEventFirst, neededAt: 9),
            CreateRequest(EventNeededSooner, ContentDownloadPriority.RecurringEventFirst, neededAt: 5),
            CreateRequest(CardCollection, ContentDownloadPriority.CardCollectionFirst, neededAt: 9),
        ];
        Assert.Equal(
            [CardCollection, EventNeededSooner, EventNeededLater, Unimportant],
            requests.Order().Select(request => request.FeatureID)
        );

        static ContentDownloadRequest CreateRequest(int id, ContentDownloadPriority priority, long neededAt) =>
            new(id, $"feature_{id}") { Priority = priority, ContentNeededFromMs = neededAt };
    }
}
