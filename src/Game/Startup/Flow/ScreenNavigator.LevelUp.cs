namespace RibbonRoom;

// A level-up is celebrated in the rewards show and collected at home; on an event board its rewards fly where the player is.
public sealed partial class ScreenNavigator : IEventReceiver<TaskEvent.LevelUpDismissed>
{
    private InputHold? _levelUpHold;

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        if (Board.IsEventBoard)
            ProcessEventLevelUp();
        else if (Cameras.IsGameplayCameraActive())
            GoHome(levelUp: true);
    }

    public void ShowLevelUp(LevelUpRewardHandleData levelUp)
    {
        using var hold = _levelUpHold;
        RewardsShowAreaRaiser.RaiseLevelUp(levelUp, PlayFanfare);
    }

    /// <summary>A task has filled the level: the player watches until the chest is there.</summary>
    public void HoldUntilLevelUp() => ScreenInput.Hold(ref _levelUpHold, this);

    private static void PlayFanfare()
    {
        SoundRaiser.Raise(SoundController.Sounds.LevelEnd);
        SoundRaiser.Raise(SoundController.Sounds.LevelEndLoop);
    }

    /// <summary>Shows the home screen with the level-up that was open when the game closed.</summary>
    private async Task OpenWaitingLevelUpPopup(bool isAppOpen)
    {
        await ShowHome(CameraDelay, isAppOpen);
        var user = Board.BoardEntity.User;
        if (user.TempLevelUpPopupInfo is not { Set: true, TempLevelUpReward: { } reward } info)
            return;

        EventBus<BoardEvent.TutorialLevelUpEvent>.Raise(new());
        RewardsShowAreaRaiser.RaiseLevelUp(
            new LevelUpRewardHandleData
            {
                LevelUpReward = reward,
                BoardController = Board,
                UserEntity = user,
                EnergyReward = reward.MaxEnergyCount,
                CoinReward = reward.MaxCoinCount,
                GemReward = reward.MaxGemCount,
                ExtraXp = info.ExtraXp,
                RegularRewardsGained = info.RegularRewardsGained,
                NewLevelData = info.NewLevelData!,
            },
            additionalStartAction: null
        );
        EventBusRaiser.SaveBoard();
        await Async.NextFrame(Life);
    }

    private static void ProcessEventLevelUp()
    {
        var master = MasterController.Instance;
        var waiting = master.WaitingLevelUpDismissEvent;
        if (waiting is not { NewLevelData: not null, LevelUpReward: { } reward })
            return;

        var board = Board.BoardData;
        var rewards = new List<RewardData>();
        foreach (var item in reward.Rewards)
            rewards.Add(RewardData.GetItemRewardData(board, item.ItemSet, item.ItemLevel, item.Amount, last: item == reward.Rewards[^1]));
        foreach (var booster in reward.Boosters)
        {
            var isLast = reward.Rewards is [] && booster == reward.Boosters[^1];
            rewards.Add(RewardData.GetBoosterRewardData(booster.ID, booster.Amount, isLast));
        }
        AddCurrency(board.GemSetID, waiting.GemReward);
        AddCurrency(board.EnergySetID, waiting.EnergyReward);
        AddCurrency(board.CoinSetID, waiting.CoinReward);
        if (reward.UnlimitedEnergyLevel > 0)
            rewards.Add(new RewardData(unlimitedEnergy: true));

        master.ClearWaitingNewLevelData();
        master.MasterAnimationController.InitializeRewardAnimations(
            new()
            {
                rewardDataList = rewards,
                singleRunTimeData = new() { levelUp = true, isEvent = true },
            }
        );

        void AddCurrency(int setID, int amount)
        {
            if (amount > 0)
                rewards.Add(RewardData.GetCollectableRewardData(board, setID, amount, rewards is []));
        }
    }
}
