/*
 * Plays the click bounce of an item and the pulse of a spawner that is ready. RespondToClick leads
 * to PlayClickAnimation, which ends competing animations before it starts a new sequence. Both
 * animations keep their tween and flags in ItemRuntimeData, and their OnKill callbacks clear the
 * flags, so killing a tween also releases the item.
 */
namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    /// <summary>
    /// Factors of the resting scale, played in order. With a resting scale of 1 the item goes to
    /// 0.81, 1.13, 0.92 and back to 1. The last factor must stay 1, or the item would be left at a
    /// wrong size.
    /// </summary>
    private static readonly (string Step, float Factor)[] ClickAnimationScaleFactors =
    [
        ("scale_0", 0.81f),
        ("scale_1", 1.13f),
        ("scale_2", 0.92f),
        ("scale_3", 1f),
    ];

    public AnimationPreset ClickAnimation = null!;
    public AnimationPreset SpawnerHintAnimation = null!;

    /// <summary>True if the item is selected. Clicking a selected item uses it.</summary>
    protected bool IsSelected => Board.SelectedItem == this;

    public abstract void OnTapped(bool isUnlocked);

    /// <summary>Called when an item that cannot be moved is clicked. Returns true if the board should select the item.</summary>
    public virtual bool OnLockedItemClicked()
    {
        if (
            PointerInput.CurrentInteractionStatus
            is ItemPointerInput.InteractionStatus.NONCLICKABLE
                or ItemPointerInput.InteractionStatus.TUTORIAL_NONCLICKABLE
        )
            return false;
        if (Entity.IsBoxed)
        {
            Parts.Show<ItemBoxView>().Shake();
            SoundEffects.Play(SoundController.Sounds.GrassOpen);
            return false;
        }
        RespondToClick();
        return true;
    }

    public void PlayClickAnimation()
    {
        var data = ItemRuntimeData;
        if (data.SpawnLock)
            return;
        Board.MergeHints.EndHintForItem(this);
        // Killing the hint runs OnSpawnerHintEnded, which may start scaling the icon, so
        // ItemIcon.KillAnimations has to come later. The old click tween must be killed before
        // ClickDownLock is set, because its callback clears that lock.
        KillTween(ref data.SpawnerHintTween);
        KillTween(ref data.ClickTween);
        ItemIcon.KillAnimations();

        var clickTween = CreateClickTween();
        data.ClickDownLock = true;
        data.ClickTween = clickTween.OnKill(() => data.ClickDownLock = false);
        Parts.Find<ItemJellyView>()?.Wobble();
    }

    private TweenSequence CreateClickTween()
    {
        // The node of the item contains its bubble, so both are animated together.
        var animatedNode = Entity.IsBubbled ? Node : IconNode;
        // A bubbled item scales its whole node, which rests at 1, while the icon alone rests at
        // DefaultScale.
        var restScale = Entity.IsBubbled ? 1 : DefaultScale;
        var clickTween = Tween.CreateSequence(Node);
        foreach (var (step, factor) in ClickAnimationScaleFactors)
            clickTween.Append(
                ClickAnimation.FindStepByKey<DoScale>(step)!.StartScalingTo(animatedNode, target: default, restScale * factor)
            );
        return clickTween;
    }

    /// <summary>Plays a pulse animation on a spawner that can give an item.</summary>
    public void TryStartSpawnerHint()
    {
        var data = ItemRuntimeData;
        if (Entity.IsInJellyOrBubbleOrBox() || data.IsMergeHintPlaying || data.IsSpawnerHintPlaying)
            return;
        if (data.ClickDownLock || data.SpawnLock || data.DragLock)
            return;
        if (!IsSpawnerReady() || GetCell().CellEntity.IsLocked)
            return;
        data.IsSpawnerHintPlaying = true;
        data.SpawnerHintTween = SpawnerHintAnimation.StartAnimation(IconNode).OnKill(() => OnSpawnerHintEnded(data));
    }

    private bool IsSpawnerReady() =>
        Data switch
        {
            TapSpawnerBoardItem => Entity.SpawnerState != SpawnerState.NO_CAPACITY,
            ChestBoardItem => Entity.ChestState == ChestState.CHARGED,
            _ => Data is PerishableSpawnerBoardItem,
        };

    /// <summary>
    /// Receives the data captured when the hint started, because the object may hold another item
    /// by now. The flags are then cleared on the old data, and the new item's icon is left alone.
    /// </summary>
    private void OnSpawnerHintEnded(ItemRuntimeDataBase data)
    {
        data.IsSpawnerHintPlaying = false;
        data.SpawnerHintTween = null;
        if (IsStillSameItem(data))
            ItemIcon.AnimateToScale(DefaultScale);
    }

    protected virtual void RespondToClick()
    {
        if (CanPlayClickAnimation())
            PlayClickAnimation();
    }
}
