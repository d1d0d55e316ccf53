/*
 * Keeps the inventory button in step with the board, the player's level and the number of stored
 * items. BoardInitialized has to come first, because it picks the sprites and the inventory that
 * the other methods read. Later events only refresh the lock and the count, or end the drop
 * highlight. Storing an item happens elsewhere; here only its animation is played.
 */
namespace RibbonRoom;

/// <summary>The button below the board that opens the inventory. Items that are dropped on it are stored.</summary>
public sealed class InventoryButton
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<PlayerDataEvents.InventoryUpdated>
{
    public Node InventoryLockImage = null!;
    public Picture InventoryImage = null!;
    public Sprite DefaultSprite = null!,
        OpenInventorySprite = null!;
    public SimpleNotificationBadge StoredItemCountBadge = null!;

    /// <summary>
    /// Null until a board that shows its inventory is initialized. Until then the button counts as
    /// locked.
    /// </summary>
    private InventoryEntity? _inventory;
    private InventoryDropHighlight? _dropHighlight;

    public Button Button => Node.GetComponent<Button>()!;

    /// <summary>True if the board has an inventory and the player has reached the level for it.</summary>
    public bool IsInventoryUnlocked => _inventory != null && CurrentGame.Player!.User.Level >= ItemStorage.UnlockLevel;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        // Skins without a closed picture keep the current sprites. If only the opened picture is
        // missing, the closed one serves for both states.
        if (e.BoardData.BoardConfigurableUIData is { Inventory: { } closed } skin)
        {
            DefaultSprite = closed;
            OpenInventorySprite = skin.InventoryOpened ?? closed;
            // Must follow the assignments above, because ShowOpen reads the new sprites.
            ShowOpen(false);
        }
        Node.SetActive(e.BoardData.ShowInventory);
        if (!e.BoardData.ShowInventory)
            return;
        // An event's own inventory takes precedence over the one in the player's save.
        _inventory = e.EventEntity?.Inventory ?? e.PlayerSave.Inventory;
        UpdateLockAndItemCount();
    }

    public void OnEvent(BoardEvents.ItemDragStopped e) => SetDropHighlightShown(false);

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => UpdateLockAndItemCount();

    public void OnEvent(PlayerDataEvents.InventoryUpdated e) => UpdateLockAndItemCount();

    public void ShowOpen(bool isOpen) => InventoryImage.Sprite = isOpen ? OpenInventorySprite : DefaultSprite;

    /// <summary>Highlights the button while the player drags an item over it.</summary>
    public void SetDropHighlightShown(bool isShown)
    {
        // While locked, the call is ignored for hiding as well as for showing.
        if (!IsInventoryUnlocked)
            return;
        ShowOpen(isShown);
        if (isShown)
        {
            // Created on the first highlight, when a board must be shown, and reused afterwards.
            _dropHighlight ??= new(CurrentGame.ShownBoard!.MergeParticleController.BoardParticleFactory, Node);
            _dropHighlight.ShowHighlight();
        }
        else
            _dropHighlight?.HideHighlight();
    }

    public void PlayItemStoredAnimation() => AnimationPreset.GetByName("Squash").StartAnimation(InventoryImage.Node);

    private void UpdateLockAndItemCount()
    {
        InventoryLockImage.SetActive(!IsInventoryUnlocked);
        StoredItemCountBadge.ShowCount(_inventory?.InventoryItems.Count ?? 0);
    }
}
