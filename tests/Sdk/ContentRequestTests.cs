namespace Tests.SdkTests;

public sealed class ContentRequestTests : IDisposable
{
    private readonly Bench _bench = new();

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void AFeatureHearsOnceThatItsContentIsHere()
    {
        var downloader = new AddressableDownloader();
        var (label, heard) = (AddressableDownloader.FeatureLabel(6), new List<bool>());
        var request = new FeatureAddressableRequest(6, label);
        request.AutoLoad += () => heard.Add(downloader.IsDownloaded(label));

        Assert.False(downloader.IsDownloaded(label));
        downloader.AddRequest(request);
        downloader.AddRequest(request);
        Assert.Equal([true], heard);
        Assert.Equal((0, true), (Packs.MissingBytes(label), _bench.Await(downloader.DownloadAddressable(label))));
    }

    [Fact]
    public void TheMostImportantContentComesFirstThenWhatIsNeededSoonest()
    {
        FeatureAddressableRequest[] requests =
        [
            Request(1, AddressableDownloadPriority.Unimportant, 1),
            Request(2, AddressableDownloadPriority.RecurringEventFirst, 9),
            Request(3, AddressableDownloadPriority.RecurringEventFirst, 5),
            Request(4, AddressableDownloadPriority.CardCollectionFirst, 9),
        ];
        Assert.Equal([4, 3, 2, 1], requests.Order().Select(request => request.FeatureID));

        static FeatureAddressableRequest Request(int id, AddressableDownloadPriority priority, long neededAt) =>
            new(id, $"feature_{id}") { Priority = priority, AddressableNeededTime = neededAt };
    }
}
