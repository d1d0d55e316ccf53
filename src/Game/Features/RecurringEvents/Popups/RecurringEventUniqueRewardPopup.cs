namespace RibbonRoom;

/// <summary>A step's reward inside something that the player opens.</summary>
/// <param name="Figure">What is opened, in this skin and with this burst.</param>
/// <param name="ShowRewards">Starts the show of what is inside. It goes on in the popup's place.</param>
public record UniqueReward(string Figure, string Skin, string Burst, string Text, Action ShowRewards);

/// <summary>Brings in a figure that holds a step's reward. A tap opens it, and the rewards show goes on in its place.</summary>
public class RecurringEventUniqueRewardPopup : BasePopup
{
    private const string Entrance = "REWARD_COME",
        Idle = "IDLE",
        Opening = "REWARD_OPEN";

    public Figure MainFigure = null!;
    public Button SmashButton = null!;
    public Label SmashText = null!;
    public Node ParticleHolder = null!;

    /// <summary>From the burst to the rewards.</summary>
    public float RewardsScreenDelay;
    public float ShowFadeIn = 0.4f;

    private UniqueReward _reward = null!;
    private bool _isOpened;

    public override Action BackAction => OnSmashClicked;

    public override bool FillsScreen => true;

    public override string GetName() => "feature_reward_screen";

    public override bool UseBackground() => false;

    public void Initialize(UniqueReward reward)
    {
        _reward = reward;
        SmashText.Text = reward.Text;
        MainFigure.Data = FigureData.Get(reward.Figure);
        MainFigure.SetSkins(reward.Skin);
        MainFigure.Play(Entrance);
        MainFigure.Queue(Idle, loop: true);
        // The stage comes first, then what hangs on it, and then the way to open it.
        MainFigure.Frozen = true;
        SmashButton.Node.SetScale(0);
        OnOpeningAnimationComplete = ShowFigure;
    }

    public void OnSmashClicked() => PlayEventRewardAnim().Forget();

    private void ShowFigure()
    {
        MainFigure.Frozen = false;
        AnimationLoop.Named("PopIn").StartAnim(SmashButton.Node).Delay(MainFigure.DurationOf(Entrance) / 2);
    }

    private async Task PlayEventRewardAnim()
    {
        // A second tap, also one beside the figure, must not open it again.
        if (_isOpened)
            return;
        _isOpened = true;
        AnimationLoop.PopAway(SmashButton.Node);
        SoundRaiser.RaiseButtonPress();
        try
        {
            var ownWay = $"{Opening}_{_reward.Skin}";
            var opening = MainFigure.Play(MainFigure.HasClip(ownWay) ? ownWay : Opening, loop: false);
            // What bursts says when; only then it fades.
            var hasBurst = false;
            opening.Signalled += _ => hasBurst = true;
            await Async.Until(() => hasBurst || opening.IsComplete, Life);
            SoundRaiser.Raise(SoundController.Sounds.ChestOpen);
            Effects.Play(_reward.Burst, ParticleHolder.WorldPosition, ParticleHolder);
            await Async.Delay(RewardsScreenDelay, Life);
        }
        finally
        {
            if (!IsDestroyed)
                ShowRewards().Forget();
        }
    }

    private async Task ShowRewards()
    {
        _reward.ShowRewards();
        // The show's backdrop fades in over this one.
        await Async.Delay(ShowFadeIn, Life);
        Close(isSilent: true);
    }
}
