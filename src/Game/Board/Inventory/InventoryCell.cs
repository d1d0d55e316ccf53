namespace RibbonRoom;

/// <summary>One place in the bag: a slot for any item, or a spawner's own place on the shelf.</summary>
public sealed class InventoryCell : Component
{
    private const float AbsentAlpha = 0.35f;

    public Button Parent = null!;
    public Node InfoButton = null!,
        BuyNewSlot = null!,
        Lock = null!,
        Shelf = null!;
    public Picture SlotImage = null!,
        ItemImage = null!;
    public Label SlotPrice = null!,
        UnlockText = null!;

    private ItemEntity? _itemEntity;
    private BoardItemData? _boardItemData;
    private bool _isOnShelf;

    public InventoryPopup Bag { private get; set; } = null!;

    public bool IsLocked { get; private set; } = true;

    public int Index { get; private set; }

    public int UnlockGemPrice { get; private set; }

    private static BoardController Board => CurrentGame.ShownBoard!;

    /// <summary>Whether this is the slot that is for sale.</summary>
    public bool IsForSale() => BuyNewSlot.Active;

    /// <summary>The first cell of a row bears the shelf for all of it, also where the row is not full.</summary>
    /// <param name="cells">How many a row has; 0 for all but the first.</param>
    public void ArrangeShelf(int cells)
    {
        Shelf.SetActive(cells > 0);
        Shelf.AnchorMax = new(cells, 0);
    }

    /// <param name="unlockGemPrice">None for a slot that cannot be bought yet, or is the player's.</param>
    public void InitializeRegular(ItemEntity? item, bool isLocked, int index, int? unlockGemPrice)
    {
        (IsLocked, Index, UnlockGemPrice, _isOnShelf) = (isLocked, index, unlockGemPrice ?? 0, false);
        Hold(item);
        ItemImage.Sprite = _boardItemData?.Image;
        ItemImage.Alpha = 1;
        BuyNewSlot.SetActive(unlockGemPrice != null);
        SlotPrice.Text = $"{unlockGemPrice}";
        SlotImage.Alpha = isLocked && unlockGemPrice == null ? AbsentAlpha : 1;
        Lock.SetActive(isLocked && unlockGemPrice == null);
        UnlockText.Node.SetActive(false);
        Parent.Interactable = item != null || IsForSale();
    }

    public void InitializeSpawner(ItemEntity? item, BoardItemData topSpawner, ItemLinkModel link, int index)
    {
        (IsLocked, Index, _isOnShelf) = (Board.BoardEntity.User.Level < link.ArchiveLevel, index, true);
        Hold(item);
        ItemImage.Sprite = (_boardItemData ?? topSpawner).Image;
        ItemImage.Alpha = IsLocked || item == null ? AbsentAlpha : 1;
        BuyNewSlot.SetActive(false);
        SlotImage.Alpha = 1;
        Lock.SetActive(false);
        UnlockText.Node.SetActive(IsLocked);
        UnlockText.Text = Localizer.Text("key_unlocksatlevel_lower", link.ArchiveLevel);
        Parent.Interactable = item != null;
    }

    public void OnInventoryCellClick()
    {
        if (IsForSale())
        {
            Bag.BuySlot(this);
        }
        else if (_itemEntity is { } item && _boardItemData is { } data)
        {
            if (Board.FreePositions().Any())
                EventBus<BoardEvent.RemoveFromInventory>.Raise(new(item, data, IsDone: false, _isOnShelf));
            else
                Board.WarningTextFactory.Throw(Node.WorldPosition, Localizer.Text("key_warning_boardfull"));
        }
    }

    public void OnInventoryInfoClick()
    {
        if (_itemEntity is { } item)
            ItemTreePopup.Open(item.ToItemInfo(), item);
    }

    private void Hold(ItemEntity? item)
    {
        var changed = _itemEntity != null && item != null && item != _itemEntity;
        (_itemEntity, _boardItemData) = (item, item == null ? null : Board.FindItemData(item.SetID, item.Level));
        InfoButton.SetActive(item != null);
        if (changed)
            AnimationLoop.Named("Squash").StartAnim(ItemImage.Node);
    }
}
