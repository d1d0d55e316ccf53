namespace RibbonRoom;

/// <summary>Shows one kind of item that is hidden behind the wall, and how many of these items the player has found.</summary>
public sealed class GuessWhoSearchedItemView : Component
{
    public Picture ItemImage = null!;
    public Label CountText = null!;
    public Node CheckMark = null!;

    private int _totalCount;

    public int ItemId { get; private set; }

    public int FoundCount { get; private set; }

    public void Initialize(List<GuessWhoTileArea.Item> items)
    {
        ItemId = items[0].ID;
        _totalCount = items.Count;
        FoundCount = items.Count(item => item.IsFound);
        ItemImage.Sprite = items[0].ItemKind.Sprite;
        UpdateCount();
    }

    public void IncreaseFoundCount()
    {
        FoundCount++;
        UpdateCount();
        _ = AnimationLoop.GetByName("Punch").StartAnimation(ItemImage.Node);
    }

    private void UpdateCount()
    {
        CountText.Text = $"{FoundCount}/{_totalCount}";
        CountText.Node.SetActive(FoundCount < _totalCount);
        CheckMark.SetActive(FoundCount >= _totalCount);
    }
}
