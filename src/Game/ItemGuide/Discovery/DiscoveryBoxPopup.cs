namespace RibbonRoom;

/// <summary>Shows how far off the next discovery box is and what it holds, or hands over the one just earned.</summary>
public sealed class DiscoveryBoxPopup : BasePopup
{
    public ProgressBar ProgressBar = null!;
    public Label PlayText = null!,
        DescriptionText = null!;
    public Picture NextUnlockImage = null!,
        BoxImage = null!;

    private DiscoveryStage _stage = null!;
    private bool _levelUp,
        _isUserClick;

    public override string GetName() => "newitembox";

    public void Initialize(bool levelUp = false, bool firstShow = false)
    {
        var boardEntity = CurrentGame.Player!;
        (_levelUp, _isUserClick) = (levelUp, !levelUp && !firstShow);
        var level = boardEntity.User.Level;
        if ((levelUp ? DiscoveryStage.Reaching(level) : DiscoveryStage.After(level)) is not { } stage)
        {
            Close();
            return;
        }

        _stage = stage;
        var done = level - stage.From;
        PlayText.Text = Localizer.Text(_isUserClick ? "key_play" : "key_continue");
        DescriptionText.Text = Localizer.Text(
            levelUp ? "key_feature_discoverybox_earned"
                : stage.Length - done == 1 ? "key_feature_discoverybox_description_single"
                : "key_feature_discoverybox_description",
            levelUp ? stage.Length : stage.Length - done
        );
        NextUnlockImage.Sprite = stage.FindUnlockedSpawner()?.Image ?? NextUnlockImage.Sprite;
        BoxImage.Sprite = CurrentGame.MainBoard.GetExactItemData(stage.Box)?.Image ?? BoxImage.Sprite;
        ProgressBar.Initialize(stage.Length, _isUserClick ? done : Math.Max(0, done - 1));
        ProgressBar.SetText(done, stage.Length);
        if (!_isUserClick)
            Advance(done).Forget();
    }

    /// <summary>However the popup of an earned box closes, the box is seen flying to the player's rewards.</summary>
    public override void ClosePopupClick()
    {
        Close();
        if (_levelUp)
            new GrantedRewards(RewardEntry.Item(_stage.Box, 1)).Fly(SceneController.Instance!.ScreenNavigator.GoOnAfterLevelUp, letsPlay: true);
    }

    public void OnPlayButtonClicked()
    {
        if (!_isUserClick)
        {
            ClosePopupClick();
            return;
        }
        Close();
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
    }

    private async Task Advance(int done)
    {
        await WaitUntilOpeningAnimationFinished();
        await ProgressBar.SetFillAmountAsync(done);
        Life.ThrowIfCancellationRequested();
        if (!_levelUp)
            return;
        _ = AnimationLoop.Named("Punch").StartAnim(BoxImage.Node);
        Effects.Play("GiftBurst", BoxImage.Node.WorldPosition);
        SoundRaiser.Raise(SoundController.Sounds.RewardArrival);
    }
}
