namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    private static readonly (string Step, float Factor)[] PressScales =
    [
        ("scale_0", 0.81f),
        ("scale_1", 1.13f),
        ("scale_2", 0.92f),
        ("scale_3", 1f),
    ];

    public AnimationLoop ClickLoop = null!;
    public AnimationLoop SpawnerHint = null!;

    /// <summary>A second tap is a tap on the selected item, however long after the first.</summary>
    protected bool IsSelected => Board.SelectedItem == this;

    /// <summary>A tap, on an item that can be moved or on one that cannot.</summary>
    public abstract void Tapped(bool isMovable);

    /// <summary>Returns whether the board should select the item.</summary>
    public virtual bool ProcessNonMovableItemClick()
    {
        if (Movable.GetInteractionStatus is DraggableItem.InteractionStatus.NONCLICKABLE or DraggableItem.InteractionStatus.TUTORIAL_NONCLICKABLE)
            return false;
        if (Entity.IsBoxed)
        {
            GetBox().PlayNonMovableItemAnimation();
            SoundRaiser.Raise(SoundController.Sounds.GrassOpen);
            return false;
        }
        CommonClickArrangement();
        return true;
    }

    /// <summary>The squash with which the item answers a tap.</summary>
    public void StartClickLoop()
    {
        var data = ItemRuntimeData;
        if (data.SpawnLock)
            return;
        Board.Hints.GiveBack(this);
        Kill(ref data.SpawnerHintSequence);
        Kill(ref data.ClickSequence);
        ItemIcon.DoKillTransform();

        var (target, rest) = Entity.IsBubbled ? (Node, 1f) : (IconTransform, RestScale);
        var press = Tween.Sequence(Node);
        foreach (var (step, factor) in PressScales)
            press.Append(ClickLoop.GetAnimationItem<DoScale>(step)!.StartSingle(target, target: default, rest * factor));
        data.ClickDownLock = true;
        data.ClickSequence = press.OnKill(() => data.ClickDownLock = false);
        ItemControllerLock?.Wobble();
    }

    /// <summary>Lets a spawner that has something to give invite a tap with a pulse.</summary>
    public void TryStartSpawnerHint()
    {
        var data = ItemRuntimeData;
        if (Entity.IsInactiveItem() || data.MergeHintLock || data.ClickDownLock || data.SpawnerHintLock || data.SpawnLock)
            return;
        var inviting = Data switch
        {
            BoardItemDefaultSpawner => Entity.SpawnerState != SpawnerState.NO_CAPACITY,
            BoardItemChestSpawner => Entity.ChestState == ChestState.CHARGED,
            _ => Data is BoardItemPerishableSpawner,
        };
        if (!inviting || data.DragLock || GetCell().CellEntity.IsLocked)
            return;

        data.SpawnerHintLock = true;
        data.SpawnerHintSequence = SpawnerHint
            .StartAnim(IconTransform)
            .OnKill(() =>
            {
                data.SpawnerHintLock = false;
                data.SpawnerHintSequence = null;
                if (Holds(data))
                    ItemIcon.EaseToScale(RestScale);
            });
    }

    protected virtual void CommonClickArrangement()
    {
        ItemRuntimeData.PreviousIndexForSellable = Entity.BoardIndex;
        if (CanClickAnimation())
            StartClickLoop();
    }
}
