/*
 * Fills the name, level and hint labels for the selected item. ShowForItem writes the name and
 * level, and remembers the item's data so that repeated calls with the same data leave the labels
 * alone. It doesn't touch the hint, which ShowHint and HideHint control separately.
 */
namespace RibbonRoom;

/// <summary>The name and level of the selected item, and a hint about what the player can do with it.</summary>
public class SelectedItemNameAndLevel : SelectedItemPanelBase
{
    public Label LevelText = null!;
    public Label NameText = null!;
    public Label HintText = null!;

    private BoardItemData? _shownItem;

    public override void ShowForItem(ItemController item)
    {
        // Activation comes before the comparison, so a hidden panel reappears even if the same
        // item is selected again.
        Node.SetActive(true);
        if (item.Data == _shownItem)
            return;
        _shownItem = item.Data;
        LevelText.Text = IsAtMaxLevel(item) ? LocalizedTexts.Get("key_maxlevel") : $"{LocalizedTexts.Get("key_level")} {item.Entity.Level}";
        NameText.Text = Localizer.Instance.GetItemName(_shownItem);
    }

    public void ShowHint(ItemController item)
    {
        var textKey = FindHintTextKey(item);
        HintText.Node.SetActive(textKey != null);
        if (textKey != null)
            HintText.Text = LocalizedTexts.Get(textKey);
    }

    public void HideHint() => HintText.Node.SetActive(false);

    /// <summary>
    /// The first matching arm wins, and each "when" covers its whole group of types. A chest that
    /// is jelly therefore fails the tap arm and gets the merge hint, or null at its maximum level,
    /// which hides the label.
    /// </summary>
    private static string? FindHintTextKey(ItemController item) =>
        item.Data switch
        {
            _ when ItemsOfFeaturesWithoutConfig.FindItemSet(item.Entity.SetID) != null => "key_info_waitinghint",
            MachineBoardItem or ChargeableBoardItem => "key_info_feedhint",
            CollectableBoardItem or EventCurrencyBoardItem when !item.Entity.IsJelly => "key_info_collecthint",
            TapSpawnerBoardItem
            or PerishableSpawnerBoardItem
            or ChestBoardItem
            or TaskSupportChestBoardItem
            or PickBoxBoardItem
            or DailyChallengePickBoxBoardItem when !item.Entity.IsJelly => "key_info_taphint",
            _ => IsAtMaxLevel(item) ? null : "key_info_mergehint",
        };

    private static bool IsAtMaxLevel(ItemController item) => item.Board.BoardData.IsItemAtMaxLevel(item.Entity.SetID, item.Entity.Level);
}
