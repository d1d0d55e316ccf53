namespace RibbonRoom;

/// <summary>Shows a reward on a plate. It pops out of a chest and stays until the presentation ends.</summary>
public sealed class PopOutReward
    : GameComponent,
        IEventReceiver<ScreenEvents.RewardPresentationClosed>,
        IEventReceiver<RewardAnimationEvents.SkipRewardAnimations>,
        IEventReceiver<RewardAnimationEvents.CurrencyPiecesLaunched>
{
    private const float ShrinkSeconds = 0.1f;

    public Picture Image = null!;
    public Label QuantityText = null!;
    public Label NameText = null!,
        FirstItemOfChainText = null!,
        NewItemNameText = null!;
    public Node EffectParent = null!,
        NamePanel = null!;

    /// <summary>
    /// The animation with which the reward pops out of the chest. <see cref="PlayPopOutAnimation"/> replaces the scale of its step "ScaleUp".
    /// </summary>
    public AnimationPreset PopOutAnimation = null!;
    public AnimationPreset MoveToFinalPositionAnimation = null!;

    public RewardEntry Reward { get; private set; } = null!;

    private TweenSequence? _popOutSequence;
    private bool _isShrinkingAway;

    public void OnEvent(ScreenEvents.RewardPresentationClosed e) => ShrinkAndDestroy();

    /// <summary>Hides this view when the reward starts to fly to its counter, because flying pieces are shown instead.</summary>
    public void OnEvent(RewardAnimationEvents.CurrencyPiecesLaunched e) => ShrinkAndDestroy();

    public void OnEvent(RewardAnimationEvents.SkipRewardAnimations e) => _popOutSequence?.Complete();

    public void ShowReward(RewardEntry reward, float imageScale)
    {
        Reward = reward;
        Image.Sprite = reward.Sprite;
        Image.Node.SetScale(imageScale);
        QuantityText.Text = reward.AmountText;
        Node.SetScale(0);
    }

    /// <summary>Shows the reward's name in large letters. Only used if a single reward is displayed.</summary>
    public void ShowName()
    {
        NameText.Text = Reward.Name;
        FirstItemOfChainText.Node.SetActive(
            Reward is { Kind: RewardKind.Item, ItemLevel: 1 }
                && !CardAlbumManager.IsCardPackOrJoker(new(Reward.Id, Reward.ItemLevel))
                && CurrentGame.MainBoardData.GetItemData(Reward.Id, Reward.ItemLevel + 1) != null
        );
        NamePanel.SetActive(true);
    }

    /// <summary>Shows the name below the picture if the reward is an item that the player has never had.</summary>
    public void ShowNameOfNewItem()
    {
        if (Reward.Kind != RewardKind.Item || ItemCollectionHandler.Current?.IsUndiscovered(new(Reward.Id, Reward.ItemLevel)) != true)
            return;
        NewItemNameText.Text = Reward.Name;
        NewItemNameText.Node.SetActive(true);
    }

    /// <summary>Updates the amount with an animation after more of the reward was added.</summary>
    public void UpdateQuantity(RewardEntry reward)
    {
        QuantityText.Text = reward.AmountText;
        AnimationPreset.GetByName("Punch").StartAnimation(QuantityText.Node);
        VisualEffects.PlayAttachedTo("HitBurst", EffectParent);
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
    }

    /// <summary>Shrinks the view, so that the flying pieces next to it seem to come out of it.</summary>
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
        if (_popOutSequence is null)
            return;
        var inputBlock = InputBlocker.Block(this);
        _popOutSequence.OnKill(inputBlock.Dispose);
    }

    /// <param name="glowViewName">The view that lights up behind the reward on arrival, or null.</param>
    public void PlayPopOutAnimation(Vector2 finalPosition, float overshootDistance, float scale, float delaySeconds, string? glowViewName)
    {
        var overshootPosition = RewardPositionsAndPulse.GetPointBeyondEnd(Node.WorldPosition, finalPosition, overshootDistance);
        _popOutSequence = PopOutAnimation
            .CopyWithStep<DoScale>("ScaleUp", step => step with { Scale = new(scale) })
            .StartAnimation(Node, overshootPosition)
            .SetDelay(delaySeconds)
            .OnComplete(() => GlowAndMoveToFinalPosition(finalPosition, glowViewName));
    }

    private void GlowAndMoveToFinalPosition(Vector2 finalPosition, string? glowViewName)
    {
        if (IsDestroyed)
            return;
        if (glowViewName is not null)
            VisualEffects.PlayAttachedTo(glowViewName, EffectParent);
        MoveToFinalPositionAnimation.StartAnimation(Node, finalPosition);
    }
}
