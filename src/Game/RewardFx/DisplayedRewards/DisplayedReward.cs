namespace RibbonRoom;

/// <summary>A reward on its plate: it pops out of a chest, overshoots its place, settles there and waits until the show is over.</summary>
public sealed class DisplayedReward
    : GameComponent,
        IEventReceiver<CanvasEvents.RewardsShowClosed>,
        IEventReceiver<AnimationEvents.CompleteRewardAnimation>,
        IEventReceiver<AnimationEvents.CurrencyPiecesLaunched>
{
    private const float ShrinkSeconds = 0.1f;

    public Picture Image = null!;
    public Label QuantityText = null!;
    public Label NameText = null!,
        FirstItemOfChainText = null!;
    public Node EffectParent = null!,
        NamePanel = null!;

    /// <summary>Its step "ScaleUp" is given the reward's size before each start.</summary>
    public AnimationLoop PopOutLoop = null!;
    public AnimationLoop MoveToFinalPositionLoop = null!;

    public RewardEntry Reward { get; private set; } = null!;

    private Sequence? _popOutSequence;
    private bool _isShrinkingAway;

    public void OnEvent(CanvasEvents.RewardsShowClosed e) => ShrinkAndDestroy();

    /// <summary>The rewards are flying to their counters now, so their stand-ins leave.</summary>
    public void OnEvent(AnimationEvents.CurrencyPiecesLaunched e) => ShrinkAndDestroy();

    public void OnEvent(AnimationEvents.CompleteRewardAnimation e) => _popOutSequence?.Complete();

    public void ShowReward(RewardEntry reward, float imageScale)
    {
        Reward = reward;
        Image.Sprite = reward.Sprite;
        Image.Node.SetScale(imageScale);
        QuantityText.Text = reward.Caption;
        Node.SetScale(0);
    }

    /// <summary>There is room for that only where it is alone.</summary>
    public void ShowName()
    {
        NameText.Text = Reward.Name;
        FirstItemOfChainText.Node.SetActive(
            Reward is { Kind: GameRewardType.Item, Level: 1 }
                && !CardAlbumManager.IsPackOrJoker(new(Reward.Id, Reward.Level))
                && CurrentGame.MainBoardData.GetExactItemData(Reward.Id, Reward.Level + 1) != null
        );
        NamePanel.SetActive(true);
    }

    /// <summary>There is more of it than a moment ago.</summary>
    public void UpdateQuantity(RewardEntry reward)
    {
        QuantityText.Text = reward.Caption;
        AnimationLoop.Named("Punch").StartAnimation(QuantityText.Node);
        Effects.Attach("HitBurst", EffectParent);
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
    }

    /// <summary>Draws in, so that what takes off beside it seems to come out of it.</summary>
    public void ShrinkAndDestroy()
    {
        if (_isShrinkingAway)
            return;
        _isShrinkingAway = true;
        Node.KillTweens();
        Node.ScaleTo(0, ShrinkSeconds).SetEase(Ease.InQuad).OnComplete(Node.Destroy);
    }

    public void BlockInputUntilPoppedOut()
    {
        var hold = ScreenInput.Block(this);
        _popOutSequence!.OnKill(hold.Dispose);
    }

    /// <param name="glowView">The view that lights up behind it on arrival, if any.</param>
    public void PlayPopOut(Vector2 finalPosition, float overshootDistance, float scale, float delaySeconds, string? glowView)
    {
        PopOutLoop.GetAnimationItem<DoScale>("ScaleUp")?.scale = new(scale);
        var beyond = AnimationHelper.GetPointBeyond(Node.WorldPosition, finalPosition, overshootDistance);
        _popOutSequence = PopOutLoop
            .StartAnimationTowards(Node, beyond)
            .SetDelay(delaySeconds)
            .OnComplete(() =>
            {
                if (IsDestroyed)
                    return;
                if (glowView is not null)
                    Effects.Attach(glowView, EffectParent);
                MoveToFinalPositionLoop.StartAnimationTowards(Node, finalPosition);
            });
    }
}
