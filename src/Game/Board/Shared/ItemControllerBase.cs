namespace RibbonRoom;

/// <summary>
/// An item on any board, with the actions that all boards share: dragging, merging, clicks and hints. Changes to the board itself are made
/// by <see cref="BoardControllerBase"/>.
/// </summary>
public abstract class ItemControllerBase : GameComponent, IEventReceiver<DebugEvents.DebugOverlayToggled>
{
    public ItemIconView ItemIcon = null!;
    public Picture LiftedItemShadow = null!;
    public AnimationPreset ClickAnimation = null!;
    public AnimationPreset SpawnerHintAnimation = null!;
    public DoScale DragScaleUpAnimation = null!;
    public DoScale DragScaleDownAnimation = null!;
    public float LiftedItemShadowAlpha = 0.5f;
    public DoScale MergingItemDisappearAnimation = null!;
    public DoMove MergingItemMoveAnimation = null!;

    private Group _pointerBlockingGroup = null!;

    protected ItemControllerBase()
    {
        Parts = new(this);
        Appearance = new(this);
        Animations = new(this);
    }

    public ItemViewParts Parts { get; }
    public ItemAppearance Appearance { get; }
    public ItemAnimations Animations { get; }
    public ItemSorting Sorting { get; private set; } = null!;
    public ItemDrag Drag { get; private set; } = null!;
    public RunningAnimations RunningAnimations { get; private set; } = null!;
    public ItemPointerInput PointerInput { get; private set; } = null!;
    public ItemEffectsController ItemEffectsController { get; private set; } = null!;

    public abstract ItemRuntimeDataBase ItemRuntimeData { get; }
    public abstract ItemEntityBase Entity { get; }
    public abstract BoardControllerBase Board { get; }

    public ItemLocks Locks => ItemRuntimeData.Locks;
    public BoardItemData Data => ItemRuntimeData.BoardItemData;
    public Node IconNode => ItemIcon.Node;

    public AllowedItemInput AllowedInput => Board.ItemInputBlocks.GetAllowedInput(this);

    /// <summary>False while the object is in the pool.</summary>
    public bool IsOnBoard => IsInitialized && this.IsAlive();

    /// <summary>The normal scale of the picture when it is not animated.</summary>
    public virtual float DefaultScale => Entity.IsJelly ? Board.ScaleOfItemInJelly : Board.DefaultItemScale;

    protected bool IsInitialized { get; set; }

    /// <summary>
    /// Returns true if this object still represents the given item. Callbacks must check this, because objects are reused.
    /// </summary>
    public bool IsStillSameItem(ItemRuntimeDataBase data) => IsOnBoard && ItemRuntimeData == data;

    public abstract CellControllerBase GetCell();

    public void OnEvent(DebugEvents.DebugOverlayToggled e)
    {
        if (IsOnBoard)
            Appearance.UpdateDebugText();
    }

    public void SetScale(float scale) => Node.Scale = new Vector2(scale);

    public bool CanPlayClickAnimation() => !Entity.IsBoxed;

    public bool IsPointerEnabled() => _pointerBlockingGroup.BlocksPointer;

    /// <summary>If the item receives no pointer input, the input goes to the objects below it.</summary>
    public void SetPointerEnabled(bool isEnabled) => _pointerBlockingGroup.BlocksPointer = isEnabled;

    /// <inheritdoc cref="SpawnerRules.FindReadiness"/>
    public SpawnerReadiness? SpawnerReadiness => SpawnerRules.FindReadiness(Data, Entity);

    public bool IsSpawner() => SpawnerReadiness != null;

    public void ShowWarning(BoardWarningType warningType) => Board.WarningTextPresenter.ShowWarningOfType(warningType, Node.WorldPosition);

    public abstract void OnTapped(bool isUnlocked);

    /// <summary>Called when an item that cannot be moved is clicked. Returns false if the item cannot be selected either.</summary>
    public bool TryRespondToClickWhileLocked()
    {
        if (AllowedInput == AllowedItemInput.Nothing)
            return false;
        if (Entity.IsBoxed)
        {
            Parts.Show<ItemBoxView>().Shake();
            SoundEffects.Play(SoundController.Sounds.GrassOpen);
            return false;
        }
        Log.RunAndLogErrors(RespondToClick);
        return true;
    }

    public virtual void RespondToClick()
    {
        if (CanPlayClickAnimation())
            Animations.PlayClick();
    }

    public bool IsMergingPrevented() => !Locks.CanMerge || AllowedInput == AllowedItemInput.Nothing;

    /// <summary>Locks an item that is still flying to its cell, or unlocks a landed item.</summary>
    public void SetPlacedInCell(bool isPlaced)
    {
        if (isPlaced)
            Locks.ArriveAtCell();
        else
            Locks.LeaveCell();
        SetPointerEnabled(isPlaced);
        Sorting.ResetForPlacement();
    }

    /// <summary>Locks both items until the returned lock is disposed, so that they cannot be used while the dragged item disappears.</summary>
    public IDisposable LockForMerge(ItemControllerBase partner)
    {
        partner.Animations.FinishAll();
        Animations.EndLift();
        SetPointerEnabled(false);
        Locks.LeaveCell();
        return Locks.LockForMerge(partner.Locks);
    }

    /// <summary>Makes the item draggable, unless something keeps it on its cell.</summary>
    public void ResetDragStatus() =>
        PointerInput.SetDragStatus(Entity.IsMovable() ? ItemPointerInput.DragStatus.DEFAULT : ItemPointerInput.DragStatus.LOCKED);

    protected virtual ItemSorting CreateSorting() => new(this);

    protected virtual ItemDrag CreateDrag(OverlapTrigger overlapTrigger) => new(this, overlapTrigger);

    protected override void OnCreate()
    {
        PointerInput = Node.GetComponent<ItemPointerInput>()!;
        RunningAnimations = Node.GetComponent<RunningAnimations>()!;
        _pointerBlockingGroup = Node.GetComponent<Group>()!;
        var overlapTrigger = Node.GetComponent<OverlapTrigger>()!;
        overlapTrigger.Enabled = false;
        Sorting = CreateSorting();
        Drag = CreateDrag(overlapTrigger);
        ItemEffectsController = new ItemEffectsController(this);
        base.OnCreate();
    }

    protected override void OnDestroy()
    {
        IsInitialized = false;
        Animations.KillAll();
        base.OnDestroy();
    }
}
