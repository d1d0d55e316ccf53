namespace RibbonRoom;

/// <summary>A step's reward inside something that the player opens.</summary>
/// <param name="FigureName">What is opened, in this skin and with this burst.</param>
/// <param name="ShowRewards">Starts the show of what is inside. It goes on in the popup's place.</param>
public record UniqueReward(string FigureName, string SkinName, string BurstEffectName, string ButtonText, Action ShowRewards);

/// <summary>Brings in a figure that holds a step's reward. A tap opens it, and the rewards show goes on in its place.</summary>
public class RecurringEventUniqueRewardPopup : BasePopup
{
    private const string EntranceClip = "REWARD_COME",
        IdleClip = "IDLE",
        OpeningClip = "REWARD_OPEN";

    public Figure MainFigure = null!;
    public Button SmashButton = null!;
    public Label SmashText = null!;
    public Node BurstParent = null!;

    /// <summary>From the burst to the rewards.</summary>
    public float RewardsDelaySeconds;
    public float RewardsFadeInSeconds = 0.4f;

    private UniqueReward _reward = null!;
    private bool _isOpened;

    public override Action OnBackPressed => OnSmashClicked;

    public override bool FillsScreen => true;

    public override string GetReportedName() => "feature_reward_screen";

    public override bool HasDimBackground() => false;

    public void Initialize(UniqueReward reward)
    {
        _reward = reward;
        SmashText.Text = reward.ButtonText;
        MainFigure.Data = FigureData.Get(reward.FigureName);
        MainFigure.SetSkins(reward.SkinName);
        MainFigure.PlayClip(EntranceClip);
        MainFigure.QueueClip(IdleClip, loop: true);
        // The stage comes first, then what hangs on it, and then the way to open it.
        MainFigure.IsFrozen = true;
        SmashButton.Node.SetScale(0);
        OpeningFinished = PlayEntrance;
    }

    public void OnSmashClicked() => OpenAndShowRewards().FireAndForget();

    private void PlayEntrance()
    {
        MainFigure.IsFrozen = false;
        AnimationLoop.Named("PopIn").StartAnimation(SmashButton.Node).SetDelay(MainFigure.GetClipDuration(EntranceClip) / 2);
    }

    private async Task OpenAndShowRewards()
    {
        // A second tap, also one beside the figure, must not open it again.
        if (_isOpened)
            return;
        _isOpened = true;
        AnimationLoop.HideWithPop(SmashButton.Node);
        SoundEffects.PlayButtonPress();
        try
        {
            var clipOfSkin = $"{OpeningClip}_{_reward.SkinName}";
            var opening = MainFigure.PlayClip(MainFigure.HasClip(clipOfSkin) ? clipOfSkin : OpeningClip, loop: false);
            // What bursts says when; only then it fades.
            var hasBurst = false;
            opening.ClipEventRaised += _ => hasBurst = true;
            await Async.WaitUntil(() => hasBurst || opening.IsComplete, DestroyToken);
            SoundEffects.Play(SoundController.Sounds.ChestOpen);
            Effects.Play(_reward.BurstEffectName, BurstParent.WorldPosition, BurstParent);
            await Async.Delay(RewardsDelaySeconds, DestroyToken);
        }
        finally
        {
            if (!IsDestroyed)
                ShowRewardsAndClose().FireAndForget();
        }
    }

    private async Task ShowRewardsAndClose()
    {
        _reward.ShowRewards();
        // The show's backdrop fades in over this one.
        await Async.Delay(RewardsFadeInSeconds, DestroyToken);
        Close(isSilent: true);
    }
}
