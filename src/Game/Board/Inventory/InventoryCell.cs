namespace RibbonRoom;

/// <summary>One place in the bag: a slot for any item, or a spawner's own place on the shelf.</summary>
public sealed class InventoryCell : Component
{
    private const float UnavailableAlpha = 0.35f;

    public Button CellButton = null!;
    public Node InfoButton = null!,
        BuySlotMarker = null!,
        LockImage = null!,
        ShelfImage = null!;
    public Picture SlotImage = null!,
        ItemImage = null!;
    public Label SlotPrice = null!,
        UnlockText = null!;

    private ItemEntity? _itemEntity;
    private BoardItemData? _boardItemData;
    private bool _isOnShelf;

    public InventoryPopup InventoryPopup { private get; set; } = null!;

    public bool IsLocked { get; private set; } = true;

    public int Index { get; private set; }

    public int UnlockGemPrice { get; private set; }

    private static BoardController Board => CurrentGame.ShownBoard!;

    /// <summary>Whether this is the slot that is for sale.</summary>
    public bool IsSlotForSale() => BuySlotMarker.Active;

    /// <summary>The first cell of a row bears the shelf for all of it, also where the row is not full.</summary>
    /// <param name="cellsInRow">How many a row has; 0 for all but the first.</param>
    public void UpdateShelf(int cellsInRow)
    {
        ShelfImage.SetActive(cellsInRow > 0);
        ShelfImage.AnchorMax = new(cellsInRow, 0);
    }

    /// <param name="unlockGemPrice">None for a slot that cannot be bought yet, or is the player's.</param>
    public void InitializeItemSlot(ItemEntity? item, bool isLocked, int index, int? unlockGemPrice)
    {
        IsLocked = isLocked;
        Index = index;
        UnlockGemPrice = unlockGemPrice ?? 0;
        _isOnShelf = false;
        SetItem(item);
        ItemImage.Sprite = _boardItemData?.Image;
        ItemImage.Alpha = 1;
        BuySlotMarker.SetActive(unlockGemPrice != null);
        SlotPrice.Text = $"{unlockGemPrice}";
        SlotImage.Alpha = isLocked && unlockGemPrice == null ? UnavailableAlpha : 1;
        LockImage.SetActive(isLocked && unlockGemPrice == null);
        UnlockText.Node.SetActive(false);
        CellButton.Interactable = item != null || IsSlotForSale();
    }

    public void InitializeSpawnerSlot(ItemEntity? item, BoardItemData topSpawner, ItemLinkModel link, int index)
    {
        IsLocked = Board.BoardEntity.User.Level < link.ArchiveLevel;
        Index = index;
        _isOnShelf = true;
        SetItem(item);
        ItemImage.Sprite = (_boardItemData ?? topSpawner).Image;
        ItemImage.Alpha = IsLocked || item == null ? UnavailableAlpha : 1;
        BuySlotMarker.SetActive(false);
        SlotImage.Alpha = 1;
        LockImage.SetActive(false);
        UnlockText.Node.SetActive(IsLocked);
        UnlockText.Text = Localizer.GetText("key_unlocksatlevel_lower", link.ArchiveLevel);
        CellButton.Interactable = item != null;
    }

    public void OnInventoryCellClick()
    {
        if (IsSlotForSale())
        {
            InventoryPopup.BuySlot(this);
        }
        else if (_itemEntity is { } item && _boardItemData is { } data)
        {
            if (Board.GetFreePositions().Any())
                EventBus<BoardEvents.RemoveFromInventory>.Raise(new(item, data, IsInventoryUpdated: false, _isOnShelf));
            else
                Board.WarningTextFactory.Show(Node.WorldPosition, Localizer.GetText("key_warning_boardfull"));
        }
    }

    public void OnInventoryInfoClick()
    {
        if (_itemEntity is { } item)
            ItemTreePopup.Open(item.ToItemInfo(), item);
    }

    private void SetItem(ItemEntity? item)
    {
        var changed = _itemEntity != null && item != null && item != _itemEntity;
        _itemEntity = item;
        _boardItemData = item == null ? null : Board.FindItemData(item.SetID, item.Level);
        InfoButton.SetActive(item != null);
        if (changed)
            AnimationLoop.Named("Squash").StartAnimation(ItemImage.Node);
    }
}
