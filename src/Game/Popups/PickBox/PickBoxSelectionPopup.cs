/*
 * Lets the player pick one of a pick box's items and hands the choice to the box's SpawnerTaps.
 * Initialize has the options drawn if the box has none, turns them into item data and gives each
 * PickBoxOption its item. From then on, one index links Options, _offeredItems and _selectedIndex.
 */
namespace RibbonRoom;

/// <summary>Lets the player choose one of the three items of a pick box.</summary>
public sealed class PickBoxSelectionPopup : BasePopup
{
    public List<PickBoxOption> Options = [];
    public Button PickButton = null!;

    private readonly List<BoardItemData> _offeredItems = [];
    private ItemController _pickBox = null!;
    private PickBoxBoardItem? _pickBoxData;
    private int _selectedIndex = -1;

    public void Initialize(ItemController pickBox)
    {
        _pickBox = pickBox;
        _pickBoxData = pickBox.ItemRuntimeData.BoardItemData as PickBoxBoardItem;
        var entity = pickBox.ItemRuntimeData.ItemEntity;
        CreateOptionsIfMissing(_pickBoxData, entity);
        _offeredItems.AddRange(entity.PickBoxSelectedEntity?.RewardEntities.Select(GetItemDataOfOption) ?? []);
        // ElementAtOrDefault gives null past the end of the list, and an option shown with null
        // hides itself. With two offered items, the option at index 2 disappears.
        foreach (var (index, option) in Options.Index())
            option.Show(_offeredItems.ElementAtOrDefault(index), () => SelectOption(index));
        PickButton.Interactable = false;
    }

    public static void CreateOptionsIfMissing(PickBoxBoardItem? pickBoxData, ItemEntity pickBoxEntity)
    {
        // Options that were drawn before are kept, so closing and reopening the popup does not
        // draw new ones.
        if (pickBoxEntity.PickBoxSelectedEntity is not null || pickBoxData is null)
            return;
        pickBoxEntity.PickBoxSelectedEntity = new([
            .. pickBoxData.PickRandomOptions().Select(option => WonItemEntity.CreateForPickBoxOption(option.Item.ToItemInfo())),
        ]);
        // The draw is now part of the box's entity, so a save is requested at once rather than
        // after the pick.
        EventRaiser.RequestPlayerDataSave();
    }

    public override string GetNameForAnalytics() => "pick_box_selection";

    public void SelectOption(int optionIndex)
    {
        // Pressing the selected option again would otherwise replay its punch animation.
        if (optionIndex == _selectedIndex)
            return;
        _selectedIndex = optionIndex;
        foreach (var (index, option) in Options.Index())
            option.SetSelected(index == optionIndex);
        PickButton.Interactable = true;
    }

    public void OnPickClicked()
    {
        // The index is -1 until an option has been selected, and would be out of range for the
        // list below.
        if (_selectedIndex < 0)
            return;
        EventBus<AnalyticsEvents.PickBoxItemSelected>.Raise(new(_offeredItems, _selectedIndex, _pickBoxData));
        _pickBox.SpawnerTaps.TakeChosenItem(_offeredItems[_selectedIndex]);
        OnCloseClicked();
    }

    /// <summary>Returns the data of one of the offered items. If the saved item no longer exists, returns a gem instead.</summary>
    private static BoardItemData GetItemDataOfOption(WonItemEntity option)
    {
        var boardData = CurrentGame.MainBoardData;
        // The fallback relies on the main board's data having a gem of level 1.
        return boardData.GetItemInCurrentChainVersion(option.SetID, option.Level, skipWarning: true)
            ?? boardData.GetItemInCurrentChainVersion((int)CollectableType.Gem, 1)!;
    }
}
