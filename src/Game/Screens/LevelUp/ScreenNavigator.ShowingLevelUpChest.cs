namespace RibbonRoom;

// Shows that the player has completed a level, and the rewards for it.
public sealed partial class ScreenNavigator : IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>
{
    private InputBlock? _levelUpInputBlock;

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        if (BoardController.IsEventBoard)
            FlyPendingLevelUpRewardsThenAnimateIcons();
        else if (CurrentGame.IsBoardShown)
            GoHome(isLevelingUp: true);
    }

    public void ShowLevelUp(LevelUpChest chest, bool withFanfare = true)
    {
        using var inputBlock = _levelUpInputBlock;
        RewardPresentationOpener.OpenLevelUpPresentation(chest, withFanfare ? PlayFanfare : null);
    }

    /// <summary>Blocks the input after the player has completed the last task of a level, until the level's chest appears.</summary>
    public void BlockInputUntilLevelUp() => InputBlocker.Block(ref _levelUpInputBlock, this);

    /// <summary>Lets the rewards from the level-up chest fly to their counters, if the player has just closed a chest.</summary>
    public void FlyPendingLevelUpRewardsThenAnimateIcons()
    {
        if (CurrentGame.PendingLevelUpRewards.TakeClosedChest() is not { } chest)
        {
            AnimateHomeIcons(AnimatedHomeIconType.SAFE);
            return;
        }
        Action? animateIcons = chest.IsFromEventBoard ? null : () => AnimateHomeIcons(AnimatedHomeIconType.CROWN);
        FlyChestRewardsToCounters(chest, onLanded: animateIcons);
    }

    private void FlyChestRewardsToCounters(LevelUpChest chest, Action? onLanded)
    {
        var rewards = new GrantedRewards(chest.ChestContents.GetValidRewards(BoardController.BoardData));
        // Pauses the unlimited energy that the player already has, until the additional unlimited energy from the chest has landed.
        if (rewards.Rewards.Any(reward => reward.Kind == RewardKind.UnlimitedEnergy))
            CurrentGame.EnergyRefill.PauseUnlimitedEnergy();
        rewards.FlyToCounters(onLanded, allowsPlayerInput: true);
    }

    private static void AnimateHomeIcons(AnimatedHomeIconType firstIcon) =>
        CurrentGame.HomeUI?.Node.GetComponent<ReturnToHomeScreenSequence>()!.PlayIconAnimationsThenOpenPopups(firstIcon).FireAndForget();

    private static void PlayFanfare()
    {
        SoundEffects.Play(SoundController.Sounds.LevelEnd);
        SoundEffects.Play(SoundController.Sounds.LevelEndLoop);
    }

    /// <summary>If the player was being shown a level-up when the game was closed, shows it again.</summary>
    private async Task ShowHomeWithPendingLevelUp(bool isGameStart)
    {
        await ShowHome(isGameStart ? 0 : ScreenChangeDelaySeconds, isGameStart);
        if (BoardController.PlayerSave.User.FindPendingChest() is not { } chest)
            return;

        EventBus<BoardEvents.LevelUpPopupOpening>.Raise(new());
        ShowLevelUp(chest, withFanfare: false);
        EventRaiser.RequestPlayerDataSave();
        await Async.WaitForNextFrame(DestroyToken);
    }
}
