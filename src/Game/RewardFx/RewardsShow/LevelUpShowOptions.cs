namespace RibbonRoom;

/// <summary>The chest of a completed level on its way from there until what it held has flown. It was drawn and its currencies paid with the level.</summary>
public sealed record LevelUpChest(LevelUpReward Reward, LevelItem? NextLevel, bool IsFromEventBoard);

/// <summary>The show of a completed level. When the player has tapped it away, her level rises.</summary>
public sealed record LevelUpShowOptions(LevelUpChest Chest) : RewardsShowOptions
{
    private static BoardController Board => CurrentGame.ShownBoard!;

    private static UserEntity User => CurrentGame.Player!.User;

    public int CompletedLevel { get; } = Board.EventEntity?.Step ?? User.Level;

    /// <summary>The last level of an event's board has no number.</summary>
    public bool IsGrandPrize { get; } = Board.EventEntity is { IsAllLevelsCompleted: true };

    /// <summary>The badge of an event's level.</summary>
    public Sprite? LevelBadge => IsGrandPrize ? Sprite.Get("trophy") : Board.BoardData.BoardConfigurableUIData?.ProgressIconStar;

    public string Headline => IsGrandPrize ? Board.BoardData.EventData!.GetText("key_grand_prize") : Localizer.GetText("key_level_up");

    public string Subtitle => Board.BoardData.EventData?.GetText("key_event_name") ?? Localizer.GetText("key_rewards");

    /// <summary>After an event's last level all energy is the player's own.</summary>
    private BoardData RewardBoardData => IsGrandPrize ? CurrentGame.MainBoardData : Board.BoardData;

    public override RewardsShowBase CreateShow(RewardsShowPopup view, RewardsShowRequest request) =>
        new LevelUpRewardsShow(view, request, this);

    /// <summary>In the first balance group energy always has the second slot and a booster the third; elsewhere energy leads.</summary>
    public List<RewardEntry> GetRewards()
    {
        List<RewardEntry> rewards = [.. Chest.Reward.GetValidEntries(RewardBoardData).OrderBy(GetDisplayOrder)];
        if (Chest.IsFromEventBoard || BalanceConfig.GetBalanceGroup() != 0)
            return rewards;
        bool isEnergyFirst = rewards.Count >= 2 && GetDisplayOrder(rewards[0]) == 0;
        if (isEnergyFirst)
            MoveReward(rewards, 0, 1);
        int boosterIndex = rewards.FindIndex(reward => reward.Kind == GameRewardType.Booster);
        if (boosterIndex > 2)
            MoveReward(rewards, boosterIndex, 2);
        return rewards;
    }

    private static void MoveReward(List<RewardEntry> rewards, int oldIndex, int newIndex)
    {
        var reward = rewards[oldIndex];
        rewards.RemoveAt(oldIndex);
        rewards.Insert(newIndex, reward);
    }

    public void OnShowDismissed()
    {
        SoundEffects.PlayButtonPress();
        var master = MasterController.Instance!;
        if (master.PendingLevelUpChest is null)
        {
            MarkChestCurrenciesInFlight(master.CurrencyCounters);
            master.PendingLevelUpChest = Chest;
        }

        EventBus<CanvasEvents.LevelUpPopupClosed>.Raise(new(Chest));
        EventBusRaiser.SaveBoard();
        CurrentGame.SoundController?.StopJingle();
    }

    private static int GetDisplayOrder(RewardEntry prize) =>
        prize.Kind switch
        {
            GameRewardType.Collectable => CounterCurrency.FindByItemSetId(prize.Id)?.Currency switch
            {
                CollectableType.Coin => 1,
                CollectableType.Gem => 2,
                _ => 0,
            },
            GameRewardType.Booster => 3,
            GameRewardType.Item => 4,
            _ => 5,
        };

    /// <summary>The counters started this run with the chest's currencies in them; they hand them back to receive them in flight.</summary>
    private void MarkChestCurrenciesInFlight(CurrencyCounters counters)
    {
        counters.AddChangeInFlight(CounterCurrency.FindByItemSetId(RewardBoardData.EnergySetID)!.Value, Chest.Reward.MaxEnergyCount);
        counters.AddChangeInFlight(CollectableType.Coin, Chest.Reward.MaxCoinCount);
        counters.AddChangeInFlight(CollectableType.Gem, Chest.Reward.MaxGemCount);
    }
}
