/*
 * Compares the prize wheels of each config profile with the cap on ad spins, and the rewards on
 * each wheel with the handler's slice count.
 */
namespace Workbench;

internal static class PrizeWheelChecks
{
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindPrizeWheelErrors()
    {
        var wheels = PrizeWheelFeature.RemoteConfig.Value.SpinDataList;
        // A cap of 4 demands five wheels; an empty list passes.
        if (wheels.Count > 0 && CurrentGame.Balance.RewardedAdsConfig.ConfigItemList.Any(days => days.JackpotSpinAdCap + 1 != wheels.Count))
            yield return "SpinDataList must have one wheel for each ad spin (JackpotSpinAdCap), and one more for the golden wheel";
        if (wheels.Any(wheel => wheel.ItemDataList.Count != PrizeWheelHandler.SliceCount))
            yield return $"Every prize wheel must have {PrizeWheelHandler.SliceCount} rewards";
    }
}
