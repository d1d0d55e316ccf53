public sealed partial class DebugOptions
{
    private const string PrizeWheelMenuGroup = "17-DailyJackpotRewards";

    /// <summary>The index of the spin among the spins of its day, from 0.</summary>
    [Option(PrizeWheelMenuGroup)]
    public int SpinLevel { get; set; }

    [Option(PrizeWheelMenuGroup)]
    public int RewardIndex { get; set; }

    [Option(PrizeWheelMenuGroup)]
    public void SetDailyJackpotRewards() => PrizeWheelCheats.ArrangeSpin(SpinLevel, RewardIndex);

    [Option(PrizeWheelMenuGroup)]
    public void LogDailyJackpotRewards() => PrizeWheelCheats.LogPrizes();

    [Option(PrizeWheelMenuGroup)]
    public void ResetDailyJackpotCount() => PrizeWheelCheats.ResetSpins();
}
