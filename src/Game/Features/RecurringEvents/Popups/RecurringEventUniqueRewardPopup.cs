namespace RibbonRoom;

/// <summary>The settings of <see cref="RecurringEventUniqueRewardPopup"/>.</summary>
/// <param name="ShowRewards">Opens the reward screen, which replaces the popup.</param>
public record UniqueRewardPopupOptions(string FigureName, string SkinName, string BurstEffectName, string ButtonText, Action ShowRewards);

/// <summary>Shows a figure that contains a step's reward. The player opens it with a tap.</summary>
public class RecurringEventUniqueRewardPopup : BasePopup
{
    private const string EntranceClipName = "REWARD_COME",
        IdleClipName = "IDLE",
        OpeningClipName = "REWARD_OPEN";

    public Figure MainFigure = null!;
    public Button OpenFigureButton = null!;
    public Label OpenFigureButtonText = null!;
    public Node BurstParent = null!;

    /// <summary>Seconds from the burst to the reward screen.</summary>
    public float RewardsDelaySeconds;
    public float RewardsFadeInSeconds = 0.4f;

    private UniqueRewardPopupOptions _options = null!;
    private bool _isFigureOpened;

    public override Action OnBackPressed => OnOpenFigureClicked;

    public override bool FillsScreen => true;

    public override string GetReportedName() => "feature_reward_screen";

    public override bool HasDimBackground() => false;

    public void Initialize(UniqueRewardPopupOptions options)
    {
        _options = options;
        OpenFigureButtonText.Text = options.ButtonText;
        MainFigure.Data = FigureData.Get(options.FigureName);
        MainFigure.SetSkins(options.SkinName);
        MainFigure.PlayClip(EntranceClipName);
        MainFigure.QueueClip(IdleClipName, loop: true);
        // First the popup opens, then the figure appears, and then the button.
        MainFigure.IsFrozen = true;
        OpenFigureButton.Node.SetScale(0);
        OpeningFinished = PlayFigureEntranceAnimation;
    }

    public void OnOpenFigureClicked() => OpenFigureAndShowRewards().FireAndForget();

    private void PlayFigureEntranceAnimation()
    {
        MainFigure.IsFrozen = false;
        AnimationPreset.GetByName("PopIn").StartAnimation(OpenFigureButton.Node).SetDelay(MainFigure.GetClipDuration(EntranceClipName) / 2);
    }

    private async Task OpenFigureAndShowRewards()
    {
        // Prevents a second tap from opening the figure again.
        if (_isFigureOpened)
            return;
        _isFigureOpened = true;
        AnimationPreset.HideWithPop(OpenFigureButton.Node);
        SoundEffects.PlayButtonPress();
        try
        {
            await PlayOpeningClipUntilBurst();
            SoundEffects.Play(SoundController.Sounds.ChestOpen);
            VisualEffects.Play(_options.BurstEffectName, BurstParent.WorldPosition, BurstParent);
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
        var opening = MainFigure.PlayClip(MainFigure.HasClip(clipOfSkin) ? clipOfSkin : OpeningClipName, loop: false);
        // The animation raises an event at the moment of the burst.
        var hasBurst = false;
        opening.ClipEventRaised += _ => hasBurst = true;
        await Async.WaitUntil(() => hasBurst || opening.HasReachedEnd, DestroyToken);
    }

    private async Task ShowRewardsAndClose()
    {
        _options.ShowRewards();
        // Waits until the background of the reward screen covers this popup.
        await Async.Delay(RewardsFadeInSeconds, DestroyToken);
        Close(isSilent: true);
    }
}
