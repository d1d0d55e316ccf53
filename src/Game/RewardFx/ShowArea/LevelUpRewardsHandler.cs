namespace RibbonRoom;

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
        EventBusRaiser.SaveBoard();
    }

    private BoardData BoardData => _data.BoardController.BoardData;

    /// <summary>After an event's last level all energy is the player's own.</summary>
    private BoardData RewardBoard => _data.BoardController.EventEntity is { IsAllLevelsCompleted: true } ? Live.MainBoard : BoardData;

    /// <summary>In the first balance group energy always has the second slot and a booster the third; elsewhere energy leads.</summary>
    public List<Prize> GetPrizes()
    {
        List<Prize> prizes = [.. _data.LevelUpReward.Read(RewardBoard).OrderBy(PlaceOf)];
        if (_data.IsEvent || BalanceConfig.GetBalanceGroup() != 0)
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

    public AnimationInfo GetAnimationInfo() => new(MainAnimationType.LevelUpChest, HeaderAnimationType.Blue, 0, DescribeLevel());

    public AnimMiddleActionReturn OnTapToContinue()
    {
        SoundRaiser.RaiseButtonPress();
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
        EventBusRaiser.SaveBoard();
        Live.Sound?.StopJingle();
        return default;
    }

    private static int PlaceOf(Prize prize) =>
        prize.Kind switch
        {
            GameRewardType.Collectable => Pocket.Of(prize.Id)?.Currency switch
            {
                CollectableType.Coin => 1,
                CollectableType.Gem => 2,
                _ => 0,
            },
            GameRewardType.Booster => 3,
            GameRewardType.Item => 4,
            _ => 5,
        };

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
        master.TopCollectableController.Expect(Pocket.Of(RewardBoard.EnergySetID)!.Value, _data.EnergyReward);
        master.TopCollectableController.Expect(CollectableType.Coin, _data.CoinReward);
        master.TopCollectableController.Expect(CollectableType.Gem, _data.GemReward);
    }
}
