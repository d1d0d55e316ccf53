namespace VevazAzovaz.RewardFx;

/// <summary>A completed level as its show needs it; the amounts are the ones already drawn and paid.</summary>
public record struct LevelUpRewardHandleData(
    LevelUpReward LevelUpReward,
    BoardController BoardController,
    UserEntity UserEntity,
    int EnergyReward,
    int CoinReward,
    int GemReward,
    int ExtraXp,
    List<RegularReward>? RegularRewardsGained,
    LevelItem NewLevelData,
    bool IsEvent
);

/// <summary>Fills the slots of the level-up chest and hands the level-up on when the player taps.</summary>
public sealed class LevelUpRewardsHandler
{
    private readonly LevelUpRewardHandleData _data;

    public LevelUpRewardsHandler(LevelUpRewardHandleData data)
    {
        _data = data;
        if (data.IsEvent || !data.UserEntity.TempLevelUpPopupInfo.PrePopup)
            return;
        data.UserEntity.TempLevelUpPopupInfo.PrePopup = false;
        EventBusRaiser.SaveBoard(0);
    }

    private BoardData BoardData => _data.BoardController.BoardData;

    private long UnlimitedEnergyMs => BoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(_data.LevelUpReward.UnlimitedEnergyLevel);

    /// <summary>The chest slot by slot. It has as many slots as it pays rewards.</summary>
    public List<Prize> GetEpisodeRewardData()
    {
        var chest = _data.LevelUpReward;
        List<Prize> slots = [];
        if (_data.CoinReward > 0)
            slots.Add(Prize.Currency(BoardData.CoinSetID, _data.CoinReward));
        if (_data.GemReward > 0)
            slots.Add(Prize.Currency(BoardData.GemSetID, _data.GemReward));
        slots.AddRange((chest.Boosters ?? []).Select(booster => Prize.Booster(booster.ID, booster.Amount)));
        slots.AddRange((chest.Rewards ?? []).Select(item => Prize.Item(item.ItemSet, item.ItemLevel, Math.Max(1, item.Amount))));
        if (UnlimitedEnergyMs > 0)
            slots.Add(Prize.UnlimitedEnergy(UnlimitedEnergyMs / 1000));

        // In the first balance group energy always has the second slot and a booster the third; elsewhere energy leads.
        bool fixedLayout = !_data.IsEvent && VeskModelBalanceConfig.GetBalanceGroup() == 0;
        if (_data.EnergyReward > 0)
            slots.Insert(fixedLayout ? Math.Min(1, slots.Count) : 0, Prize.Currency(BoardData.EnergySetID, _data.EnergyReward));
        if (fixedLayout && slots.FindIndex(slot => slot.Kind == GameRewardType.Booster) is > 2 and var booster)
        {
            slots.Insert(2, slots[booster]);
            slots.RemoveAt(booster + 1);
        }

        return slots;
    }

    public AnimationInfo GetAnimationInfo() => new(MainAnimationType.LevelUpChest, HeaderAnimationType.Blue, 0, DescribeLevel());

    public AnimMiddleActionReturn OnTapToContinue()
    {
        SoundHapticRaiser.RaiseButtonPress();
        var master = MasterController.Instance!;
        var dismissal = new CanvasEvent.DismissLevelUpPopup(
            _data.ExtraXp,
            _data.RegularRewardsGained,
            _data.NewLevelData,
            _data.LevelUpReward,
            _data.GemReward,
            _data.CoinReward,
            _data.EnergyReward,
            _data.IsEvent
        );
        if (master.WaitingLevelUpDismissEvent.NewLevelData is null)
            PrepareFlightAfterRestart(master, dismissal);

        EventBus<CanvasEvent.DismissLevelUpPopup>.Raise(dismissal);
        EventBusRaiser.SaveBoard(0);
        EventBus<SoundEvent.Stop>.Raise(new(StopSecondaryMusic: true));
        return default;
    }

    private LevelUpAnimationInfo DescribeLevel()
    {
        var info = new LevelUpAnimationInfo(_data.UserEntity.Level, Localizer.Text("key_level_up"), Localizer.Text("key_rewards"));
        if (_data.BoardController.EventEntity is not { } boardEvent)
            return info;
        var (look, isFinish) = (BoardData.EventData!, boardEvent.IsAllLevelsCompleted);
        return new(
            boardEvent.Step,
            isFinish ? look.Text("key_grand_prize") : info.LevelUpString,
            look.Text("key_event_name"),
            new(isFinish, isFinish ? Sprite.Get("trophy") : BoardData.BoardConfigurableUIData?.ProgressIconStar)
        );
    }

    /// <summary>The counters started this run with the chest's currencies in them; they hand them back to receive them in flight.</summary>
    private void PrepareFlightAfterRestart(MasterController master, CanvasEvent.DismissLevelUpPopup dismissal)
    {
        master.WaitingLevelUpDismissEvent = dismissal;
        master.TopCollectableController.Expect(Pocket.Of(BoardData.EnergySetID)!.Value, _data.EnergyReward);
        master.TopCollectableController.Expect(CollectableType.Coin, _data.CoinReward);
        master.TopCollectableController.Expect(CollectableType.Gem, _data.GemReward);
    }
}
