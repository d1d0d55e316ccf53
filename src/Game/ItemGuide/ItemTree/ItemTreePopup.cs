using static RibbonRoom.RelatedItemsFinder;

namespace RibbonRoom;

/// <summary>What the information popup was opened for.</summary>
/// <param name="ItemEntity">The very item, if she has one.</param>
/// <param name="Goal">The goal on a card that she asked about.</param>
/// <param name="IsFromShop">The shop lies beneath.</param>
public sealed record ItemTreePopupContext(ItemInfo ItemInfo, ItemEntity? ItemEntity, BoardTaskGoal? Goal, bool IsFromShop);

/// <summary>Tells all about one item: its merge chain, where it comes from or what it gives, and what its next level adds.</summary>
public sealed partial class ItemTreePopup : BasePopup, IReopensAfterShop
{
    private const float TitleHeight = 230,
        MinPopupHeight = 800,
        MaxPopupHeight = 1700;
    private const int CellsPerRow = 4,
        FirstCoffeeMachineLevel = 6;

    public Layout PanelsLayout = null!;

    private readonly List<ItemTreePanel> _panels = [];
    private readonly List<BoardItemData> _relatedItems = [];
    private ItemTreePopupContext _context = null!;
    private BoardItemSetData _itemSet = null!;
    private BoardItemData _item = null!;
    private bool _showsChances;

    private static ItemCollectionHandler? ItemCollection => ItemCollectionHandler.Current;

    public override string GetReportedName() => "info";

    /// <inheritdoc cref="ItemTreePopupContext"/>
    public static void Open(ItemInfo item, ItemEntity? entity = null, BoardTaskGoal? goal = null, bool isFromShop = false) =>
        PopupManager.Open<ItemTreePopup>(popup => popup.Initialize(new(item, entity, goal, isFromShop)));

    public void ReopenAfterShop() => PopupManager.OpenWhenIdle<ItemTreePopup>(popup => popup.Initialize(_context));

    public void Initialize(ItemTreePopupContext context)
    {
        var board = CurrentGame.ShownBoard!;
        var info = (_context = context).ItemInfo;
        LogManager.Log($"Item Popup Opened: {info}");
        var boardData = board.BoardData.GetExactItemData(info, skipWarning: true) != null ? board.BoardData : CurrentGame.MainBoardData;
        if (boardData.GetExactItemData(info) is not { } item)
        {
            Close();
            return;
        }

        (_item, _itemSet) = (item, boardData.GetExactItemSet(item.SetID)!);
        TitleText!.Text = Localizer.Instance.GetItemSetName(_itemSet);
        var isDiscoveryBox = board.GetDiscoveryBoxIds().Contains(item.SetID);
        var box = (item as BoardItemPerishableSpawner)?.Config;
        _showsChances = box?.ShowItemPercentages == true;
        if (_showsChances)
            AddPanel<ItemTreeChestContentsPanel>().ShowItemCount(box!.Capacity);
        else
            AddMergeChain();
        AddTip();
        if (isDiscoveryBox || NeedsDescription(_item, _itemSet))
            AddPanel<ItemTreeDescriptionPanel>().DescriptionText.Text = Localizer.Instance.GetItemSetDescription(_itemSet);
        if (
            !isDiscoveryBox
            && !IsUnfinishedMachine(item)
            && !(board.IsEventBoard && item is BoardItemProgressive && _itemSet.Items.Count == 2)
        )
        {
            AddRelatedItems(new RelatedItemsFinder(board).FindProductsOrSources(info));
            AddNextLevelProducts();
        }
        AddShopButton();

        foreach (var group in _panels.OrderBy(group => group.GetPanelOrder()))
            group.Node.MoveToFront();
        PanelsLayout.PlaceChildren();
        Node.Size = Node.Size.WithY(Math.Clamp(PanelsLayout.Node.Size.Y + TitleHeight, MinPopupHeight, MaxPopupHeight));
    }

