namespace Workbench;

internal static class PrizeWheelChecks
{
    [ContentCheck(RunsForEachProfile = true)]
    private static IEnumerable<string> FindPrizeWheelErrors()
    {
        var wheels = PrizeWheelFeature.Config.Value.SpinDataList;
        if (
            wheels.Count > 0
            && CurrentGame.Balance.BalanceRewardedAdConfig.ConfigItemList.Any(days => days.JackpotSpinAdCap + 1 != wheels.Count)
        )
            yield return "The prize wheel needs one wheel for each ad spin and a golden one";
        if (wheels.Any(wheel => wheel.ItemDataList.Count != PrizeWheelHandler.SliceCount))
            yield return $"Every prize wheel has {PrizeWheelHandler.SliceCount} prizes";
    }
}
