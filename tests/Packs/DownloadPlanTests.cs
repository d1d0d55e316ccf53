using Tests.ModelTests;

namespace Tests.PacksTests;

public class RequestPlanTests : ModelBench
{
    /// <summary>Of a feature that one hears of at level 5 and plays from level 8 on.</summary>
    [Theory]
    [InlineData(4, false, true, ContentDownloadType.Background)]
    [InlineData(5, false, true, ContentDownloadType.SplashBackground)]
    [InlineData(7, false, true, ContentDownloadType.SplashBackground)]
    [InlineData(8, false, false, ContentDownloadType.SplashBackground)]
    [InlineData(8, false, true, ContentDownloadType.Immediately)]
    [InlineData(8, true, false, ContentDownloadType.SplashForce)]
    public void TheNearerThePlayerIsTheSoonerItsContentComes(int level, bool isStarted, bool isTime, ContentDownloadType type)
    {
        const ContentDownloadPriority Own = ContentDownloadPriority.RecurringEventFirst;
        User.Level = level;
        Assert.Equal(
            (type, type == ContentDownloadType.Background ? ContentDownloadPriority.Unimportant : Own),
            ContentRequest.PlanDownload(Own, nearLevel: 5, playLevel: 8, isStarted, isTime)
        );
    }
}
