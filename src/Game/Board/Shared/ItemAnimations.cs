namespace RibbonRoom;

/// <summary>The animations that an item plays on its cell: when it appears, is clicked, lifted or ready to give an item.</summary>
public sealed class ItemAnimations(ItemControllerBase item)
{
    private static readonly (string Step, float Factor)[] ClickAnimationScaleFactors =
    [
        ("scale_0", 0.81f),
        ("scale_1", 1.13f),
        ("scale_2", 0.92f),
        ("scale_3", 1f),
    ];

    private Tween? _liftTween;

    /// <summary>Scales the item up from zero at its current position.</summary>
    public void PlayAppear()
    {
        item.SetScale(0);
        KillTween(ref _liftTween);
        _liftTween = item.Node.ScaleTo(1, 0.3f).SetEase(Ease.OutBack);
    }

    public void Lift() => AnimateScaleAndShadow(item.DragScaleUpAnimation, item.LiftedItemShadowAlpha);

    public void LowerAfterDrop() => AnimateScaleAndShadow(item.DragScaleDownAnimation, 0);

    public void EndLift()
    {
        KillTween(ref _liftTween);
        item.LiftedItemShadow.Alpha = 0;
    }

    /// <summary>Moves the item up and down by its pivot, so that another animation can change its position at the same time.</summary>
    public Tween CreateHopTween(float height, float seconds) =>
        Tween
            .AnimateProgress(seconds, t => item.Node.Pivot = new Vector2(0.5f, 0.5f - 4 * height * t * (1 - t)), item.Node)
            .SetEase(Ease.Linear);

    public void PlayClick()
    {
        var data = item.ItemRuntimeData;
        if (item.Locks.IsAwayFromCell)
            return;
        item.Board.MergeHints.EndHintForItem(item);
        KillTween(ref data.SpawnerHintTween);
        KillTween(ref data.ClickTween);
        item.ItemIcon.KillAnimations();

        var clickTween = CreateClickTween();
        var clickLock = item.Locks.Lock(ItemLockReason.ClickAnimation);
        data.ClickTween = clickTween.OnKill(clickLock.Dispose);
        item.Parts.Find<ItemJellyView>()?.Wobble();
    }

    /// <summary>Plays a pulse animation on a spawner that gives an item when the player taps it.</summary>
    public void TryStartSpawnerHint()
    {
        var data = item.ItemRuntimeData;
        if (item.Entity.IsInJellyOrBubbleOrBox() || data.IsMergeHintPlaying || data.IsSpawnerHintPlaying)
            return;
        if (!item.Locks.CanPlayHint)
            return;
        var isReadyForTap = item.SpawnerReadiness == SpawnerReadiness.Ready && item.Data is not AutoSpawnerBoardItem;
        if (!isReadyForTap || item.GetCell().CellEntity.IsLocked)
            return;
        data.IsSpawnerHintPlaying = true;
        data.SpawnerHintTween = item.SpawnerHintAnimation.StartAnimation(item.IconNode).OnKill(() => OnSpawnerHintEnded(data));
    }

    /// <summary>Stops all animations of the item at their current state.</summary>
    public void KillAll()
    {
        KillTween(ref item.ItemRuntimeData.PlacementTween);
        KillMergeHint();
        KillTween(ref item.ItemRuntimeData.ClickTween);
        KillTween(ref item.ItemRuntimeData.SpawnerHintTween);
        item.RunningAnimations.StopAllAnimations();
        item.Node.KillTweens();
        item.ItemIcon.KillAnimations();
    }

    public void KillMergeHint() => KillTween(ref item.ItemRuntimeData.MergeHintTween);

    /// <summary>Completes the animation to the item's cell immediately.</summary>
    public void FinishPlacement() => CompleteTween(ref item.ItemRuntimeData.PlacementTween);

    /// <summary>Completes the item's animations, so that another action can use the item.</summary>
    public void FinishAll()
    {
        FinishPlacement();
        item.Board.MergeHints.EndHintForItem(item);
        CompleteTween(ref item.ItemRuntimeData.ClickTween);
        CompleteTween(ref item.ItemRuntimeData.SpawnerHintTween);
    }

    private void AnimateScaleAndShadow(DoScale step, float shadowAlpha)
    {
        KillTween(ref _liftTween);
        _liftTween = Tween
            .CreateSequence(item.Node)
            .AppendInParallel(step.StartWithoutOtherSteps(item.Node, target: default))
            .AppendInParallel(item.LiftedItemShadow.Fade(shadowAlpha, step.Duration));
    }

    private TweenSequence CreateClickTween()
    {
        // The node of the item contains its bubble, so both are animated together.
        var animatedNode = item.Entity.IsBubbled ? item.Node : item.IconNode;
        var restScale = item.Entity.IsBubbled ? 1 : item.DefaultScale;
        var clickTween = Tween.CreateSequence(item.Node);
        foreach (var (step, factor) in ClickAnimationScaleFactors)
            clickTween.Append(
                item.ClickAnimation.FindStepByKey<DoScale>(step)!.StartScalingTo(animatedNode, target: default, restScale * factor)
            );
        return clickTween;
    }

    private void OnSpawnerHintEnded(ItemRuntimeDataBase data)
    {
        data.IsSpawnerHintPlaying = false;
        data.SpawnerHintTween = null;
        if (item.IsStillSameItem(data))
            item.ItemIcon.AnimateToScale(item.DefaultScale);
    }

    private static void KillTween(ref Tween? tweenField)
    {
        var tween = tweenField;
        tweenField = null;
        tween?.Kill();
    }

    private static void CompleteTween(ref Tween? tweenField)
    {
        var tween = tweenField;
        tweenField = null;
        tween?.Kill(complete: true);
    }
}
