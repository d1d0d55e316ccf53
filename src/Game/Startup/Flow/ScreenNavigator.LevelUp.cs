namespace RibbonRoom;

// A level-up is celebrated in the rewards show and collected at home; on an event board its rewards fly where the player is.
public sealed partial class ScreenNavigator : IEventReceiver<TaskEvent.LevelUpDismissed>
{
    private InputBlock? _levelUpHold;

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        if (Board.IsEventBoard)
            GoOnAfterLevelUp();
        else if (CurrentGame.IsBoardShown)
            GoHome(levelUp: true);
    }

    public void ShowLevelUp(LevelChest chest, bool withFanfare = true)
    {
        using var hold = _levelUpHold;
        RewardsShowAreaRaiser.RaiseLevelUp(chest, withFanfare ? PlayFanfare : null);
    }

    /// <summary>A task has filled the level: the player watches until the chest is there.</summary>
    public void HoldUntilLevelUp() => ScreenInput.Hold(ref _levelUpHold, this);

    /// <summary>The chest has been seen: what it held flies. At home the icons then have their turn, with the new level first.</summary>
    public void GoOnAfterLevelUp()
    {
        var master = MasterController.Instance;
        var isSeen = Board.IsEventBoard || !Board.BoardEntity.User.TempLevelUpPopupInfo.Set;
        if (isSeen && master.WaitingChest is { } chest)
        {
            master.WaitingChest = null;
            var payment = new GrantedRewards(chest.Reward.Read(Board.BoardData));
            // What runs already waits for what lands.
            if (payment.Prizes.Any(prize => prize.Kind == GameRewardType.UnlimitedEnergy))
                master.HoldUnlimitedEnergy();
            payment.Fly(chest.IsEvent ? null : () => ShowIcons(FeatureIconType.CROWN), letsPlay: true);
            return;
        }

        TutorialController.Instance.EndLevelUp();
        ShowIcons(FeatureIconType.SAFE);

        static void ShowIcons(FeatureIconType first) => CurrentGame.Home?.Node.Get<MetaFeatureButtonsController>()!.Show(first).Forget();
    }

    private static void PlayFanfare()
    {
        SoundRaiser.Raise(SoundController.Sounds.LevelEnd);
        SoundRaiser.Raise(SoundController.Sounds.LevelEndLoop);
    }

    /// <summary>Shows the home screen with the level-up that was open when the game closed.</summary>
    private async Task OpenWaitingLevelUpPopup(bool isAppOpen)
    {
        await ShowHome(isAppOpen ? 0 : CameraDelay, isAppOpen);
        if (Board.BoardEntity.User.TempLevelUpPopupInfo is not { Set: true, TempLevelUpReward: { } reward } info)
            return;

        EventBus<BoardEvent.TutorialLevelUpEvent>.Raise(new());
        ShowLevelUp(new(reward, info.NewLevelData, IsEvent: false), withFanfare: false);
        EventBusRaiser.SaveBoard();
        await Async.NextFrame(Life);
    }
}
