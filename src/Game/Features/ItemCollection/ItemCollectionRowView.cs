namespace RibbonRoom;

/// <summary>Shows a row of the collection: the name of an item set, and a sticker for each of its levels.</summary>
public sealed class ItemCollectionRowView : BaseRecycleScrollItem
{
    public Label ItemSetNameText = null!;
    public Node StickerGrid = null!;

    private readonly List<ItemCollectionElementView> _stickers = [];
    private ItemCollectionPopup _popup = null!;

    public override void Initialize(BaseRecyclingController baseRecyclingController, IParentRecycleScrollModel? parentData)
    {
        base.Initialize(baseRecyclingController, parentData);
        _popup = (ItemCollectionPopup)parentData!;
    }

    public override void OnRowShown(int index, BaseRecycleScrollModel model)
    {
        var set = ((ItemCollectionRowModel)model).ItemSet;
        ItemSetNameText.Text = Localizer.Instance.GetItemSetName(set);
        foreach (var item in set.Items)
        {
            var sticker = _popup.TakeStickerFromPool(StickerGrid);
            sticker.ShowElement(_popup.CollectionHandler.FindElement(item.ToItemInfo())!, item == set.Items[^1], _popup.ClaimGem);
            _stickers.Add(sticker);
        }
    }

    public override void OnRowHidden()
    {
        _stickers.ForEach(_popup.ReturnStickerToPool);
        _stickers.Clear();
    }
}
