/*
 * Shows the inventory of the current board and lets the player move items out of it. Initialize
 * stores the board and its saved inventory, prepares the tabs and selects the regular one. Changes
 * of tab, slots or items then go through UpdateCellsOfSelectedTab, which hides the existing cells,
 * refills those the tab needs and lays them out. Taking an item out sets a flag on the inventory,
 * which closing clears to highlight the items on the board.
 */
namespace RibbonRoom;

/// <summary>
/// The inventory popup, with slots that the player buys one by one and a second tab for archived spawners, which newer spawners have
/// replaced.
/// </summary>
public sealed partial class InventoryPopup : BasePopup, IReopensAfterShop
{
    private const int ColumnCount = 4,
        MinVisibleSlotCount = 16;
    private const float SecondsBeforeScrollToNewRow = 0.15f,
        ScrollToNewRowSeconds = 0.35f;

    public ScrollView ScrollArea = null!;
    public Layout CellsParent = null!;
    public ShopPackageView InventorySlotOfferView = null!;

    /// <summary>
    /// The position in this list is the cell index. Both tabs share these cells, and surplus ones
    /// are hidden rather than removed.
    /// </summary>
    private readonly List<InventoryCell> _inventoryCells = [];
    private InventoryEntity _inventory = null!;
    /// <summary>
    /// Stays null if there is no board scene, in which case the button's open look is skipped.
    /// </summary>
    private InventoryButton? _button;

    public BoardController Board { get; private set; } = null!;

    public override string GetNameForAnalytics() => _isSpawnerTabActive ? "spawner_inventory" : "inventory";

    public override bool ClosesAfterPurchase() => true;

    /// <summary>
    /// Reopening runs Initialize again, so the player comes back to the regular tab even after
    /// leaving from the spawner tab.
    /// </summary>
    public void ScheduleReopeningAfterShop() => PopupManager.OpenWhenIdle<InventoryPopup>(popup => popup.Initialize());

    public void Initialize()
    {
        Board = CurrentGame.ShownBoard!;
        _inventory = Board.SavedBoard.Inventory;
        InventorySlotOfferView.BoardReceivingContents = Board.BoardData;
        ShowGemCounterAboveBackground();
        InitializeTabs();
        // This also fills the cells, so Board and _inventory must be assigned before it.
        SelectTab(false);
        _button = BoardSceneController.Instance?.BoardScreenView.InventoryButton;
        _button?.ShowOpen(true);
    }

    public void UpdateCellsOfSelectedTab()
    {
        // ShowInventoryCell only turns cells on, so leftovers from the other tab or a longer list
        // would stay visible without this.
        foreach (var cell in _inventoryCells)
            cell.Node.SetActive(false);
        if (_isSpawnerTabActive)
            UpdateSpawnerCells();
        else
            UpdateRegularCells();
        var columns = CellsParent.Columns;
        // Places count visible cells only, so hidden ones in between don't break the rows. With
        // three columns, places 0 and 3 get a shelf three cells wide and the others get a width of
        // 0.
        foreach (var (place, cell) in _inventoryCells.Where(cell => cell.Node.Active).Index())
        {
            var isFirstInRow = place % columns == 0;
            cell.UpdateShelfImage(shelfWidthInCells: isFirstInRow ? columns : 0);
        }
        UpdateInventorySlotOffer();
        CellsParent.PlaceChildren();
    }

    public override void OnCloseClicked()
    {
        var hasPlayerTakenItemOut = _inventory.IsRemoveInventoryItem;
        if (hasPlayerTakenItemOut)
        {
            // Cleared so that a later close without another retrieval doesn't highlight anything.
            _inventory.IsRemoveInventoryItem = false;
            Board.Inventory.HighlightItemsTakenOut();
        }
        var isArchiveTutorialInterrupted =
            Tutorials.LastClosedStep is { Topic: TutorialStepId.OpenBagForArchive }
            && !Board.Tutorial.IsStepDone(TutorialStepId.ArchiveInfo);
        if (isArchiveTutorialInterrupted)
            Tutorials.DismissStepsOfSameTopic(TutorialStepId.OpenBagForArchive);
        base.OnCloseClicked();
    }

    /// <summary>Moves an item from a cell of this popup to the board. Returns false if the board is full.</summary>
    public bool TryTakeOut(ItemEntity item)
    {
        if (!Board.Inventory.TryTakeOut(item))
            return false;
        _inventory.IsRemoveInventoryItem = true;
        UpdateCellsOfSelectedTab();
        return true;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _button?.ShowOpen(false);
    }

    private void UpdateRegularCells()
    {
        var slotPrices = GetSlotGemPrices();
        var items = _inventory.InventoryItems;

        // If the inventory holds more items than its size, say 10 in 8 slots, all ten cells count
        // as owned and no item is hidden.
        var ownedSlotCount = Math.Max(_inventory.InventorySize, items.Count);
        var shownSlotCount = GetShownSlotCount(ownedSlotCount, slotPrices.Count);
        for (var i = 0; i < shownSlotCount; i++)
        {
            // Only the first slot after the owned ones has a price. The index is within the price
            // list, because GetShownSlotCount goes beyond the owned slots only as far as that list
            // reaches.
            var isForSale = i == ownedSlotCount;
            ShowInventoryCell(i)
                .InitializeItemSlot(
                    items.ElementAtOrDefault(i),
                    isLocked: i >= ownedSlotCount,
                    cellIndex: i,
                    unlockGemPrice: isForSale ? slotPrices[i] : null
                );
        }
    }

    /// <summary>
    /// With 30 prices, 5 owned slots show 16 cells, and 16 owned slots show 17, the last one for
    /// sale. With 18 prices and 20 owned slots, 20 are shown and none is for sale.
    /// </summary>
    private static int GetShownSlotCount(int ownedSlotCount, int maxSlotCount)
    {
        var wantedSlotCount = Math.Max(ownedSlotCount + 1, MinVisibleSlotCount);
        // All slots that the player owns are shown, even if the current price list has fewer entries.
        return Math.Max(ownedSlotCount, Math.Min(maxSlotCount, wantedSlotCount));
    }

    private InventoryCell ShowInventoryCell(int cellIndex)
    {
        // Creates every cell up to the index, so that list positions keep matching cell indexes.
        // New cells start hidden, as the caller may have skipped some of them.
        while (_inventoryCells.Count <= cellIndex)
        {
            var cell = ViewFactory.Create<InventoryCell>(nameof(InventoryCell), CellsParent.Node);
            cell.Node.Name = $"Slot{_inventoryCells.Count}";
            cell.InventoryPopup = this;
            cell.Node.SetActive(false);
            _inventoryCells.Add(cell);
        }
        _inventoryCells[cellIndex].Node.SetActive(true);
        return _inventoryCells[cellIndex];
    }
}
