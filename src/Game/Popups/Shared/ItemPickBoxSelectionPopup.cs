/*
 * Lets the player choose one item from a pick box and unpacks the box into it. Initialize makes
 * sure that the options are drawn, resolves them to item data and fills the cards. A tap on a card
 * goes through ItemSelect, which enables the pick button, and PickClicked then reports the choice,
 * unpacks the box and closes.
 */
namespace RibbonRoom;

/// <summary>The choice of one of a pick box's three items. The options are drawn once and saved with the box.</summary>
public sealed class ItemPickBoxSelectionPopup : BasePopup
{
    public List<PickBoxOption> Options = [];
    public Button PickButton = null!;

    private readonly List<BoardItemData> _boardItemDatas = [];
    private ItemController _itemController = null!;
    private BoardItemPickBox? _pickBoxData;
    /// <summary>
    /// The index applies to both Options and _boardItemDatas, so the two must keep the same order.
    /// -1 means that nothing is chosen yet.
    /// </summary>
    private int _currentSelectedIndex = -1;

    public void Initialize(ItemController itemController)
    {
        _itemController = itemController;
        _pickBoxData = itemController.ItemRuntimeData.BoardItemData as BoardItemPickBox;
        var entity = itemController.ItemRuntimeData.ItemEntity;
        GenerateEntitiesIfNull(_pickBoxData, entity);
        // Stays empty if the box has no drawn options, and then each card is hidden, because
        // ElementAtOrDefault returns null for it.
        _boardItemDatas.AddRange(entity.PickBoxSelectedEntity?.RewardEntities.Select(ItemOf) ?? []);
        foreach (var (index, option) in Options.Index())
            option.Show(_boardItemDatas.ElementAtOrDefault(index), () => ItemSelect(index));
        PickButton.Interactable = false;
    }

    public static void GenerateEntitiesIfNull(BoardItemPickBox? boardItemData, ItemEntity itemEntity)
    {
        // Options that were drawn before are kept, so reopening the box cannot change them.
        if (itemEntity.PickBoxSelectedEntity is not null || boardItemData is null)
            return;
        itemEntity.PickBoxSelectedEntity = new([
            .. boardItemData.GetRandomItems().Select(option => RewardEntity.GetPickBoxEntity(option.itemData.ToItemInfo())),
        ]);
        // Requests a save right after the draw, so that the options are stored even if the player
        // leaves without choosing.
        EventBusRaiser.SaveBoard();
    }

    public override string GetName() => "pick_box_selection";

    public void ItemSelect(int selection)
    {
        // A second tap on the chosen card must not replay its animation.
        if (selection == _currentSelectedIndex)
            return;
        _currentSelectedIndex = selection;
        foreach (var (index, option) in Options.Index())
            option.SetSelected(index == selection);
        PickButton.Interactable = true;
    }

    public void PickClicked()
    {
        if (_currentSelectedIndex < 0)
            return;
        EventBus<ReportEvent.PickBoxItemSelect>.Raise(new(_boardItemDatas, _currentSelectedIndex, _pickBoxData));
        _itemController.Board.Unpack(_itemController, _boardItemDatas[_currentSelectedIndex]);
        ClosePopupClick();
    }

    /// <summary>An option whose item no longer exists becomes a gem.</summary>
    private static BoardItemData ItemOf(RewardEntity option)
    {
        // A missing item is replaced and not skipped, so the later options keep their index.
        var boardData = MasterController.Instance.MainBoardData;
        return boardData.GetBoardItemData(option.SetID, option.Level, skipWarning: true)
            ?? boardData.GetBoardItemData((int)CollectableType.Gem, 1)!;
    }
}
