public sealed partial class DebugOptions
{
    private const string PrizeWheelGroup = "17-DailyJackpotRewards";

    /// <summary>The number of the spin within its day, from 0.</summary>
    [Option(PrizeWheelGroup)]
    public int SpinLevel { get; set; }

    [Option(PrizeWheelGroup)]
    public int RewardIndex { get; set; }

    [Option(PrizeWheelGroup)]
    public void SetDailyJackpotRewards() => PrizeWheelCheats.ArrangeSpin(SpinLevel, RewardIndex);

    [Option(PrizeWheelGroup)]
    public void LogDailyJackpotRewards() => PrizeWheelCheats.LogPrizes();

    [Option(PrizeWheelGroup)]
    public void ResetDailyJackpotCount() => PrizeWheelCheats.ResetSpins();
}
