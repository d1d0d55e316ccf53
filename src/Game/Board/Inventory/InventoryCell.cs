namespace RibbonRoom;

/// <summary>A cell of the inventory popup: a slot for any item, or the place of an archived spawner on the spawner tab.</summary>
public sealed class InventoryCell : Component
{
    private const float UnavailableSlotAlpha = 0.35f;

    public Button CellButton = null!;
    public Node InfoButton = null!,
        SlotForSaleMarker = null!,
        LockImage = null!,
        ShelfImage = null!;
    public Picture SlotImage = null!,
        ItemImage = null!;
    public Label SlotPriceText = null!,
        UnlockLevelText = null!;

    private ItemEntity? _itemEntity;
    private BoardItemData? _boardItemData;

    public InventoryPopup InventoryPopup { private get; set; } = null!;

    public bool IsLocked { get; private set; } = true;

    public int CellIndex { get; private set; }

    public int UnlockGemPrice { get; private set; }

    private BoardController Board => InventoryPopup.Board;

    /// <summary>Returns true if the player can buy this slot now.</summary>
    public bool IsSlotForSale() => SlotForSaleMarker.Active;

    /// <summary>Draws the shelf below a row of cells. The first cell of each row draws the whole shelf.</summary>
    /// <param name="shelfWidthInCells">For the first cell of a row, the number of cells in a full row. For all other cells, 0.</param>
    public void UpdateShelfImage(int shelfWidthInCells)
    {
        ShelfImage.SetActive(shelfWidthInCells > 0);
        ShelfImage.AnchorMax = new(shelfWidthInCells, 0);
    }

    /// <param name="unlockGemPrice">Null if the slot is already owned or cannot be bought yet.</param>
    public void InitializeItemSlot(ItemEntity? item, bool isLocked, int cellIndex, int? unlockGemPrice)
    {
        var isForSale = unlockGemPrice != null;
        var isUnavailable = isLocked && !isForSale;
        IsLocked = isLocked;
        CellIndex = cellIndex;
        UnlockGemPrice = unlockGemPrice ?? 0;
        ShowItem(item);
        ItemImage.Sprite = _boardItemData?.Image;
        ItemImage.Alpha = 1;
        SlotForSaleMarker.SetActive(isForSale);
        SlotPriceText.Text = NumberFormatter.Format(unlockGemPrice);
        SlotImage.Alpha = isUnavailable ? UnavailableSlotAlpha : 1;
        LockImage.SetActive(isUnavailable);
        UnlockLevelText.Node.SetActive(false);
        CellButton.Interactable = item != null || isForSale;
    }

    public void InitializeSpawnerSlot(ItemEntity? item, BoardItemData highestLevelSpawner, ItemChainVersion chainVersion, int cellIndex)
    {
        IsLocked = Board.PlayerSave.User.Level < chainVersion.ArchivedAtPlayerLevel;
        CellIndex = cellIndex;
        ShowItem(item);
        ItemImage.Sprite = (_boardItemData ?? highestLevelSpawner).Image;
        ItemImage.Alpha = IsLocked || item == null ? UnavailableSlotAlpha : 1;
        SlotForSaleMarker.SetActive(false);
        SlotImage.Alpha = 1;
        LockImage.SetActive(false);
        UnlockLevelText.Node.SetActive(IsLocked);
        UnlockLevelText.Text = Localizer.GetText("key_unlocksatlevel_lower", chainVersion.ArchivedAtPlayerLevel);
        CellButton.Interactable = item != null;
    }

    public void OnInventoryCellClick()
    {
        if (IsSlotForSale())
        {
            InventoryPopup.BuySlot(this);
        }
        else if (_itemEntity is { } item && _boardItemData != null)
        {
            if (!InventoryPopup.TryTakeOut(item))
                Board.WarningTextPresenter.Show(Node.WorldPosition, Localizer.GetText("key_warning_boardfull"));
        }
    }

    public void OnInventoryInfoClick()
    {
        if (_itemEntity is { } item)
            ItemTreePopup.Open(item.ToItemInfo(), item);
    }

    private void ShowItem(ItemEntity? item)
    {
        var changed = _itemEntity != null && item != null && item != _itemEntity;
        _itemEntity = item;
        _boardItemData = item == null ? null : Board.FindItemData(item.SetID, item.Level);
        InfoButton.SetActive(item != null);
        if (changed)
            AnimationPreset.GetByName("Squash").StartAnimation(ItemImage.Node);
    }
}
