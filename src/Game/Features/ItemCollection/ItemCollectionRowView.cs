namespace RibbonRoom;

/// <summary>Shows a row of the collection: the name of an item set, and a sticker for each of its levels.</summary>
public sealed class ItemCollectionRowView : RecyclingListCell
{
    public Label ItemSetNameText = null!;
    public Node StickerGrid = null!;

    private readonly List<ItemCollectionItemView> _stickers = [];
    private ItemCollectionPopup _popup = null!;

    public override void Initialize(RecyclingList recyclingList, IRecyclingListOwner? listOwner)
    {
        base.Initialize(recyclingList, listOwner);
        _popup = (ItemCollectionPopup)listOwner!;
    }

    public override void OnRowShown(int index, RecyclingListRow model)
    {
        var set = ((ItemCollectionRowModel)model).ItemSet;
        ItemSetNameText.Text = Localizer.Instance.GetItemSetName(set);
        foreach (var item in set.Items)
        {
            var sticker = _popup.TakeStickerFromPool(StickerGrid);
            sticker.ShowItem(_popup.CollectionHandler.FindDiscoverableItem(item.ToItemInfo())!, item == set.Items[^1], _popup.ClaimGem);
            _stickers.Add(sticker);
        }
    }

    public override void OnRowHidden()
    {
        _stickers.ForEach(_popup.ReturnStickerToPool);
        _stickers.Clear();
    }
}
