namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    /// <summary>Scales the item up from zero at its current position.</summary>
    public void PlayAppearAnimation()
    {
        SetScale(0);
        KillTween(ref _liftTween);
        _liftTween = Node.ScaleTo(1, 0.3f).SetEase(Ease.OutBack);
    }

    /// <summary>Moves the item up and down by its pivot, so that another animation can change its position at the same time.</summary>
    public Tween CreateHopTween(float height, float seconds) =>
        Tween.AnimateProgress(seconds, t => Node.Pivot = new Vector2(0.5f, 0.5f - 4 * height * t * (1 - t)), Node).SetEase(Ease.Linear);

    /// <summary>Stops all animations of the item at their current state.</summary>
    public void KillTweens()
    {
        KillTween(ref ItemRuntimeData.PlacementTween);
        KillMergeHintAnimation();
        KillTween(ref ItemRuntimeData.ClickTween);
        KillTween(ref ItemRuntimeData.SpawnerHintTween);
        RunningAnimations.StopAllAnimations();
        Node.KillTweens();
        ItemIcon.KillAnimations();
    }

    public void KillMergeHintAnimation() => KillTween(ref ItemRuntimeData.MergeHintTween);

    /// <summary>Completes the animation to the item's cell immediately.</summary>
    public void FinishPlacementAnimation() => CompleteTween(ref ItemRuntimeData.PlacementTween);

    /// <summary>Completes the item's animations, so that another action can use the item.</summary>
    public void FinishItemAnimations()
    {
        FinishPlacementAnimation();
        Board.MergeHints.EndHintForItem(this);
        CompleteTween(ref ItemRuntimeData.ClickTween);
        CompleteTween(ref ItemRuntimeData.SpawnerHintTween);
    }

    protected static void KillTween(ref Tween? tweenField)
    {
        var tween = tweenField;
        tweenField = null;
        tween?.Kill();
    }

    protected static void CompleteTween(ref Tween? tweenField)
    {
        var tween = tweenField;
        tweenField = null;
        tween?.Kill(complete: true);
    }
}
