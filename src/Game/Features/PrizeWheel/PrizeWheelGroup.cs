public sealed partial class DebugOptions
{
    /// <summary>
    /// The shared group name keeps these options together.
    /// </summary>
    private const string DailyJackpotRewards = "17-DailyJackpotRewards";

    /// <summary>Counted from 0, as the prizes are.</summary>
    [Option(DailyJackpotRewards)]
    public int SpinLevel { get; set; }

    /// <summary>
    /// Position of the prize within the wheel that SpinLevel selects.
    /// </summary>
    [Option(DailyJackpotRewards)]
    public int RewardIndex { get; set; }

    /// <summary>
    /// Uses both properties as they stand when called; left untouched, they pick spin 0, prize 0.
    /// </summary>
    [Option(DailyJackpotRewards)]
    public void SetDailyJackpotRewards() => PrizeWheelCheats.ArrangeSpin(SpinLevel, RewardIndex);

    [Option(DailyJackpotRewards)]
    public void LogDailyJackpotRewards() => PrizeWheelCheats.LogPrizes();

    [Option(DailyJackpotRewards)]
    public void ResetDailyJackpotCount() => PrizeWheelCheats.ResetSpins();
}
