using static RibbonRoom.ItemTreeAdditionalDataProvider;

namespace RibbonRoom;

/// <summary>What the information popup was opened for.</summary>
/// <param name="ItemEntity">The very item, if she has one.</param>
/// <param name="Goal">The goal on a card that she asked about.</param>
/// <param name="IsFromShop">The shop lies beneath.</param>
public sealed record ItemTreePopupContext(ItemInfo ItemInfo, ItemEntity? ItemEntity, BoardTaskGoal? Goal, bool IsFromShop);

/// <summary>Tells all about one item: its merge chain, where it comes from or what it gives, and what its next level adds.</summary>
public sealed partial class ItemTreePopup : BasePopup, IReturnsAfterShop
{
    private const float TitleOffset = 230,
        PopupMinSize = 800,
        PopupMaxSize = 1700;
    private const int CellsInRow = 4,
        FirstCoffeeMachineLevel = 6;

    public Layout ScrollableContent = null!;

    private readonly List<ItemTreeGroupBase> _actives = [];
    private readonly List<BoardItemData> _shownItemDatas = [];
    private ItemTreePopupContext _context = null!;
    private BoardItemSetData _set = null!;
    private BoardItemData _item = null!;
    private bool _showsChances;

    private static ItemCollectionHandler? Collection => ItemCollectionHandler.Current;

    public override string GetName() => "info";

    /// <inheritdoc cref="ItemTreePopupContext"/>
    public static void Open(ItemInfo item, ItemEntity? entity = null, BoardTaskGoal? goal = null, bool isFromShop = false) =>
        PopupManager.Open<ItemTreePopup>(popup => popup.Initialize(new(item, entity, goal, isFromShop)));

    public void OpenAgainLater() => PopupManager.OpenLater<ItemTreePopup>(popup => popup.Initialize(_context));

    public void Initialize(ItemTreePopupContext context)
    {
        var board = CurrentGame.ShownBoard!;
        var info = (_context = context).ItemInfo;
        LogManager.Log($"Item Popup Opened: {info}");
        var boardData = board.BoardData.GetExactItemData(info, skipWarning: true) != null ? board.BoardData : CurrentGame.MainBoard;
        if (boardData.GetExactItemData(info) is not { } item)
        {
            Close();
            return;
        }

        (_item, _set) = (item, boardData.GetExactItemSet(item.SetID)!);
        TitleText!.Text = Localizer.Instance.GetLocalizedBoardItemSetSting(_set);
        var isDiscoveryBox = board.GetDiscoveryBoxIds().Contains(item.SetID);
        var box = (item as BoardItemPerishableSpawner)?.Config;
        _showsChances = box?.ShowItemPercentages == true;
        if (_showsChances)
            Add<ItemTreeChestGroupView>().SetText(box!.Capacity);
        else
            AddSetCells();
        AddTip();
        if (isDiscoveryBox || NeedsDescription(_item, _set))
            Add<ItemTreeDescriptionGroup>().DescriptionText.Text = Localizer.Instance.GetLocalizedBoardItemInfo(_set);
        if (!isDiscoveryBox && !IsUnfinishedMachine(item) && !(board.IsEventBoard && item is BoardItemProgressive && _set.Items.Count == 2))
        {
            AddCreationGroup(new ItemTreeAdditionalDataProvider(board).GetInfoAdditionalData(info));
            AddNextLevelGroup();
        }
        AddSeeInStoreGroup();

        foreach (var group in _actives.OrderBy(group => group.GetLayoutOrder()))
            group.Node.MoveToFront();
        ScrollableContent.Apply();
        Node.Size = Node.Size.WithY(Math.Clamp(ScrollableContent.Node.Size.Y + TitleOffset, PopupMinSize, PopupMaxSize));
    }

    private T Add<T>()
        where T : ItemTreeGroupBase
    {
        var group = Views.Create<T>(typeof(T).Name, ScrollableContent.Node);
        _actives.Add(group);
        return group;
    }

    private ItemTreeCellGroup AddCellGroup(ItemTreeCellGroup.Role role, string title)
    {
        var group = Add<ItemTreeCellGroup>();
        group.Initialize(role, title);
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
        if (_set.HasTip)
            Add<ItemTreeTapTipLayoutGroupView>().SetImages(_set);
        else if (_item is BoardItemPerishableSpawner)
            return;
        else if (_set.HasSplitTip)
            Add<ItemTreeSplitTipLayoutGroupView>().SetImages(_set);
        else if (_set.HasShortTip)
            Add<ItemTreeShortTipGroupView>().SetImages(_set);
    }

    private void AddSetCells()
    {
        var group = AddCellGroup(ItemTreeCellGroup.Role.Set, $"{Localizer.Text("key_level")} {_item.Level}");
        if (_set.Items.Count < CellsInRow)
            group.Cells.Align = Align.Top;
        foreach (var level in _set.Items)
        {
            var cell = group.AddCell(level);
            cell.Initialize(level == _item, level.Level < _set.Items.Count && level.Level % CellsInRow != 0);
            ArrangeHotSalesPerItem(cell);
        }
    }

    private void AddCreationGroup(List<BoardItemData> related)
    {
        var table = _item.GetSpawnedItems();
        _shownItemDatas.AddRange(
            related.Distinct().Where(other => table != null || related.Count == 1 || Collection?.IsNewItem(other.ToItemInfo()) != true)
        );
        if (_shownItemDatas.Count == 0)
            return;

        var group = AddCellGroup(
            ItemTreeCellGroup.Role.Creation,
            Localizer.Text(table != null ? "key_info_creates" : "key_info_createdby")
        );
        foreach (var other in _shownItemDatas)
        {
            if (_showsChances)
                group.AddCell(other).InitializeForChest(ChanceOf(other));
            else
                group.AddCell(other).InitializeForCreation();
        }

        string ChanceOf(BoardItemData product) =>
            Written.Share((decimal)(table!.Where(entry => entry.itemData == product).Sum(entry => entry.Probability) * 100));
    }

    private void AddNextLevelGroup()
    {
        if (_item is BoardItemChestSpawner && (_context.ItemEntity is not { } entity || !_item.IsMergeable(entity)))
            return;
        if (_set.Items.ElementAtOrDefault(_item.Level) is not { } next || !(_item.CanSpawn() || next.CanSpawn()))
            return;
        var products = (next.GetSpawnedItems() ?? [])
            .Select(entry => entry.itemData)
            .Where(product => product != null && !IsInVisibleItem(product))
            .Except(_shownItemDatas)
            .ToList();
        if (products.Count == 0)
            return;

        var group = AddCellGroup(
            ItemTreeCellGroup.Role.NextLevel,
            Localizer.Text(_item.CanSpawn() ? "key_next_level_also_generates" : "key_next_level_generates")
        );
        foreach (var product in products)
        {
            Collection?.TryAddToSeenElseWhereItemList(product.ToItemInfo());
            group.AddCell(product).InitializeForNexLevel();
        }
    }
}
