/*
 * Runs the reward pages of the popup, from a finished task's card to the flights of its rewards.
 * ShowReward opens the popup, and StartRewardBoxFlight sends the box from the card to its place,
 * where a tap prompt appears. OpenRewardBox then queues the granted rewards and shows a second
 * prompt, and StartRewardFlights sends the queue off, closes the popup and asks for the next
 * task's icon. The order matters, since the flights take what OpenRewardBox has queued.
 */
namespace RibbonRoom;

public partial class SpecialTaskPopup
{
    private const float DimBackgroundFadeSeconds = 0.2f;
    private const float RewardBoxFlightSeconds = 0.6f;

    /// <summary>The popup has its own dim background, which must fade out while the popup is still open.</summary>
    public Picture DimBackground = null!;
    public Group TaskCompletedPanel = null!;
    public RibbonView Header = null!;
    public Picture FlyingRewardBox = null!;
    public Figure RewardBox = null!;
    public Node RaysBehindRewardBox = null!;
    public Node ConfettiParent = null!;
    public Node RewardFlightArea = null!;
    public Label TapPromptText = null!;
    public Button FullScreenTapButton = null!;

    public override bool HasDimBackground() => false;

    public override bool FillsScreen => true;

    /// <summary>The popup has no closing animation if its dim background has already faded out.</summary>
    public override bool HasCloseAnimation => DimBackground.Alpha > 0;

    public override TweenSequence CreateOpeningAnimation()
    {
        Node.SetScale(1);
        StoryPanel.Node.SetScale(0);
        // The alpha found here is the target of the fade and would be lost once the next line sets
        // it to 0.
        float finalDimAlpha = DimBackground.Alpha;
        DimBackground.Alpha = 0;
        TaskCompletedPanel.Alpha = 0;
        return AnimationPreset
            .GetByName("PopupOpen")
            .StartAnimation(StoryPanel.Node)
            .Insert(0, DimBackground.Fade(finalDimAlpha, DimBackgroundFadeSeconds))
            .Insert(0, TaskCompletedPanel.Fade(1, DimBackgroundFadeSeconds));
    }

    /// <summary>
    /// Shows the reward of a completed special task. Its box flies from the task's card into the popup. If the task has no reward, only
    /// offers the next special task.
    /// </summary>
    public static void ShowReward(TaskCardController card, GrantedRewards reward)
    {
        // Without a reward no popup opens here, so StartRewardFlights will not follow and the next
        // icon has to be requested at this point.
        if (reward.Rewards.Count == 0)
        {
            CurrentGame.TaskStrip?.SpecialTaskIconCreator?.CreateIconIfDue();
            return;
        }
        Open(card.SpecialTask, SpecialTaskPopupPage.BoxArrives, reward);
        // Open must come first, as the flight runs on the popup that is active afterwards; if none
        // is found, nothing flies.
        PopupManager.FindActivePopup<SpecialTaskPopup>()?.StartRewardBoxFlight(card.RewardsPanel.SpecialTaskRewardImage.Node);
    }

    private void StartRewardBoxFlight(Node startNode)
    {
        // The block is taken before the flight begins and kept in a field, so it can outlast this
        // method.
        _autoSpawnerBlock = _board.SpawnerControl.BlockAutoSpawners();
        RunOrClose(BlockInputDuringAnimation(FlyAndShowRewardBox(startNode)));
    }

    private async Task FlyAndShowRewardBox(Node startNode)
    {
        var start = startNode.WorldRect;
        Node.SetScale(1);
        await FlyRewardBoxFrom(start);
        ShowArrivedRewardBox();
    }

    private async Task FlyRewardBoxFrom(Rect start)
    {
        var box = FlyingRewardBox.Node;
        FlyingRewardBox.Sprite = Sprite.Get(_specialTask.UI.RewardImage);
        box.SetActive(true);
        // The ratio makes the flying picture as wide as the one on the card: 120 against 200 gives
        // 0.6, and the flight scales it up to 1 while it moves.
        box.SetScale(start.Width / box.WorldRect.Width);
        box.WorldPosition = start.Center;
        await Tween
            .CreateSequence(box)
            .Append(box.Move(RewardBox.Node.WorldPosition, RewardBoxFlightSeconds).SetEase(Ease.InOutCubic))
            .AppendInParallel(box.ScaleTo(1, RewardBoxFlightSeconds).SetEase(Ease.InQuad))
            .WaitForEnd(DestroyToken);
        // Hidden on landing, since ShowArrivedRewardBox puts the animated figure in the same spot.
        box.SetActive(false);
    }

    private void ShowArrivedRewardBox()
    {
        RewardBox.Node.SetActive(true);
        RewardBox.PlayClip("IDLE", loop: true);
        Header.Initialize(Localizer.GetText("key_special_task_completed"));
        Header.PlayUnrollAnimation();
        ShowTapPrompt("key_tap_to_open");
    }

    /// <summary>Opens the reward box. The player can only continue when all rewards in the box have been created.</summary>
    private async Task OpenRewardBox()
    {
        // Switched off so that a second tap on it cannot open the box again or go on too early;
        // ShowTapPrompt switches it back on.
        FullScreenTapButton.Node.SetActive(false);
        RewardBox.PlayClip("OPEN");
        SoundEffects.Play(SoundController.Sounds.ChestOpen);
        await Async.Delay(0.2f, DestroyToken);
        PlayRaysAndConfetti();
        RewardFlights.SetAnimationArea(RewardFlightArea);
        RewardFlights.QueueAndDisplayChestRewards(_grantedRewards, RewardBox.Node.AnchoredPosition);
        await Async.Delay(0.5f, DestroyToken);
        ShowTapPrompt("key_taptocontinue");
    }

    private void PlayRaysAndConfetti()
    {
        RaysBehindRewardBox.SetActive(true);
        RaysBehindRewardBox.SetScale(0);
        // Not awaited, so the rays grow while the confetti plays and the rewards are made.
        _ = RaysBehindRewardBox.ScaleTo(1, 0.5f).SetEase(Ease.OutCubic);
        VisualEffects.Play("ConfettiRain", ConfettiParent.WorldRect.Center, ConfettiParent);
        VisualEffects.Play("ChestLight", RewardBox.Node.WorldPosition, ConfettiParent);
    }

    private void ShowTapPrompt(string textKey)
    {
        TapPromptText.TextKey = textKey;
        FullScreenTapButton.Node.SetActive(true);
    }

    private void StartRewardFlights()
    {
        RewardFlights.FlyQueuedRewards();
        EventBus<SpecialTaskEvents.SpecialTaskAnimationStartedOrEnded>.Raise(new(IsPlaying: false));
        CurrentGame.Features?.NotifyFeatures<IEventWithCoinsAsPoints>(nameof(IEventWithCoinsAsPoints.UpdateIconProgress), feature =>
            feature.UpdateIconProgress()
        );
        OnCloseClicked();
        // Adds an icon only if one is due, so IsShowIcon and HasIcon must be up to date by now, as
        // OnSpecialTaskCompleted leaves them.
        TaskStrip.SpecialTaskIconCreator?.CreateIconIfDue();
    }
}
