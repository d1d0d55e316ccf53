namespace VevazAzovaz.TimedFeatures;

// A spin is paid and used up in one step, when the player presses stop.
public sealed partial class DailyJackpotHandler
{
    public const string Trigger = "daily_jackpot";

    /// <summary>The prize's name in analytics.</summary>
    public static string GetName(DailyJackpotItemData prize) =>
        prize switch
        {
            { BoosterID: >= 1 } => $"booster_{prize.BoosterID}",
            { JackpotLevel: >= 1 } => $"jackpot_{prize.JackpotLevel}",
            { SpawnerSetID: > 0, SpawnerLevelID: > 0 } => $"spawner_{prize.SpawnerSetID}_{prize.SpawnerLevelID}",
            { EnergyAmount: >= 1 } => $"energy_{prize.EnergyAmount}",
            { GemAmount: >= 1 } => $"gem_{prize.GemAmount}",
            _ => "",
        };

    /// <param name="isOfYesterday">The spin began before midnight, so it takes nothing from the new day.</param>
    public void CompleteSpin(SpinOffer spin, DailyJackpotItemData prize, bool isOfYesterday)
    {
        User.LastFreeSpinCompletedMs = DateUtils.CurrentLocalMillisecond();
        if (!isOfYesterday)
            User.DailyJackpotSpinLevel = spin.Level + 1;
        Pay(prize);
        GetMasterFeatureHandler().Tell<ITaskProgressHandler>(nameof(ITaskProgressHandler.SpinJackpot), feature => feature.SpinJackpot());
        EventBusRaiser.SaveBoard();
        EventBus<FirebaseEvent.JackpotEnter>.Raise(new(GetName(prize), spin.Level, Live.Player!));
        if (spin.IsGolden && !isOfYesterday)
            EventBus<MetaEvent.DisappearJackpotButton>.Raise(new());
    }

    private static void Pay(DailyJackpotItemData prize)
    {
        bool isJackpot = prize.JackpotLevel > 0;
        string trigger = isJackpot ? $"{Trigger}_jackpot_{prize.JackpotLevel}" : Trigger;
        foreach (var reward in RewardsShowAreaRaiser.Convert(prize))
        {
            switch (reward)
            {
                case CurrencyEpisodeReward { Id: (int)CollectableType.Gem } gems:
                    User.ChangeGem(gems.Quantity, false, false);
                    EventBusRaiser.FirebaseGemGet(Live.Player!, gems.Quantity, trigger);
                    break;
                case CurrencyEpisodeReward energy:
                    User.ChangeEnergy(energy.Quantity, false, false);
                    EventBus<FirebaseEvent.EnergyGet>.Raise(new(Live.Player!, energy.Quantity, trigger));
                    break;
                case GameplayBoosterEpisodeReward booster:
                    User.ChangeBooster(booster.Id, booster.Quantity, trigger, false);
                    break;
                case ItemEpisodeReward item:
                    User.ChangeActiveRewards(item.Id, item.Level, item.Quantity, isJackpot ? "" : trigger);
                    break;
            }
        }
    }
}
