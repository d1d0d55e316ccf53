/*
 * Presents a discovery box in three ways: as progress the player asked to see, as an introduction,
 * or as a box just earned. TryOpenIfDue decides between the last two and does the granting or
 * marking before it opens the popup, so the popup itself only displays the result. Initialize
 * turns its two flags into the mode that later controls the texts, the animation and what the
 * buttons do.
 */
namespace RibbonRoom;

/// <summary>Shows the progress to the next discovery box, or a box that the player has just earned.</summary>
public sealed class DiscoveryBoxPopup : BasePopup
{
    public ProgressBar ProgressBar = null!;
    public Label PlayButtonText = null!,
        DescriptionText = null!;
    public Picture UnlockedSpawnerImage = null!,
        BoxImage = null!;

    private DiscoveryBoxLevelRange _levelRange = null!;
    private bool _isBoxEarned,
        _wasOpenedByPlayer;

    public override string GetNameForAnalytics() => "newitembox";

    /// <summary>
    /// Grants and shows the box that belongs to the player's level. Before the first box, opens an introduction. Returns false if neither is
    /// due.
    /// </summary>
    public static bool TryOpenIfDue()
    {
        DiscoveryBoxGranter boxes = new(CurrentGame.Player!);
        // The grant is tried first, so the introduction is considered only when this level brings
        // no box.
        if (boxes.TryGrantBoxOfPlayerLevel())
        {
            PopupManager.OnDiscoveryBoxOpened();
            PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize(isBoxEarned: true), isAutomatic: true);
            return true;
        }
        if (!boxes.IsIntroductionDue)
            return false;
        // Marked before opening, so the introduction is already recorded when the popup appears.
        boxes.MarkIntroductionShown();
        PopupManager.AutoPopupRules.CountPopupOpenedWithoutRequest();
        PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize(isIntroduction: true), isAutomatic: true);
        return true;
    }

    public void Initialize(bool isBoxEarned = false, bool isIntroduction = false)
    {
        _isBoxEarned = isBoxEarned;
        // With neither flag set, the popup counts as opened by the player.
        _wasOpenedByPlayer = !isBoxEarned && !isIntroduction;
        var level = CurrentGame.Player!.User.Level;
        // An earned box belongs to the range just completed, so the range is looked up from the
        // previous level. The current level would point to the next box.
        var levelRange = isBoxEarned
            ? DiscoveryBoxLevelRange.FindRangeOfPreviousPlayerLevel(level)
            : DiscoveryBoxLevelRange.FindRangeOfPlayerLevel(level);
        if (levelRange == null)
        {
            Close();
            return;
        }

        // Must be set before GetDescriptionText, which reads it for an earned box.
        _levelRange = levelRange;
        var completedLevels = level - levelRange.FirstPlayerLevel;
        PlayButtonText.Text = Localizer.GetText(_wasOpenedByPlayer ? "key_play" : "key_continue");
        DescriptionText.Text = GetDescriptionText(remainingLevels: levelRange.LevelCount - completedLevels);
        // If no image is found, the picture keeps the sprite it already has.
        UnlockedSpawnerImage.Sprite = levelRange.FindSpawnerUnlockedByBox()?.Image ?? UnlockedSpawnerImage.Sprite;
        BoxImage.Sprite = CurrentGame.MainBoardData.GetItemData(levelRange.BoxItem)?.Image ?? BoxImage.Sprite;

        // If the popup opens automatically, the bar fills up from one level lower.
        var firstShownLevel = _wasOpenedByPlayer ? completedLevels : Math.Max(0, completedLevels - 1);
        // With 3 of 4 levels completed, an automatic popup starts the bar at 2 and moves it to 3.
        // One opened by the player starts at 3. Max keeps the start at 0 when nothing is
        // completed.
        ShowProgress(completedLevels, firstShownLevel, levelRange.LevelCount);
    }

    private void ShowProgress(int completedLevels, int levelsShownBeforeAnimation, int levelCount)
    {
        ProgressBar.Initialize(levelCount, levelsShownBeforeAnimation);
        // The text shows the final count from the start, even while the bar is still one level
        // behind.
        ProgressBar.UpdateProgressText(completedLevels, levelCount);
        if (!_wasOpenedByPlayer)
            PlayProgressAnimation(completedLevels).FireAndForget();
    }

    private string GetDescriptionText(int remainingLevels)
    {
        if (_isBoxEarned)
            return Localizer.GetText("key_feature_discoverybox_earned", _levelRange.LevelCount);
        var key = remainingLevels == 1 ? "key_feature_discoverybox_description_single" : "key_feature_discoverybox_description";
        return Localizer.GetText(key, remainingLevels);
    }

    /// <summary>Closes the popup. An earned box then flies to the player's won items.</summary>
    public override void OnCloseClicked()
    {
        // The box was granted before the popup opened, so closing by another way does not lose it.
        Close();
        if (_isBoxEarned)
            new GrantedRewards(RewardEntry.CreateForItem(_levelRange.BoxItem, 1)).FlyToCounters(
                BoardSceneController.Instance!.ScreenNavigator.FlyPendingLevelUpRewardsThenAnimateIcons,
                allowsPlayerInput: true
            );
    }

    public void OnPlayButtonClicked()
    {
        // In an automatic popup this button is labelled "continue" and acts like the close button,
        // so an earned box still flies off.
        if (!_wasOpenedByPlayer)
        {
            OnCloseClicked();
            return;
        }
        Close();
        BoardSceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
    }

    private async Task PlayProgressAnimation(int completedLevelCount)
    {
        await WaitUntilOpeningAnimationFinished();
        await ProgressBar.AnimateToValueAndWait(completedLevelCount);
        // The popup can be destroyed during the waits. Stopping here keeps the effects from using
        // its nodes afterwards.
        DestroyToken.ThrowIfCancellationRequested();
        if (!_isBoxEarned)
            return;
        // Not awaited, so the punch, burst and sound start together.
        _ = AnimationPreset.GetByName("Punch").StartAnimation(BoxImage.Node);
        VisualEffects.Play("GiftBurst", BoxImage.Node.WorldPosition);
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
    }
}