    private T AddPanel<T>()
        where T : ItemTreePanel
    {
        var group = Views.Create<T>(typeof(T).Name, PanelsLayout.Node);
        _panels.Add(group);
        return group;
    }

    private ItemTreeCellPanel AddCellPanel(ItemTreeCellPanel.PanelContent content, string title)
    {
        var group = AddPanel<ItemTreeCellPanel>();
        group.Initialize(content, title);
        return group;
    }

    /// <summary>Of all others the pictures tell enough.</summary>
    internal static bool NeedsDescription(BoardItemData item, BoardItemSetData set) =>
        IsUnfinishedMachine(item)
        || item is BoardItemPickBox or BoardItemTaskSupportChest or BoardItemDailyChallengePickBox
        || (
            ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID) == ItemSetIDs.CoffeeMachine
            && set.Items[^1].IsAutoSpawner()
            && item.Level >= FirstCoffeeMachineLevel
        );

    private void AddTip()
    {
        if (_itemSet.HasTip)
            AddPanel<ItemTreeTapTipPanel>().ShowTipItems(_itemSet);
        else if (_item is BoardItemPerishableSpawner)
            return;
        else if (_itemSet.HasSplitTip)
            AddPanel<ItemTreeCombineTipPanel>().ShowTipItems(_itemSet);
        else if (_itemSet.HasShortTip)
            AddPanel<ItemTreeNextItemTipPanel>().ShowTipItems(_itemSet);
    }

    private void AddMergeChain()
    {
        var group = AddCellPanel(ItemTreeCellPanel.PanelContent.Set, $"{Localizer.GetText("key_level")} {_item.Level}");
        if (_itemSet.Items.Count < CellsPerRow)
            group.Cells.Align = Align.Top;
        foreach (var level in _itemSet.Items)
        {
            var cell = group.AddCell(level);
            cell.ShowInMergeChain(level == _item, level.Level < _itemSet.Items.Count && level.Level % CellsPerRow != 0);
            AddHotSalesButton(cell);
        }
    }

    private void AddRelatedItems(List<BoardItemData> related)
    {
        var table = _item.GetSpawnedItems();
        _relatedItems.AddRange(
            related
                .Distinct()
                .Where(other => table != null || related.Count == 1 || ItemCollection?.IsUndiscovered(other.ToItemInfo()) != true)
        );
        if (_relatedItems.Count == 0)
            return;

        var group = AddCellPanel(
            ItemTreeCellPanel.PanelContent.Creation,
            Localizer.GetText(table != null ? "key_info_creates" : "key_info_createdby")
        );
        foreach (var other in _relatedItems)
        {
            if (_showsChances)
                group.AddCell(other).ShowWithChance(ChanceOf(other));
            else
                group.AddCell(other).ShowAsProductOrSource();
        }

        string ChanceOf(BoardItemData product) =>
            Written.FormatPercent((decimal)(table!.Where(entry => entry.itemData == product).Sum(entry => entry.Probability) * 100));
    }

    private void AddNextLevelProducts()
    {
        if (_item is BoardItemChestSpawner && (_context.ItemEntity is not { } entity || !_item.IsMergeable(entity)))
            return;
        if (_itemSet.Items.ElementAtOrDefault(_item.Level) is not { } next || !(_item.CanSpawn() || next.CanSpawn()))
            return;
        var products = (next.GetSpawnedItems() ?? [])
            .Select(entry => entry.itemData)
            .Where(product => product != null && !IsHiddenSource(product))
            .Except(_relatedItems)
            .ToList();
        if (products.Count == 0)
            return;

        var group = AddCellPanel(
            ItemTreeCellPanel.PanelContent.NextLevel,
            Localizer.GetText(_item.CanSpawn() ? "key_next_level_also_generates" : "key_next_level_generates")
        );
        foreach (var product in products)
        {
            ItemCollection?.TryMarkSeenElsewhere(product.ToItemInfo());
            group.AddCell(product).ShowAsNextLevelProduct();
        }
    }
}
