namespace RibbonRoom;

/// <summary>The chest of a completed level on its way from there until what it held has flown. It was drawn and its currencies paid with the level.</summary>
public sealed record LevelChest(LevelUpReward Reward, LevelItem? NextLevel, bool IsEvent);

/// <summary>The show of a completed level. When the player has tapped it away, her level rises.</summary>
public sealed record LevelUpShowOptions(LevelChest Chest) : RewardsShowOptions
{
    private static BoardController Board => CurrentGame.ShownBoard!;

    private static UserEntity User => CurrentGame.Player!.User;

    public int CompletedLevel { get; } = Board.EventEntity?.Step ?? User.Level;

    /// <summary>The last level of an event's board has no number.</summary>
    public bool IsGrandPrize { get; } = Board.EventEntity is { IsAllLevelsCompleted: true };

    /// <summary>The badge of an event's level.</summary>
    public Sprite? Star => IsGrandPrize ? Sprite.Get("trophy") : Board.BoardData.BoardConfigurableUIData?.ProgressIconStar;

    public string Headline => IsGrandPrize ? Board.BoardData.EventData!.Text("key_grand_prize") : Localizer.Text("key_level_up");

    public string Subtitle => Board.BoardData.EventData?.Text("key_event_name") ?? Localizer.Text("key_rewards");

    /// <summary>After an event's last level all energy is the player's own.</summary>
    private BoardData RewardBoard => IsGrandPrize ? CurrentGame.MainBoard : Board.BoardData;

    public override MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaPopup view, ShowRequest request) =>
        new LevelUpAnimationBehavior(view, request, this);

    /// <summary>In the first balance group energy always has the second slot and a booster the third; elsewhere energy leads.</summary>
    public List<RewardEntry> GetPrizes()
    {
        List<RewardEntry> prizes = [.. Chest.Reward.Read(RewardBoard).OrderBy(PlaceOf)];
        if (Chest.IsEvent || BalanceConfig.GetBalanceGroup() != 0)
            return prizes;
        if (prizes is [{ Kind: GameRewardType.Collectable } energy, _, ..] && PlaceOf(energy) == 0)
            (prizes[0], prizes[1]) = (prizes[1], energy);
        if (prizes.FindIndex(prize => prize.Kind == GameRewardType.Booster) is > 2 and var booster)
        {
            prizes.Insert(2, prizes[booster]);
            prizes.RemoveAt(booster + 1);
        }
        return prizes;
    }

    public void Dismiss()
    {
        SoundRaiser.RaiseButtonPress();
        var master = MasterController.Instance!;
        if (master.WaitingChest is null)
            PrepareFlightAfterRestart(master.TopCollectableController);
        master.WaitingChest ??= Chest;

        EventBus<CanvasEvent.DismissLevelUpPopup>.Raise(new(Chest));
        EventBusRaiser.SaveBoard();
        CurrentGame.Sound?.StopJingle();
    }

    private static int PlaceOf(RewardEntry prize) =>
        prize.Kind switch
        {
            GameRewardType.Collectable => CounterCurrency.Of(prize.Id)?.Currency switch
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
    private void PrepareFlightAfterRestart(TopCollectableController counters)
    {
        counters.Expect(CounterCurrency.Of(RewardBoard.EnergySetID)!.Value, Chest.Reward.MaxEnergyCount);
        counters.Expect(CollectableType.Coin, Chest.Reward.MaxCoinCount);
        counters.Expect(CollectableType.Gem, Chest.Reward.MaxGemCount);
    }
}
