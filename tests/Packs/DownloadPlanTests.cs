using Tests.ModelTests;

namespace Tests.PacksTests;

public class DownloadPlanTests : ModelTestBase
{
    private const ContentDownloadPriority FeaturePriority = ContentDownloadPriority.RecurringEventFirst;

    /// <summary>The player levels at which the feature is announced and can be started.</summary>
    private const int AnnouncementLevel = 5,
        StartLevel = 8;

    [Fact]
    public void ContentIsDownloadedInTheBackgroundBeforeItsFeatureIsAnnounced() =>
        Assert.Equal(ContentDownloadType.Background, PlanDownload(AnnouncementLevel - 1).Type);

    [Theory]
    [InlineData(AnnouncementLevel)]
    [InlineData(StartLevel - 1)]
    public void ContentOfAnAnnouncedFeatureIsDownloadedDuringTheSplashScreenWithoutDelayingThePlayer(int playerLevel) =>
        Assert.Equal(ContentDownloadType.SplashBackground, PlanDownload(playerLevel).Type);

    [Fact]
    public void OutsideTheTimeOfAFeatureItsContentIsDownloadedDuringTheSplashScreenWithoutDelayingThePlayer() =>
        Assert.Equal(ContentDownloadType.SplashBackground, PlanDownload(StartLevel, isTimeOfFeature: false).Type);

    [Fact]
    public void ContentOfAFeatureThatThePlayerCanStartIsDownloadedImmediately() =>
        Assert.Equal(ContentDownloadType.Immediately, PlanDownload(StartLevel).Type);

    [Fact]
    public void ThePlayerWaitsForTheContentOfAFeatureThatIsAlreadyStarted() =>
        Assert.Equal(ContentDownloadType.SplashForce, PlanDownload(StartLevel, isStarted: true, isTimeOfFeature: false).Type);

    [Fact]
    public void ADownloadIsUnimportantUntilTheFeatureIsAnnounced()
    {
        Assert.Equal(ContentDownloadPriority.Unimportant, PlanDownload(AnnouncementLevel - 1).Priority);
        Assert.Equal(FeaturePriority, PlanDownload(AnnouncementLevel).Priority);
        Assert.Equal(FeaturePriority, PlanDownload(StartLevel - 1).Priority);
        Assert.Equal(FeaturePriority, PlanDownload(StartLevel).Priority);
        Assert.Equal(FeaturePriority, PlanDownload(StartLevel, isTimeOfFeature: false).Priority);
        Assert.Equal(FeaturePriority, PlanDownload(StartLevel, isStarted: true, isTimeOfFeature: false).Priority);
    }

    private (ContentDownloadType Type, ContentDownloadPriority Priority) PlanDownload(
        int playerLevel,
        bool isStarted = false,
        bool isTimeOfFeature = true
    )
    {
        User.Level = playerLevel;
        return ContentRequest.GetDownloadTypeAndPriority(FeaturePriority, AnnouncementLevel, StartLevel, isStarted, isTimeOfFeature);
    }
}
