namespace RibbonRoom;

/// <summary>The name and level of the selected item.</summary>
public class ActiveItemInfo : InfoArea
{
    public Label ItemLevel = null!;
    public Label ItemDescription = null!;
    public Label Hint = null!;

    private BoardItemData? _shown;

    public override void InitializeItem(ItemController item)
    {
        Node.SetActive(true);
        SetItem(item.ItemRuntimeData);
    }

    public void SetItem(ItemRuntimeData item)
    {
        if (item.BoardItemData == _shown)
            return;
        _shown = item.BoardItemData;
        var entity = item.ItemEntity;
        ItemLevel.Text = BoardData.IsItemMaxLevel(entity.SetID, entity.Level)
            ? LocalizedTexts.Get("key_maxlevel")
            : $"{LocalizedTexts.Get("key_level")} {entity.Level}";
        ItemDescription.Text = Localizer.Instance.GetLocalizedBoardItemSting(_shown);
    }

    /// <summary>What the player can do with the item; nothing where the buttons say it.</summary>
    public void ShowHint(string? key)
    {
        Hint.Node.SetActive(key != null);
        if (key != null)
            Hint.Text = LocalizedTexts.Get(key);
    }
}
