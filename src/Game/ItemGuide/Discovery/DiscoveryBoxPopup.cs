namespace RibbonRoom;

/// <summary>Shows how far off the next discovery box is and what it holds, or hands over the one just earned.</summary>
public sealed class DiscoveryBoxPopup : BasePopup
{
    public ProgressBar ProgressBar = null!;
    public Label PlayText = null!,
        DescriptionText = null!;
    public Picture UnlockedSpawnerImage = null!,
        BoxImage = null!;

    private DiscoveryStage _stage = null!;
    private bool _isBoxEarned,
        _isOpenedByPlayer;

    public override string GetReportedName() => "newitembox";

    public void Initialize(bool isBoxEarned = false, bool isIntroduction = false)
    {
        var boardEntity = CurrentGame.Player!;
        (_isBoxEarned, _isOpenedByPlayer) = (isBoxEarned, !isBoxEarned && !isIntroduction);
        var level = boardEntity.User.Level;
        if ((isBoxEarned ? DiscoveryStage.FindStageReachedByLevel(level) : DiscoveryStage.FindStageAfterLevel(level)) is not { } stage)
        {
            Close();
            return;
        }

        _stage = stage;
        var done = level - stage.StartLevel;
        PlayText.Text = Localizer.GetText(_isOpenedByPlayer ? "key_play" : "key_continue");
        DescriptionText.Text = Localizer.GetText(
            isBoxEarned ? "key_feature_discoverybox_earned"
                : stage.LevelCount - done == 1 ? "key_feature_discoverybox_description_single"
                : "key_feature_discoverybox_description",
            isBoxEarned ? stage.LevelCount : stage.LevelCount - done
        );
        UnlockedSpawnerImage.Sprite = stage.FindUnlockedSpawner()?.Image ?? UnlockedSpawnerImage.Sprite;
        BoxImage.Sprite = CurrentGame.MainBoardData.GetExactItemData(stage.Box)?.Image ?? BoxImage.Sprite;
        ProgressBar.Initialize(stage.LevelCount, _isOpenedByPlayer ? done : Math.Max(0, done - 1));
        ProgressBar.SetText(done, stage.LevelCount);
        if (!_isOpenedByPlayer)
            AnimateProgress(done).FireAndForget();
    }

    /// <summary>However the popup of an earned box closes, the box is seen flying to the player's rewards.</summary>
    public override void OnCloseClicked()
    {
        Close();
        if (_isBoxEarned)
            new GrantedRewards(RewardEntry.CreateItem(_stage.Box, 1)).FlyToCounters(
                SceneController.Instance!.ScreenNavigator.FinishLevelUp,
                allowsPlayerInput: true
            );
    }

    public void OnPlayButtonClicked()
    {
        if (!_isOpenedByPlayer)
        {
            OnCloseClicked();
            return;
        }
        Close();
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
    }

    private async Task AnimateProgress(int completedLevels)
    {
        await WaitUntilOpeningAnimationFinished();
        await ProgressBar.AnimateToValueAndWait(completedLevels);
        DestroyToken.ThrowIfCancellationRequested();
        if (!_isBoxEarned)
            return;
        _ = AnimationLoop.Named("Punch").StartAnimation(BoxImage.Node);
        Effects.Play("GiftBurst", BoxImage.Node.WorldPosition);
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
    }
}
