using Tests.ModelTests;

namespace Tests.PacksTests;

public class DownloadPlanTests : ModelBench
{
    /// <summary>For a feature that is announced at level 5 and starts at level 8.</summary>
    [Theory]
    [InlineData(4, false, true, ContentDownloadType.Background)]
    [InlineData(5, false, true, ContentDownloadType.SplashBackground)]
    [InlineData(7, false, true, ContentDownloadType.SplashBackground)]
    [InlineData(8, false, false, ContentDownloadType.SplashBackground)]
    [InlineData(8, false, true, ContentDownloadType.Immediately)]
    [InlineData(8, true, false, ContentDownloadType.SplashForce)]
    public void TheSoonerThePlayerNeedsTheContentOfAFeatureTheEarlierItIsDownloaded(
        int playerLevel,
        bool isStarted,
        bool isTime,
        ContentDownloadType expectedType
    )
    {
        const ContentDownloadPriority FeaturePriority = ContentDownloadPriority.RecurringEventFirst;
        User.Level = playerLevel;
        var (type, priority) = ContentRequest.PlanDownload(FeaturePriority, nearLevel: 5, playLevel: 8, isStarted, isTime);
        Assert.Equal(expectedType, type);
        Assert.Equal(type == ContentDownloadType.Background ? ContentDownloadPriority.Unimportant : FeaturePriority, priority);
    }
}
