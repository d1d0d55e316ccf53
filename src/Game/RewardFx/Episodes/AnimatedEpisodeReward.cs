namespace RibbonRoom;

/// <summary>A reward on its plate: it pops out of a chest, overshoots its place, settles there and waits until the show is over.</summary>
public sealed class AnimatedEpisodeReward
    : BaseSubscriber,
        IEventReceiver<CanvasEvent.DismissRewardsShowArea>,
        IEventReceiver<AnimationEvent.ForceCompleteEpisodeAnimation>,
        IEventReceiver<AnimationEvent.MoveDispersedCurrency>
{
    private const float LeaveSeconds = 0.1f;

    public Picture Image = null!;
    public Label Quantity = null!;
    public Label NameText = null!,
        FirstPieceText = null!;
    public Node ParticleParent = null!,
        Names = null!;

    /// <summary>Its step "ScaleUp" is given the reward's size before each start.</summary>
    public AnimationLoop EpisodeArrivalLoop = null!;
    public AnimationLoop SettleLoop = null!;

    public RewardEntry Prize { get; private set; } = null!;

    private Sequence? _mainSequence;
    private bool _isLeaving;

    public void OnEvent(CanvasEvent.DismissRewardsShowArea e) => Leave();

    /// <summary>The rewards are flying to their counters now, so their stand-ins leave.</summary>
    public void OnEvent(AnimationEvent.MoveDispersedCurrency e) => Leave();

    public void OnEvent(AnimationEvent.ForceCompleteEpisodeAnimation e) => _mainSequence?.Complete();

    public void Show(RewardEntry prize, float imageScale)
    {
        Prize = prize;
        Image.Sprite = prize.Picture;
        Image.Node.SetScale(imageScale);
        Quantity.Text = prize.Caption;
        Node.SetScale(0);
    }

    /// <summary>There is room for that only where it is alone.</summary>
    public void ShowName()
    {
        NameText.Text = Prize.Name;
        FirstPieceText.Node.SetActive(
            Prize is { Kind: GameRewardType.Item, Level: 1 }
                && !CardCollectionHandlerManager.IsCardItem(new(Prize.Id, Prize.Level))
                && CurrentGame.MainBoard.GetExactItemData(Prize.Id, Prize.Level + 1) != null
        );
        Names.SetActive(true);
    }

    /// <summary>There is more of it than a moment ago.</summary>
    public void ShowMore(RewardEntry prize)
    {
        Quantity.Text = prize.Caption;
        AnimationLoop.Named("Punch").StartAnim(Quantity.Node);
        Effects.Attach("HitBurst", ParticleParent);
        SoundRaiser.Raise(SoundController.Sounds.RewardArrival);
    }

    /// <summary>Draws in, so that what takes off beside it seems to come out of it.</summary>
    public void Leave()
    {
        if (_isLeaving)
            return;
        _isLeaving = true;
        Node.KillTweens();
        Node.ScaleTo(0, LeaveSeconds).With(Ease.InQuad).OnComplete(Node.Destroy);
    }

    public void HoldInputUntilArrival()
    {
        var hold = ScreenInput.Hold(this);
        _mainSequence!.OnKill(hold.Dispose);
    }

    /// <param name="glow">The view that lights up behind it on arrival, if any.</param>
    public void PopOut(Vector2 place, float overshoot, float scale, float delay, string? glow)
    {
        EpisodeArrivalLoop.GetAnimationItem<DoScale>("ScaleUp")?.scale = new(scale);
        var beyond = AnimationHelper.GetDirectionalOffsetVector(Node.WorldPosition, place, overshoot);
        _mainSequence = EpisodeArrivalLoop
            .StartLoopTargetPosition(Node, beyond)
            .Delay(delay)
            .OnComplete(() =>
            {
                if (IsDestroyed)
                    return;
                if (glow is not null)
                    Effects.Attach(glow, ParticleParent);
                SettleLoop.StartLoopTargetPosition(Node, place);
            });
    }
}
