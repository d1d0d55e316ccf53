using Tests.ModelTests;

namespace Tests.PacksTests;

public class DownloadPlanTests : GameModelTestBase
{
    private const ContentDownloadPriority FeatureDownloadPriority = ContentDownloadPriority.RecurringEventFirst;

    private const int FeatureAnnouncementLevel = 5,
        FeatureStartLevel = 8;

    [Fact]
    public void ContentIsDownloadedInTheBackgroundBeforeItsFeatureIsAnnounced() =>
        Assert.Equal(ContentDownloadTiming.Background, PlanDownload(FeatureAnnouncementLevel - 1).Type);

    [Theory]
    [InlineData(FeatureAnnouncementLevel)]
    [InlineData(FeatureStartLevel - 1)]
    public void ContentOfAnAnnouncedFeatureIsDownloadedDuringTheSplashScreenWithoutDelayingThePlayer(int playerLevel) =>
        Assert.Equal(ContentDownloadTiming.SplashBackground, PlanDownload(playerLevel).Type);

    [Fact]
    public void ContentOfAFeatureThatIsNotRunningIsDownloadedDuringTheSplashScreen() =>
        Assert.Equal(ContentDownloadTiming.SplashBackground, PlanDownload(FeatureStartLevel, isFeatureRunning: false).Type);

    [Fact]
    public void ContentOfAFeatureThatThePlayerCanStartIsDownloadedImmediately() =>
        Assert.Equal(ContentDownloadTiming.Immediately, PlanDownload(FeatureStartLevel).Type);

    [Fact]
    public void ThePlayerWaitsForTheContentOfAFeatureThatIsAlreadyStarted() =>
        Assert.Equal(
            ContentDownloadTiming.SplashForce,
            PlanDownload(FeatureStartLevel, isFeatureStarted: true, isFeatureRunning: false).Type
        );

    [Fact]
    public void ADownloadHasLowPriorityUntilItsFeatureIsAnnounced()
    {
        Assert.Equal(ContentDownloadPriority.Unimportant, PlanDownload(FeatureAnnouncementLevel - 1).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(FeatureAnnouncementLevel).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(FeatureStartLevel - 1).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(FeatureStartLevel).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(FeatureStartLevel, isFeatureRunning: false).Priority);
        Assert.Equal(FeatureDownloadPriority, PlanDownload(FeatureStartLevel, isFeatureStarted: true, isFeatureRunning: false).Priority);
    }

    private (ContentDownloadTiming Type, ContentDownloadPriority Priority) PlanDownload(
        int playerLevel,
        bool isFeatureStarted = false,
        bool isFeatureRunning = true
    )
    {
        User.Level = playerLevel;
        return ContentDownloadRequest.GetDownloadTypeAndPriority(
            FeatureDownloadPriority,
            FeatureAnnouncementLevel,
            FeatureStartLevel,
            isFeatureStarted,
            isFeatureRunning
        );
    }
}
