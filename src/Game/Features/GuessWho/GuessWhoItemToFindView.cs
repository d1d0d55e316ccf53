namespace RibbonRoom;

/// <summary>Shows one kind of item that is hidden behind the wall, and how many of these items the player has found.</summary>
public sealed class GuessWhoItemToFindView : Component
{
    public Picture ItemImage = null!;
    public Label FoundCountText = null!;
    public Node CheckMark = null!;

    private int _countToFind;

    public int ItemId { get; private set; }

    public int FoundCount { get; private set; }

    public void Initialize(List<GuessWhoWall.Item> items)
    {
        ItemId = items[0].ID;
        _countToFind = items.Count;
        FoundCount = items.Count(item => item.IsFound);
        ItemImage.Sprite = items[0].ItemKind.Sprite;
        UpdateFoundCount();
    }

    public void IncreaseFoundCount()
    {
        FoundCount++;
        UpdateFoundCount();
        _ = AnimationPreset.GetByName("Punch").StartAnimation(ItemImage.Node);
    }

    private void UpdateFoundCount()
    {
        FoundCountText.Text = $"{FoundCount}/{_countToFind}";
        FoundCountText.Node.SetActive(FoundCount < _countToFind);
        CheckMark.SetActive(FoundCount >= _countToFind);
    }
}
