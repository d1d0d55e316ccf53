/*
 * Checks when and how urgently a feature's content is downloaded, by calling
 * ContentDownloadRequest.GetDownloadTimingAndPriority with one fixed pair of level limits. The
 * tests vary the player's level, whether the feature was started and whether its event is running,
 * then compare the timing or the priority of the returned pair. They share a helper that puts the
 * level on the user before it asks.
 */
using Tests.ModelTests;

namespace Tests.PacksTests;

public class DownloadPlanTests : GameModelTestBase
{
    /// <summary>
    /// Passed in by the helper and expected back once the feature is announced. It has to differ
    /// from Unimportant, or the priority test could not see the change between levels 4 and 5.
    /// </summary>
    private const ContentDownloadPriority DownloadPriorityOfAnnouncedFeature = ContentDownloadPriority.RecurringEventFirst;

    /// <summary>
    /// Levels 5 to 7 have the announcement but not yet the feature. The tests probe the edges 4, 5,
    /// 7 and 8, so the second limit must stay above the first: were both 8, level 8 - 1 would lie
    /// before the announcement.
    /// </summary>
    private const int MinPlayerLevelForFeatureAnnouncement = 5,
        MinPlayerLevelForFeature = 8;

    [Fact]
    public void ContentIsDownloadedInTheBackgroundBeforeItsFeatureIsAnnounced() =>
        Assert.Equal(ContentDownloadTiming.Background, GetDownloadTimingAndPriority(MinPlayerLevelForFeatureAnnouncement - 1).Timing);

    [Theory]
    [InlineData(MinPlayerLevelForFeatureAnnouncement)]
    [InlineData(MinPlayerLevelForFeature - 1)]
    public void ContentOfAnAnnouncedFeatureIsDownloadedDuringTheSplashScreenWithoutDelayingThePlayer(int playerLevel) =>
        Assert.Equal(ContentDownloadTiming.SplashBackground, GetDownloadTimingAndPriority(playerLevel).Timing);

    [Fact]
    public void ContentOfAFeatureOutsideItsEventTimeIsDownloadedDuringTheSplashScreen() =>
        Assert.Equal(
            ContentDownloadTiming.SplashBackground,
            GetDownloadTimingAndPriority(MinPlayerLevelForFeature, isWithinEventTime: false).Timing
        );

    [Fact]
    public void ContentOfAFeatureThatThePlayerCanStartIsDownloadedImmediately() =>
        Assert.Equal(ContentDownloadTiming.Immediately, GetDownloadTimingAndPriority(MinPlayerLevelForFeature).Timing);

    /// <summary>
    /// Only hasPlayerStartedFeature differs from the other test outside the event time, and it
    /// turns SplashBackground into SplashForce.
    /// </summary>
    [Fact]
    public void ThePlayerWaitsForTheContentOfAStartedFeatureEvenOutsideItsEventTime() =>
        Assert.Equal(
            ContentDownloadTiming.SplashForce,
            GetDownloadTimingAndPriority(MinPlayerLevelForFeature, hasPlayerStartedFeature: true, isWithinEventTime: false).Timing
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
            GetDownloadTimingAndPriority(MinPlayerLevelForFeature, isWithinEventTime: false).Priority
        );
        Assert.Equal(
            DownloadPriorityOfAnnouncedFeature,
            GetDownloadTimingAndPriority(MinPlayerLevelForFeature, hasPlayerStartedFeature: true, isWithinEventTime: false).Priority
        );
    }

    private (ContentDownloadTiming Timing, ContentDownloadPriority Priority) GetDownloadTimingAndPriority(
        int playerLevel,
        bool hasPlayerStartedFeature = false,
        bool isWithinEventTime = true
    )
    {
        // The call below takes no player level, so the user must have it first.
        User.Level = playerLevel;
        return ContentDownloadRequest.GetDownloadTimingAndPriority(
            DownloadPriorityOfAnnouncedFeature,
            MinPlayerLevelForFeatureAnnouncement,
            MinPlayerLevelForFeature,
            hasPlayerStartedFeature,
            isWithinEventTime
        );
    }
}
