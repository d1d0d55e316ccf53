using Tests.ModelTests;

namespace Tests.PacksTests;

public class DownloadPlanTests : GameModelTestBase
{
    private const ContentDownloadPriority FeatureDownloadPriority = ContentDownloadPriority.RecurringEventFirst;

    private const int MinPlayerLevelForAnnouncement = 5,
        MinPlayerLevelForFeature = 8;

    [Fact]
    public void ContentIsDownloadedInTheBackgroundBeforeItsFeatureIsAnnounced() =>
        Assert.Equal(ContentDownloadTiming.Background, PlanDownload(MinPlayerLevelForAnnouncement - 1).Type);

    [Theory]
    [InlineData(MinPlayerLevelForAnnouncement)]
    [InlineData(MinPlayerLevelForFeature - 1)]
    public void ContentOfAnAnnouncedFeatureIsDownloadedDuringTheSplashScreenWithoutDelayingThePlayer(int playerLevel) =>
        Assert.Equal(ContentDownloadTiming.SplashBackground, PlanDownload(playerLevel).Type);

    [Fact]
    public void ContentOfAFeatureThatIsNotRunningIsDownloadedDuringTheSplashScreen() =>
        Assert.Equal(ContentDownloadTiming.SplashBackground, PlanDownload(MinPlayerLevelForFeature, isFeatureRunning: false).Type);

    [Fact]
    public void ContentOfAFeatureThatThePlayerCanStartIsDownloadedImmediately() =>
        Assert.Equal(ContentDownloadTiming.Immediately, PlanDownload(MinPlayerLevelForFeature).Type);

    [Fact]
    public void ThePlayerWaitsForTheContentOfAFeatureThatIsAlreadyStarted() =>
        Assert.Equal(
            ContentDownloadTiming.SplashForce,
            PlanDownload(MinPlayerLevelForFeature, isFeatureStarted: true, isFeatureRunning: false).Type
        );

    [Fact]
    public void ADownloadHasLowPriorityUntilItsFeatureIsAnnounced()
    {
        Assert.Equal(ContentDownloadPriority.Unimportant, PlanDownload(MinPlayerLevelForAnnouncement - 1).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(MinPlayerLevelForAnnouncement).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(MinPlayerLevelForFeature - 1).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(MinPlayerLevelForFeature).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(MinPlayerLevelForFeature, isFeatureRunning: false).Priority);
        Assert.Equal(
            FeatureDownloadPriority,
            PlanDownload(MinPlayerLevelForFeature, isFeatureStarted: true, isFeatureRunning: false).Priority
        );
    }

    private (ContentDownloadTiming Type, ContentDownloadPriority Priority) PlanDownload(
        int playerLevel,
        bool isFeatureStarted = false,
        bool isFeatureRunning = true
    )
    {
        User.Level = playerLevel;
        return ContentDownloadRequest.GetDownloadTimingAndPriority(
            FeatureDownloadPriority,
            MinPlayerLevelForAnnouncement,
            MinPlayerLevelForFeature,
            isFeatureStarted,
            isFeatureRunning
        );
    }
}
