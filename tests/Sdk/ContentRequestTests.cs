/*
 * Checks that a ContentRequest reports its completion once, when its content is there, and that
 * requests sort by priority and then by time. Each test runs with its own HeadlessEngine, which
 * Dispose ends.
 */
namespace Tests.SdkTests;

public sealed class ContentRequestTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void AFeatureHearsOnceThatItsContentIsHere()
    {
        var downloader = new ContentDownloader();
        var (label, heard) = (ContentDownloader.GetFeatureLabel(6), new List<bool>());
        var request = new ContentRequest(6, label);
        // Stores the download state at each call, so a second call or one that comes too early
        // changes the list.
        request.OnCompleted += () => heard.Add(downloader.IsDownloaded(label));

        Assert.False(downloader.IsDownloaded(label));
        downloader.AddRequest(request);
        downloader.AddRequest(request);
        Assert.Equal([true], heard);
        // Once the content is here no bytes are missing, and downloading it again still completes
        // with true.
        Assert.Equal((0, true), (Packs.GetMissingBytes(label), _bench.RunUntilCompleted(downloader.DownloadContent(label))));
    }

    [Fact]
    public void TheMostImportantContentComesFirstThenWhatIsNeededSoonest()
    {
        ContentRequest[] requests =
        [
            Request(1, ContentDownloadPriority.Unimportant, 1),
            Request(2, ContentDownloadPriority.RecurringEventFirst, 9),
            Request(3, ContentDownloadPriority.RecurringEventFirst, 5),
            Request(4, ContentDownloadPriority.CardCollectionFirst, 9),
        ];
        // Order uses the comparison of ContentRequest itself. Request 1 is needed soonest but has
        // the lowest priority, and 3 precedes 2 because 5 is before 9.
        Assert.Equal([4, 3, 2, 1], requests.Order().Select(request => request.FeatureID));

        static ContentRequest Request(int id, ContentDownloadPriority priority, long neededAt) =>
            new(id, $"feature_{id}") { Priority = priority, ContentNeededTime = neededAt };
    }
}
