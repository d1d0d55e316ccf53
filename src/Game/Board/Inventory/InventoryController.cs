/*
 * Carries out storing and taking out in the save, then passes the event on to the board with
 * IsInventoryAlreadyUpdated set, which also keeps this class from handling it twice. Storing tries
 * the spawner shelf, then a normal slot; taking out first needs a free cell. Charging is paused on
 * the way in and resumed on the way out. InventoryInitialized supplies the inventory and the
 * highlight, and until then requests to move items are ignored.
 */
namespace RibbonRoom;

/// <summary>
/// The inventory button below the board. When an item is stored or taken out, the button moves it in the save and then raises the same event
/// again for the board, which shows the change.
/// </summary>
public sealed class InventoryController
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<BoardEvents.InventoryInitialized>,
        IEventReceiver<BoardEvents.AddItemToInventory>,
        IEventReceiver<BoardEvents.RemoveItemFromInventory>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<BoardEvents.InventoryHighlightChanged>,
        IEventReceiver<ScreenEvents.InventoryPopupToggled>,
        IEventReceiver<BoardEvents.ItemReturnToCellStarted>,
        IEventReceiver<RunningAnimations.AnimationStartFailed>,
        IEventReceiver<PlayerDataEvents.InventoryUpdated>
{
    public const int InventoryUnlockLevel = 2;
    /// <summary>
    /// Stored when nothing remains to be charged. ResumeCharging accepts only values above 0, so it
    /// leaves such an item alone.
    /// </summary>
    private const long RemainingChargeMsIfNotCharging = -1;

    public Node InventoryLockImage = null!;
    public Picture InventoryImage = null!;
    public Sprite DefaultSprite = null!,
        OpenInventorySprite = null!;
    public SimpleNotificationBadge StoredItemCountBadge = null!;

    private InventoryEntity? _inventoryEntity;
    private InventoryDropHighlight? _dropHighlight;

    private static PlayerSave Player => CurrentGame.Player!;

    public bool IsInventoryUnavailable() => _inventoryEntity == null || Player.User.Level < InventoryUnlockLevel;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (e.BoardData.BoardConfigurableUIData is { Inventory: { } closed } skin)
        {
            InventoryImage.Sprite = closed;
            DefaultSprite = closed;
            OpenInventorySprite = skin.InventoryOpened ?? closed;
        }
    }

    public void OnEvent(BoardEvents.InventoryInitialized e)
    {
        Node.SetActive(!e.IsInventoryDisabled);
        if (e.IsInventoryDisabled)
            return;
        // Boards of an event with its own inventory use that one; otherwise the player's inventory
        // is used.
        _inventoryEntity = e.EventEntity?.Inventory ?? e.PlayerSave.Inventory;
        _dropHighlight = new(e.BoardParticleFactory, Node);
        UpdateInventoryButton();
    }

    /// <summary>
    /// The order matters: the item is moved in the save first, then its charging is paused, and the
    /// board is told last. If the item fits nowhere, only the highlight is removed and no second
    /// event is raised.
    /// </summary>
    public void OnEvent(BoardEvents.AddItemToInventory e)
    {
        if (e.IsInventoryAlreadyUpdated || _inventoryEntity == null)
            return;
        Log.RunAndLogErrors(() => SetHighlighted(false));
        var item = e.Item.Entity;
        var position = e.Item.GetBoardPosition().SavedPosition;
        // The slot is tried only if the shelf does not take the item, so it never lands in both.
        var isStored =
            TryStoreOnSpawnerShelf(_inventoryEntity, item, e.ItemData, position) || TryStoreInSlot(_inventoryEntity, item, position);
        if (!isStored)
            return;

        // The item is already stored at this point. Errors in charging or animation are therefore
        // only logged, so that the board still hears of the change.
        Log.RunAndLogErrors(() => PauseCharging(item, e.ItemData));
        Log.RunAndLogErrors(() => AnimationPreset.GetByName("Squash").StartAnimation(InventoryImage.Node));
        var eventForBoard = e with { IsInventoryAlreadyUpdated = true };
        EventBus<BoardEvents.AddItemToInventory>.Raise(eventForBoard);
    }

    private static bool TryStoreOnSpawnerShelf(
        InventoryEntity inventory,
        ItemEntity item,
        BoardItemData data,
        BoardPositionEntity oldPosition
    )
    {
        // False here is no failure: the caller goes on to try a normal slot.
        if (!inventory.CanAddToSpawnerShelf(data))
            return false;
        var chains = CurrentGame.ItemChains;
        return inventory.TryAddToSpawnerShelf(item, chains.FindChainVersionOfItemSet(data.SetID)!, chains, oldPosition);
    }

    private bool TryStoreInSlot(InventoryEntity inventory, ItemEntity item, BoardPositionEntity oldPosition)
    {
        // The level and capacity limits apply only to slots. The shelf is tried before this check.
        if (IsInventoryUnavailable() || inventory.IsFull())
            return false;
        // Reached only when a slot is certain to be used, so a refused item or one on the shelf
        // does not skip the tutorial.
        CurrentGame.ShownBoard!.Tutorial.SkipInventoryTutorialUnlessActive();
        inventory.AddToInventory(item, oldPosition);
        return true;
    }

    public void OnEvent(BoardEvents.RemoveItemFromInventory e)
    {
        if (e.IsInventoryAlreadyUpdated || IsInventoryUnavailable())
            return;
        var item = e.ItemEntity;
        // The cell is chosen before anything changes. With a full board or no shown board, the
        // item stays in the inventory and no event follows.
        if (CurrentGame.ShownBoard?.Grid.PickFreePosition() is not { } newPosition)
            return;
        _inventoryEntity!.MoveToBoard(item, e.IsFromSpawnerShelf, newPosition);
        Log.RunAndLogErrors(() => ResumeCharging(item, e.ItemData));
        // Built anew, so IsFromSpawnerShelf is not handed on to the receivers.
        var eventForBoard = new BoardEvents.RemoveItemFromInventory(item, e.ItemData, IsInventoryAlreadyUpdated: true);
        EventBus<BoardEvents.RemoveItemFromInventory>.Raise(eventForBoard);
    }

    private static void PauseCharging(ItemEntity item, BoardItemData data)
    {
        // Negative once the end time has passed. With an end at 90,000 and the clock at 75,000,
        // 15,000 ms are kept; at 95,000 the result is -5,000 and the marker -1 is stored instead.
        var remainingChargeMs = item.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds();
        var keepsRemainingTime = IsItemCharging(item, data) && remainingChargeMs > 0;
        // Cleared for every stored item, whether it is charging or not.
        item.NextRechargeAt = 0;
        item.InventoryRemainingChargingTick = keepsRemainingTime ? remainingChargeMs : RemainingChargeMsIfNotCharging;
    }

    private static void ResumeCharging(ItemEntity item, BoardItemData data)
    {
        // Checks the same chest and spawner states as PauseCharging, so they must not change while
        // the item is stored.
        if (!IsItemCharging(item, data) || item.InventoryRemainingChargingTick <= 0)
            return;
        // Counts the kept time from now: 15,000 ms resumed at 200,000 end at 215,000. Resetting
        // the kept time afterwards prevents it from being applied a second time.
        item.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + item.InventoryRemainingChargingTick;
        item.InventoryRemainingChargingTick = RemainingChargeMsIfNotCharging;
    }

    public void OnEvent(BoardEvents.InventoryHighlightChanged e)
    {
        if (!IsInventoryUnavailable())
            SetHighlighted(e.IsHighlighted);
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => UpdateInventoryButton();

    public void OnEvent(PlayerDataEvents.InventoryUpdated e) => UpdateInventoryButton();

    /// <summary>
    /// Shows the open picture while the popup is open, without starting the drop highlight.
    /// </summary>
    public void OnEvent(ScreenEvents.InventoryPopupToggled e) => UpdateInventoryImage(e.IsOpened);

    /// <summary>
    /// An item going back to its cell was not stored, so the button must not stay open. This works
    /// before initialization too, as a missing highlight is skipped.
    /// </summary>
    public void OnEvent(BoardEvents.ItemReturnToCellStarted e) => SetHighlighted(false);

    public void OnEvent(RunningAnimations.AnimationStartFailed e) => SetHighlighted(false);

    /// <summary>
    /// Both storing and taking out depend on this test. Items whose data does not pause charging
    /// keep their original end time, which goes on running in the inventory.
    /// </summary>
    private static bool IsItemCharging(ItemEntity item, BoardItemData data) =>
        data.PausesChargingInInventory() && (item.ChestState == ChestState.CHARGING || item.SpawnerState == SpawnerState.NO_CAPACITY);

    private void UpdateInventoryButton()
    {
        // Counts only InventoryItems, and shows 0 as long as there is no inventory.
        var stored = _inventoryEntity?.InventoryItems.Count ?? 0;
        InventoryLockImage.SetActive(IsInventoryUnavailable());
        StoredItemCountBadge.ShowCount(stored);
    }

    private void UpdateInventoryImage(bool isOpen) => InventoryImage.Sprite = isOpen ? OpenInventorySprite : DefaultSprite;

    private void SetHighlighted(bool isHighlighted)
    {
        UpdateInventoryImage(isHighlighted);
        if (isHighlighted)
            _dropHighlight?.ShowHighlight();
        else
            _dropHighlight?.HideHighlight();
    }
}
