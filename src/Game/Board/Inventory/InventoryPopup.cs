namespace RibbonRoom;

/// <summary>The open bag: slots that are bought one by one, and on a second tab the shelf of retired spawners.</summary>
public sealed partial class InventoryPopup : BasePopup, IReturnsAfterShop, IEventReceiver<BoardEvent.RemoveFromInventory>
{
    private const int Columns = 4,
        LeastShownSlots = 16;
    private const float RowRevealDelay = 0.15f,
        RowRevealSeconds = 0.35f;

    public ScrollView ScrollArea = null!;
    public Layout CellsParent = null!;
    public PackageView SlotOffer = null!;

    private readonly List<InventoryCell> _inventoryCells = [];
    private BoardController _board = null!;
    private InventoryEntity _inventory = null!;

    public override string GetName() => _spawnerTabActive ? "spawner_inventory" : "inventory";

    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    public void OpenAgainLater() => PopupManager.OpenLater<InventoryPopup>(popup => popup.Initialize());

    public void Initialize()
    {
        var boardController = CurrentGame.ShownBoard!;
        (_board, _inventory) = (boardController, boardController.GetInventoryEntity());
        SlotOffer.Board = _board.BoardData;
        LiftGemCounter();
        InitializeTabs();
        ShowShelf(false);
        EventBus<CanvasEvent.InventoryPopupStatusChange>.Raise(new(IsOpened: true));
    }

    public List<int> GetInventoryPriceList() =>
        (_board.IsEventBoard ? _board.Features.BoardWeekHandler?.Current?.InventoryPriceList : null)
        ?? CurrentGame.Balance.BalanceInitialBoardConfig.InventoryPriceList;

    public void RefreshLayout()
    {
        foreach (var cell in _inventoryCells)
            cell.Node.SetActive(false);
        if (_spawnerTabActive)
            RefreshSpawnerLayout();
        else
            RefreshRegularLayout();
        var columns = CellsParent.Columns;
        foreach (var (place, cell) in _inventoryCells.Where(cell => cell.Node.Active).Index())
            cell.ArrangeShelf(place % columns == 0 ? columns : 0);
        ArrangeOfferActivity();
        CellsParent.Apply();
    }

    public override void ClosePopupClick()
    {
        if (_inventory.IsRemoveInventoryItem)
        {
            _inventory.IsRemoveInventoryItem = false;
            _board.BoardParticleController.StartRemoveFromInventoryLoop();
        }
        if (
            TutorialController.LastActiveTutorial is { Topic: TutorialIndex.OpenBagForArchive }
            && !_board.IsStepDone(TutorialIndex.ArchiveInfo)
        )
            TutorialController.Instance.Leave(TutorialIndex.OpenBagForArchive);
        base.ClosePopupClick();
    }

    public void OnEvent(BoardEvent.RemoveFromInventory e)
    {
        if (!e.IsDone)
            return;
        _inventory.IsRemoveInventoryItem = true;
        RefreshLayout();
    }

    public void BuySlot(InventoryCell cell)
    {
        var price = cell.UnlockGemPrice;
        if (!Wallet.Spend(CollectableType.Gem, price, $"inventory_{_inventory.InventorySize + 1}"))
        {
            PopupManager.SendToShopForGems(this, new(price, $"inventory_{_inventory.InventorySize}", IsInventory: true));
            return;
        }
        _inventory.IncreaseInventorySize(1);
        SoundRaiser.RaiseButtonPress();
        RefreshLayout();
        AnimationLoop.Named("Arrive").StartAnim(cell.SlotImage.Node);
        Effects.Play("HitBurst", cell.SlotImage.Node.WorldPosition);
        if (cell.Index % Columns == Columns - 1)
        {
            Tween
                .Value(() => ScrollArea.VerticalPosition, at => ScrollArea.VerticalPosition = at, 0, RowRevealSeconds, Node)
                .With(Ease.OutCubic)
                .Delay(RowRevealDelay);
        }
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        EventBus<CanvasEvent.InventoryPopupStatusChange>.Raise(new(IsOpened: false));
    }

    /// <summary>The package of slots is offered when the bag is all but full and can still grow by that many.</summary>
    private void ArrangeOfferActivity()
    {
        var package = IAPController.TakesPayments ? IAPController.GetIAPConfig().GetInventorySlotPackage() : null;
        SlotOffer.Node.SetActive(
            !_spawnerTabActive
                && _inventory.InventoryItems.Count > _inventory.InventorySize - 2
                && _inventory.InventorySize + package?.Contents.Slots <= _board.BoardData.InventoryCellCount
        );
        if (SlotOffer.Node.Active)
            SlotOffer.Initialize(package!);
    }

    private void RefreshRegularLayout()
    {
        var (prices, items, size) = (GetInventoryPriceList(), _inventory.InventoryItems, _inventory.InventorySize);

        // A price list that has become shorter must not hide what the player owns.
        var owned = Math.Max(size, items.Count);
        var shown = Math.Max(owned, Math.Min(prices.Count, Math.Max(owned + 1, LeastShownSlots)));
        for (var i = 0; i < shown; i++)
            ShowCell(i).InitializeRegular(items.ElementAtOrDefault(i), i >= owned, i, i == owned ? prices[i] : null);
    }

    private InventoryCell ShowCell(int index)
    {
        while (_inventoryCells.Count <= index)
        {
            _inventoryCells.Add(Views.Create<InventoryCell>(nameof(InventoryCell), CellsParent.Node));
            _inventoryCells[^1].Node.Name = $"Slot{_inventoryCells.Count - 1}";
            _inventoryCells[^1].Bag = this;
            _inventoryCells[^1].Node.SetActive(false);
        }
        _inventoryCells[index].Node.SetActive(true);
        return _inventoryCells[index];
    }
}
