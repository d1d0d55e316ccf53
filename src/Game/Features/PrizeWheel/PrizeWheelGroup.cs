public sealed partial class DPOptions
{
    private const string DailyJackpotRewards = "17-DailyJackpotRewards";

    /// <summary>Counted from 0, as the prizes are.</summary>
    [Option(DailyJackpotRewards)]
    public int SpinLevel { get; set; }

    [Option(DailyJackpotRewards)]
    public int RewardIndex { get; set; }

    [Option(DailyJackpotRewards)]
    public void SetDailyJackpotRewards() => Raise(new DpDebuggerEvent.SetDailyJackpotReward(SpinLevel, RewardIndex));

    [Option(DailyJackpotRewards)]
    public void LogDailyJackpotRewards() => Raise(new DpDebuggerEvent.LogDailyJackpotRewards());

    [Option(DailyJackpotRewards)]
    public void ResetDailyJackpotCount() => Raise(new DpDebuggerEvent.ResetDailyJackpotCount());
}

public static partial class DpDebuggerEvent
{
    public record struct SetDailyJackpotReward(int SpinLevel, int RewardIndex) : IEvent;

    public record struct LogDailyJackpotRewards : IEvent;

    public record struct ResetDailyJackpotCount : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.SetDailyJackpotReward>,
        IEventReceiver<DpDebuggerEvent.LogDailyJackpotRewards>,
        IEventReceiver<DpDebuggerEvent.ResetDailyJackpotCount>
{
    public void OnEvent(DpDebuggerEvent.SetDailyJackpotReward e) => PrizeWheelCheats.ArrangeSpin(e.SpinLevel, e.RewardIndex);

    public void OnEvent(DpDebuggerEvent.LogDailyJackpotRewards e) => PrizeWheelCheats.LogPrizes();

    public void OnEvent(DpDebuggerEvent.ResetDailyJackpotCount e) => PrizeWheelCheats.ResetSpins();
}
