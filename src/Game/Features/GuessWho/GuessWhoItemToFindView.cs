/*
 * Initialize takes the starting count from the wall's items, and IncreaseFoundCount adds one when
 * a found item's flight ends here. The popup picks the view by ItemId and sums FoundCount for its
 * progress bar.
 */
namespace RibbonRoom;

/// <summary>Shows one kind of item that is hidden behind the wall, and how many of these items the player has found.</summary>
public sealed class GuessWhoItemToFindView : Component
{
    public Picture ItemImage = null!;
    public Label FoundCountText = null!;
    public Node CheckMark = null!;

    private int _itemCountToFind;

    public int ItemId { get; private set; }

    public int FoundCount { get; private set; }

    /// <summary>
    /// The list must not be empty, because its first item supplies the ID and sprite.
    /// </summary>
    public void Initialize(List<GuessWhoWall.Item> itemsOfSameKind)
    {
        ItemId = itemsOfSameKind[0].ID;
        _itemCountToFind = itemsOfSameKind.Count;
        FoundCount = itemsOfSameKind.Count(item => item.IsFound);
        ItemImage.Sprite = itemsOfSameKind[0].ItemKind.Sprite;
        UpdateFoundCountText();
    }

    public void IncreaseFoundCount()
    {
        FoundCount++;
        UpdateFoundCountText();
        _ = AnimationPreset.GetByName("Punch").StartAnimation(ItemImage.Node);
    }

    private void UpdateFoundCountText()
    {
        FoundCountText.Text = $"{FoundCount}/{_itemCountToFind}";
        // With three items, two finds show "2/3"; the third replaces the text with the check mark.
        FoundCountText.Node.SetActive(FoundCount < _itemCountToFind);
        CheckMark.SetActive(FoundCount >= _itemCountToFind);
    }
}
