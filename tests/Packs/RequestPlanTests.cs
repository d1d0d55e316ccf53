/*
 * Checks how the player's level, the start of a feature and its time decide the kind and priority
 * of its download, with levels on both sides of each limit.
 */
using Tests.ModelTests;

namespace Tests.PacksTests;

public class RequestPlanTests : ModelBench
{
    /// <summary>Of a feature that one hears of at level 5 and plays from level 8 on.</summary>
    [Theory]
    [InlineData(4, false, true, AddressableDownloadType.Background)]
    [InlineData(5, false, true, AddressableDownloadType.SplashBackground)]
    [InlineData(7, false, true, AddressableDownloadType.SplashBackground)]
    [InlineData(8, false, false, AddressableDownloadType.SplashBackground)]
    [InlineData(8, false, true, AddressableDownloadType.Immediately)]
    [InlineData(8, true, false, AddressableDownloadType.SplashForce)]
    public void TheNearerThePlayerIsTheSoonerItsContentComes(int level, bool isStarted, bool isTime, AddressableDownloadType type)
    {
        const AddressableDownloadPriority Own = AddressableDownloadPriority.RecurringEventFirst;
        User.Level = level;
        // Plan is not given the level and takes it from the user. Only below level 5 does the
        // feature's own priority give way to Unimportant.
        Assert.Equal(
            (type, type == AddressableDownloadType.Background ? AddressableDownloadPriority.Unimportant : Own),
            FeatureAddressableRequest.Plan(Own, nearLevel: 5, playLevel: 8, isStarted, isTime)
        );
    }
}
