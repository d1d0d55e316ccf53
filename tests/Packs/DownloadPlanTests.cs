using Tests.ModelTests;

namespace Tests.PacksTests;

public class DownloadPlanTests : GameModelTestBase
{
    private const ContentDownloadPriority DownloadPriorityOfAnnouncedFeature = ContentDownloadPriority.RecurringEventFirst;

    private const int MinPlayerLevelForFeatureAnnouncement = 5,
        MinPlayerLevelForFeature = 8;

    [Fact]
    public void ContentIsDownloadedInTheBackgroundBeforeItsFeatureIsAnnounced() =>
        Assert.Equal(ContentDownloadTiming.Background, GetDownloadTimingAndPriority(MinPlayerLevelForFeatureAnnouncement - 1).Type);

    [Theory]
    [InlineData(MinPlayerLevelForFeatureAnnouncement)]
    [InlineData(MinPlayerLevelForFeature - 1)]
    public void ContentOfAnAnnouncedFeatureIsDownloadedDuringTheSplashScreenWithoutDelayingThePlayer(int playerLevel) =>
        Assert.Equal(ContentDownloadTiming.SplashBackground, GetDownloadTimingAndPriority(playerLevel).Type);

    [Fact]
    public void ContentOfAFeatureThatIsNotRunningIsDownloadedDuringTheSplashScreen() =>
        Assert.Equal(
            ContentDownloadTiming.SplashBackground,
            GetDownloadTimingAndPriority(MinPlayerLevelForFeature, isFeatureRunning: false).Type
        );

    [Fact]
    public void ContentOfAFeatureThatThePlayerCanStartIsDownloadedImmediately() =>
        Assert.Equal(ContentDownloadTiming.Immediately, GetDownloadTimingAndPriority(MinPlayerLevelForFeature).Type);

    [Fact]
    public void ThePlayerWaitsForTheContentOfAFeatureThatIsAlreadyStarted() =>
        Assert.Equal(
            ContentDownloadTiming.SplashForce,
            GetDownloadTimingAndPriority(MinPlayerLevelForFeature, isFeatureStarted: true, isFeatureRunning: false).Type
        );

    [Fact]
    public void ADownloadHasLowPriorityUntilItsFeatureIsAnnounced()
    {
        Assert.Equal(ContentDownloadPriority.Unimportant, GetDownloadTimingAndPriority(MinPlayerLevelForFeatureAnnouncement - 1).Priority);
        Assert.Equal(DownloadPriorityOfAnnouncedFeature, GetDownloadTimingAndPriority(MinPlayerLevelForFeatureAnnouncement).Priority);
        Assert.Equal(DownloadPriorityOfAnnouncedFeature, GetDownloadTimingAndPriority(MinPlayerLevelForFeature - 1).Priority);
        Assert.Equal(DownloadPriorityOfAnnouncedFeature, GetDownloadTimingAndPriority(MinPlayerLevelForFeature).Priority);
        Assert.Equal(
            DownloadPriorityOfAnnouncedFeature,
            GetDownloadTimingAndPriority(MinPlayerLevelForFeature, isFeatureRunning: false).Priority
        );
        Assert.Equal(
            DownloadPriorityOfAnnouncedFeature,
            GetDownloadTimingAndPriority(MinPlayerLevelForFeature, isFeatureStarted: true, isFeatureRunning: false).Priority
        );
    }

    private (ContentDownloadTiming Type, ContentDownloadPriority Priority) GetDownloadTimingAndPriority(
        int playerLevel,
        bool isFeatureStarted = false,
        bool isFeatureRunning = true
    )
    {
        User.Level = playerLevel;
        return ContentDownloadRequest.GetDownloadTimingAndPriority(
            DownloadPriorityOfAnnouncedFeature,
            MinPlayerLevelForFeatureAnnouncement,
            MinPlayerLevelForFeature,
            isFeatureStarted,
            isFeatureRunning
        );
    }
}
