namespace VevazAzovaz.TimedFeatures;

// A prize is paid and its spin used up in one step, when the player presses stop. Until then a spin that has cost something is owed.
public sealed partial class DailyJackpotHandler
{
    public const string Trigger = "daily_jackpot";

    /// <summary>One thing, or all that a jackpot holds.</summary>
    public IEnumerable<IReward> RewardsOf(DailyJackpotItemData prize)
    {
        if (prize.GemAmount >= 1)
            return [Currency(CollectableType.Gem, prize.GemAmount)];
        if (prize.EnergyAmount >= 1)
            return [Currency(CollectableType.Energy, prize.EnergyAmount)];
        if (prize.BoosterID >= 1)
            return [new GameBoosterReward { Id = prize.BoosterID, Quantity = prize.BoosterAmount }];
        if (prize.SpawnerSetID >= 1)
            return [new GameItemReward { SetIDLevel = $"{prize.SpawnerSetID}_{prize.SpawnerLevelID}", Quantity = 1 }];
        if (BalanceJackpotConfig.JackpotHitLevels.Find(hit => hit.Level == prize.JackpotLevel) is not { } jackpot)
            return [];
        return
        [
            Currency(CollectableType.Gem, jackpot.GemReward),
            Currency(CollectableType.Energy, jackpot.EnergyReward),
            .. jackpot.BoosterRewards.Select(booster => new GameBoosterReward { Id = booster.ID, Quantity = booster.Amount }),
            .. jackpot.ItemRewards.Select(item => new GameItemReward { SetIDLevel = $"{item.Id}_{item.Level}", Quantity = item.Quantity }),
        ];

        static GameCollectableReward Currency(CollectableType kind, int amount) => new() { Id = (int)kind, Quantity = amount };
    }

    /// <summary>A clip was watched for this spin.</summary>
    public void Owe(SpinOffer spin)
    {
        User.PaidSpins.Add(new(spin.Level, DateUtils.CurrentMillisecond()));
        SaveBoard();
    }

    /// <summary>The golden spin was bought.</summary>
    public static void OweGolden(long time) => User.PaidSpins.Add(new(GoldenLevel, time, IsGolden: true));

    /// <param name="isOfYesterday">The spin began before midnight, so it takes nothing from the new day.</param>
    public Payment CompleteSpin(SpinOffer spin, DailyJackpotItemData prize, bool isOfYesterday)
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
        var payment = RewardsOf(prize)
            .Where(reward => reward.GetAmount() > 0)
            .Pay(prize.JackpotLevel > 0 ? $"{Trigger}_jackpot_{prize.JackpotLevel}" : Trigger);
        Live.Features!.Tell<ITaskProgressHandler>(nameof(ITaskProgressHandler.SpinJackpot), feature => feature.SpinJackpot());
        EventBus<FirebaseEvent.JackpotEnter>.Raise(new(prize.GetName(), spin.Level, Live.Player!));
        return payment;
    }
}
