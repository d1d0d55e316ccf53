namespace RibbonRoom;

// A prize is paid and its spin used up in one step, when the player presses stop. Until then a spin that has cost something is owed.
public sealed partial class PrizeWheelHandler
{
    public const string Trigger = "daily_jackpot";

    /// <summary>One thing, or all that a jackpot holds.</summary>
    public List<RewardEntry> PrizesOf(PrizeWheelItemData slice) =>
        slice.IsJackpot()
            ? BalanceJackpotConfig.JackpotHitLevels.Find(hit => hit.Level == slice.JackpotLevel).Read()
            : [.. slice.Read().Take(1)];

    /// <summary>A clip was watched for this spin.</summary>
    public void Owe(SpinOffer spin)
    {
        User.PaidSpins.Add(new(spin.Level, DateUtils.CurrentMillisecond()));
        SaveBoard();
    }

    /// <summary>The golden spin was bought.</summary>
    public static void OweGolden(long time) => User.PaidSpins.Add(new(GoldenLevel, time, IsGolden: true));

    /// <param name="isOfYesterday">The spin began before midnight, so it takes nothing from the new day.</param>
    public GrantedRewards CompleteSpin(SpinOffer spin, PrizeWheelItemData prize, bool isOfYesterday)
    {
        if (User.PaidSpins.Find(owed => WheelOf(owed) == spin.Level) is { } paid)
        {
            User.PaidSpins.Remove(paid);
            isOfYesterday |= DateUtils.ReturnDaysSinceTimeParallel(paid.Time) != 0;
        }

        User.LastFreeSpinCompletedMs = DateUtils.CurrentLocalMillisecond();
        if (!isOfYesterday)
            User.DailyJackpotSpinLevel = spin.Level + 1;
        if (spin.IsGolden && !isOfYesterday)
            User.AllDailyJackpotCompleted = true;
        // It tells of the purse into which the prize comes.
        EventBus<ReportEvent.PrizeWheelEnter>.Raise(new(prize.GetName(), spin.Level, CurrentGame.Player!));
        var payment = PrizesOf(prize).Pay(prize.IsJackpot() ? $"{Trigger}_jackpot_{prize.JackpotLevel}" : Trigger);
        CurrentGame.Features!.Tell<ITaskProgressHandler>(nameof(ITaskProgressHandler.SpinJackpot), feature => feature.SpinJackpot());
        return payment;
    }
}
