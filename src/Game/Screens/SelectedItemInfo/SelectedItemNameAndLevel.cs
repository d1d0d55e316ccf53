namespace RibbonRoom;

/// <summary>The name and level of the selected item.</summary>
public class SelectedItemNameAndLevel : SelectedItemPanelBase
{
    public Label LevelText = null!;
    public Label NameText = null!;
    public Label HintText = null!;

    private BoardItemData? _shownItem;

    public override void ShowForItem(ItemController item)
    {
        Node.SetActive(true);
        ShowItem(item.ItemRuntimeData);
    }

    public void ShowItem(ItemRuntimeData item)
    {
        if (item.BoardItemData == _shownItem)
            return;
        _shownItem = item.BoardItemData;
        var entity = item.ItemEntity;
        LevelText.Text = BoardData.IsItemAtMaxLevel(entity.SetID, entity.Level)
            ? LocalizedTexts.Get("key_maxlevel")
            : $"{LocalizedTexts.Get("key_level")} {entity.Level}";
        NameText.Text = Localizer.Instance.GetItemName(_shownItem);
    }

    /// <summary>Shows a hint about what the player can do with the item. If <paramref name="textKey"/> is null, hides the hint.</summary>
    public void ShowHint(string? textKey)
    {
        HintText.Node.SetActive(textKey != null);
        if (textKey != null)
            HintText.Text = LocalizedTexts.Get(textKey);
    }
}
