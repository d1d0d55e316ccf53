namespace RibbonRoom;

/// <summary>The settings of <see cref="RecurringEventUniqueRewardPopup"/>.</summary>
/// <param name="ShowRewards">Opens the reward screen, which replaces the popup.</param>
public record UniqueRewardPopupOptions(
    string RewardArtName,
    string SkinName,
    string BurstEffectName,
    string ButtonText,
    Action ShowRewards
);

/// <summary>Shows a figure that contains a step's reward. The player opens it with a tap.</summary>
public class RecurringEventUniqueRewardPopup : BasePopup
{
    private const string EntranceClipName = "REWARD_COME",
        IdleClipName = "IDLE",
        OpeningClipName = "REWARD_OPEN";

    public Figure RewardFigure = null!;
    public Button OpenRewardButton = null!;
    public Label OpenRewardButtonText = null!;
    public Node BurstEffectParent = null!;

    /// <summary>Seconds from the moment when the figure bursts open until the reward screen appears.</summary>
    public float RewardsDelaySeconds;
    public float RewardsFadeInSeconds = 0.4f;

    private UniqueRewardPopupOptions _options = null!;
    private bool _isRewardOpened;

    public override Action EscapeOrOutsideClickAction => OnOpenRewardClicked;

    public override bool FillsScreen => true;

    public override string GetNameForAnalytics() => "feature_reward_screen";

    public override bool HasDimBackground() => false;

    public void Initialize(UniqueRewardPopupOptions options)
    {
        _options = options;
        OpenRewardButtonText.Text = options.ButtonText;
        RewardFigure.Data = FigureData.Get(options.RewardArtName);
        RewardFigure.SetSkins(options.SkinName);
        RewardFigure.PlayClip(EntranceClipName);
        RewardFigure.QueueClip(IdleClipName, loop: true);
        // First the popup opens, then the figure appears, and then the button.
        RewardFigure.IsFrozen = true;
        OpenRewardButton.Node.SetScale(0);
        OpeningFinished = PlayRewardEntranceAnimation;
    }

    public void OnOpenRewardClicked() => PlayOpeningAndShowRewards().FireAndForget();

    private void PlayRewardEntranceAnimation()
    {
        RewardFigure.IsFrozen = false;
        AnimationPreset
            .GetByName("PopIn")
            .StartAnimation(OpenRewardButton.Node)
            .SetDelay(RewardFigure.GetClipDuration(EntranceClipName) / 2);
    }

    private async Task PlayOpeningAndShowRewards()
    {
        // Prevents a second tap from opening the figure again.
        if (_isRewardOpened)
            return;
        _isRewardOpened = true;
        AnimationPreset.HideWithPop(OpenRewardButton.Node);
        SoundEffects.PlaySoundOfButtonPress();
        try
        {
            await PlayOpeningClipUntilBurst();
            SoundEffects.Play(SoundController.Sounds.ChestOpen);
            VisualEffects.Play(_options.BurstEffectName, BurstEffectParent.WorldPosition, BurstEffectParent);
            await Async.Delay(RewardsDelaySeconds, DestroyToken);
        }
        finally
        {
            if (!IsDestroyed)
                ShowRewardsAndClose().FireAndForget();
        }
    }

    private async Task PlayOpeningClipUntilBurst()
    {
        var clipOfSkin = $"{OpeningClipName}_{_options.SkinName}";
        var opening = RewardFigure.PlayClip(RewardFigure.HasClip(clipOfSkin) ? clipOfSkin : OpeningClipName, loop: false);
        // The animation raises an event at the moment when the figure bursts open.
        var hasBurst = false;
        opening.ClipEventRaised += _ => hasBurst = true;
        await Async.WaitUntil(() => hasBurst || opening.HasReachedEnd, DestroyToken);
    }

    private async Task ShowRewardsAndClose()
    {
        _options.ShowRewards();
        // Waits until the background of the reward screen covers this popup.
        await Async.Delay(RewardsFadeInSeconds, DestroyToken);
        Close(withoutSound: true);
    }
}
