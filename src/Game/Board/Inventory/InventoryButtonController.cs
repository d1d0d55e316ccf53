/*
 * Moves items between the board and the bag in two passes of the same event. The first pass, with
 * IsDone false, changes the inventory entity and the item's charging times; the event is then
 * raised again with IsDone true for other receivers, and this class ignores it.
 * InitializeInventory must run first, since without an entity both directions do nothing. The
 * remaining events only refresh the lock and count or switch the open look.
 */
namespace RibbonRoom;

/// <summary>The bag below the board. It writes the record when an item goes in or out, and then lets the board follow.</summary>
public sealed class InventoryButtonController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<BoardEvent.InitializeInventory>,
        IEventReceiver<BoardEvent.AddToInventory>,
        IEventReceiver<BoardEvent.RemoveFromInventory>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<BoardEvent.InventoryParticleActive>,
        IEventReceiver<CanvasEvent.InventoryPopupStatusChange>,
        IEventReceiver<BoardEvent.RevertMove>,
        IEventReceiver<AnimationController.AnimationLoopException>,
        IEventReceiver<EntityUpdateEvent.InventoryUpdated>
{
    public const int UnlockLevel = 2;
    /// <summary>
    /// Marks an item that has no charging time to resume. Any value of 0 or less is treated the
    /// same when the item is taken out.
    /// </summary>
    private const long NoTimeKept = -1;

    public Node InventoryLockImage = null!;
    public Picture InventoryImage = null!;
    public Sprite DefaultSprite = null!,
        OpenedSprite = null!;
    public NotificationBadgeNonLoop CountBadge = null!;

    private InventoryEntity? _inventoryEntity;
    private InventoryParticleController? _particles;

    private static BoardEntity Player => CurrentGame.Player!;

    /// <summary>
    /// The bag opens at exactly level 2. The null check comes first, so the player is not read
    /// before an inventory is set.
    /// </summary>
    public bool IsInventoryUnavailable() => _inventoryEntity == null || Player.User.Level < UnlockLevel;

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (e.BoardData.BoardConfigurableUIData is { Inventory: { } closed } skin)
            (InventoryImage.Sprite, DefaultSprite, OpenedSprite) = (closed, closed, skin.InventoryOpened ?? closed);
    }

    public void OnEvent(BoardEvent.InitializeInventory e)
    {
        Node.SetActive(!e.IsInventoryDisabled);
        if (e.IsInventoryDisabled)
            return;
        _inventoryEntity = e.EventEntity?.Inventory ?? e.BoardEntity.Inventory;
        _particles = new(e.BoardParticleFactory, Node);
        UpdateUI();
    }

    public void OnEvent(BoardEvent.AddToInventory e)
    {
        // Without the IsDone check, the event raised at the end would store the item again.
        if (e.IsDone || _inventoryEntity is not { } inventory)
            return;
        SetOpen(false);
        var (item, chains) = (e.Item.Entity, CurrentGame.Chains);
        // The shelf is tried first. An item accepted there skips the level and capacity checks
        // below, so it can be stored even when the bag is full.
        var shelved =
            inventory.GoesOnShelf(e.ItemData)
            && inventory.AddToSpawnerInventory(item, chains.GetItemLinkWithItemSet(e.ItemData.SetID)!, chains);
        if (!shelved)
        {
            if (IsInventoryUnavailable() || inventory.IsFull())
                return;
            // A player who stores an item outside the lesson has no more need of it, so both bag
            // lessons are skipped.
            if (ActiveIndex != TutorialIndex.StoreItem)
            {
                Lessons.Skip(TutorialIndex.StoreItem);
                Lessons.Skip(TutorialIndex.OpenBag);
            }
            inventory.AddToInventory(item);
        }
        // Keeps a duration instead of an end time, so charging stands still in the bag. If
        // charging would end at 10,000 and it is now 4,000, 6,000 is kept; taken out at 50,000,
        // the item finishes at 56,000.
        var left = item.ChargingFinishAtTick - DateUtils.CurrentMillisecond();
        item.NextRechargeAt = 0;
        item.InventoryRemainingChargingTick = IsCharging(item, e.ItemData) && left > 0 ? left : NoTimeKept;
        AnimationLoop.Named("Squash").StartAnim(InventoryImage.Node);
        // Raised last, so receivers find the item already stored and its times updated.
        EventBus<BoardEvent.AddToInventory>.Raise(e with { IsDone = true });
    }

    public void OnEvent(BoardEvent.RemoveFromInventory e)
    {
        if (e.IsDone || IsInventoryUnavailable())
            return;
        var item = e.ItemEntity;
        // Relies on the chest or spawner state being the same as when the item was stored.
        if (IsCharging(item, e.ItemData) && item.InventoryRemainingChargingTick > 0)
        {
            item.ChargingFinishAtTick = DateUtils.CurrentMillisecond() + item.InventoryRemainingChargingTick;
            item.InventoryRemainingChargingTick = NoTimeKept;
        }
        _inventoryEntity!.RemoveFromInventory(item, e.IsFromShelf);
        // A new event instead of a copy: IsFromShelf is not passed on.
        EventBus<BoardEvent.RemoveFromInventory>.Raise(new(item, e.ItemData, IsDone: true));
    }

    public void OnEvent(BoardEvent.InventoryParticleActive e)
    {
        if (!IsInventoryUnavailable())
            SetOpen(e.IsActive);
    }

    public void OnEvent(TaskEvent.LevelUpDismissed e) => UpdateUI();

    public void OnEvent(EntityUpdateEvent.InventoryUpdated e) => UpdateUI();

    /// <summary>
    /// The popup changes only the picture. The particle loop belongs to SetOpen.
    /// </summary>
    public void OnEvent(CanvasEvent.InventoryPopupStatusChange e) => ChangeSprite(e.IsOpened);

    /// <summary>
    /// Closes the bag without checking whether it is available, as does the handler for animation
    /// exceptions.
    /// </summary>
    public void OnEvent(BoardEvent.RevertMove e) => SetOpen(false);

    public void OnEvent(AnimationController.AnimationLoopException e) => SetOpen(false);

    /// <summary>
    /// The item data must allow keeping the time, and either a chest is charging or a spawner has
    /// run out of capacity.
    /// </summary>
    private static bool IsCharging(ItemEntity item, BoardItemData data) =>
        data.StoreInventoryRemainingTime() && (item.ChestState == ChestState.CHARGING || item.SpawnerState == SpawnerState.NO_CAPACITY);

    private void UpdateUI()
    {
        var stored = _inventoryEntity?.InventoryItems.Count ?? 0;
        InventoryLockImage.SetActive(IsInventoryUnavailable());
        CountBadge.ShowCount(stored);
    }

    private void ChangeSprite(bool open) => InventoryImage.Sprite = open ? OpenedSprite : DefaultSprite;

    private void SetOpen(bool active)
    {
        ChangeSprite(active);
        if (active)
            _particles?.StartAdditionToInventoryLoop();
        else
            _particles?.StopAdditionToInventoryLoop();
    }
}
