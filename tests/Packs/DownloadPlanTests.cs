using Tests.ModelTests;

namespace Tests.PacksTests;

public class DownloadPlanTests : ModelTestBase
{
    private const ContentDownloadPriority FeaturePriority = ContentDownloadPriority.RecurringEventFirst;

    /// <summary>The feature is announced at player level 5 and starts at level 8.</summary>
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
        User.Level = playerLevel;
        Assert.Equal(expectedType, PlanDownload(isStarted, isTime).Type);
    }

    [Theory]
    [InlineData(4, false, true, ContentDownloadPriority.Unimportant)]
    [InlineData(5, false, true, FeaturePriority)]
    [InlineData(7, false, true, FeaturePriority)]
    [InlineData(8, false, false, FeaturePriority)]
    [InlineData(8, false, true, FeaturePriority)]
    [InlineData(8, true, false, FeaturePriority)]
    public void ADownloadIsUnimportantUntilTheFeatureIsAnnounced(
        int playerLevel,
        bool isStarted,
        bool isTime,
        ContentDownloadPriority expectedPriority
    )
    {
        User.Level = playerLevel;
        Assert.Equal(expectedPriority, PlanDownload(isStarted, isTime).Priority);
    }

    private static (ContentDownloadType Type, ContentDownloadPriority Priority) PlanDownload(bool isStarted, bool isTime) =>
        ContentRequest.GetDownloadTypeAndPriority(FeaturePriority, nearLevel: 5, playLevel: 8, isStarted, isTime);
}
