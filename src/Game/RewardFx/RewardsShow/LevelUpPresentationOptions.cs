namespace RibbonRoom;

/// <summary>
/// The options of the reward presentation for a completed level. When the player closes the presentation, the new level starts.
/// </summary>
public sealed record LevelUpPresentationOptions(LevelUpChest Chest) : RewardPresentationOptions
{
    private const int DisplayOrderOfEnergyReward = 0;

    private static BoardController Board => CurrentGame.ShownBoard!;

    private static UserEntity User => CurrentGame.Player!.User;

    public int CompletedPlayerOrEventLevel { get; } = Board.SavedBoard.Level;

    /// <summary>True after the last level of an event board, which is shown without a number.</summary>
    public bool IsFinalEventLevel { get; } = Board.EventEntity is { IsAllLevelsCompleted: true };

    /// <summary>The badge of the event's level.</summary>
    public Sprite? EventLevelBadge => IsFinalEventLevel ? Sprite.Get("trophy") : Board.BoardData.BoardConfigurableUIData?.ProgressIconStar;

    public string Headline => IsFinalEventLevel ? Board.BoardData.EventData!.GetText("key_grand_prize") : Localizer.GetText("key_level_up");

    public string Subtitle => Board.BoardData.EventData?.GetText("key_event_name") ?? Localizer.GetText("key_rewards");

    /// <summary>After an event's last level, the player gets normal energy instead of the event's own energy.</summary>
    private BoardData BoardDataForRewards => IsFinalEventLevel ? CurrentGame.MainBoardData : Board.BoardData;

    public override RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
        new LevelUpRewardPresentation(view, request, this);

    /// <summary>Returns the rewards in display order.</summary>
    public List<RewardEntry> GetRewardsInDisplayOrder()
    {
        List<RewardEntry> rewards = [.. Chest.ChestContents.GetValidRewards(BoardDataForRewards).OrderBy(GetDisplayOrder)];
        bool isOrderedOnlyByKind = Chest.IsFromEventBoard || BalanceConfig.GetBalanceTestGroupNumber() != 0;
        if (isOrderedOnlyByKind)
            return rewards;
        bool isEnergyFirst = rewards.Count >= 2 && GetDisplayOrder(rewards[0]) == DisplayOrderOfEnergyReward;
        if (isEnergyFirst)
            MoveReward(rewards, oldIndex: 0, newIndex: 1);
        int boosterIndex = rewards.FindIndex(reward => reward.Kind == RewardKind.Booster);
        if (boosterIndex > 2)
            MoveReward(rewards, boosterIndex, newIndex: 2);
        return rewards;
    }

    private static void MoveReward(List<RewardEntry> rewards, int oldIndex, int newIndex)
    {
        var reward = rewards[oldIndex];
        rewards.RemoveAt(oldIndex);
        rewards.Insert(newIndex, reward);
    }

    public void OnPresentationClosed()
    {
        Log.RunAndLogErrors(SoundEffects.PlaySoundOfButtonPress);
        Log.RunAndLogErrors(SubtractChestCurrenciesFromCounters);
        CurrentGame.PendingLevelUpRewards.OnChestClosed(Chest);
        Log.RunAndLogErrors(() => CurrentGame.LevelUpController?.OnLevelUpPopupClosed(Chest));
        EventRaiser.RequestPlayerDataSave();
        CurrentGame.SoundController?.StopJingle();
    }

    private static int GetDisplayOrder(RewardEntry reward) =>
        reward.Kind switch
        {
            RewardKind.Collectable => CurrencyKind.FindById(reward.Id)?.CollectableType switch
            {
                CollectableType.Coin => 1,
                CollectableType.Gem => 2,
                _ => DisplayOrderOfEnergyReward,
            },
            RewardKind.Booster => 3,
            RewardKind.Item => 4,
            _ => 5,
        };

    /// <summary>
    /// Makes sure that the counters don't include the chest's currencies before the rewards land. If the game was restarted since the level
    /// was completed, they do.
    /// </summary>
    private void SubtractChestCurrenciesFromCounters()
    {
        var counters = CurrentGame.CurrencyCounters!;
        counters.EnsureInFlightGain(CurrencyKind.FindById(BoardDataForRewards.EnergySetID)!.Value, Chest.ChestContents.MaxEnergyCount);
        counters.EnsureInFlightGain(CollectableType.Coin, Chest.ChestContents.MaxCoinCount);
        counters.EnsureInFlightGain(CollectableType.Gem, Chest.ChestContents.MaxGemCount);
    }
}
