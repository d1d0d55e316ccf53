/*
 * Shows one item set in a recycled cell of the album. The stickers belong to the popup:
 * OnScrollRecycle borrows one per item, and OnScrollReturn gives them back. Initialize has to come
 * first, because it stores the popup that both use.
 */
namespace RibbonRoom;

/// <summary>A cell of the album: the name of a set and a sticker for each of its levels.</summary>
public sealed class ItemCollectionGridView : BaseRecycleScrollItem
{
    public Label SetName = null!;
    public Node Layout = null!;

    private readonly List<ItemCollectionElementView> _stickers = [];
    private ItemCollectionPopup _popup = null!;

    public override void Initialize(BaseRecyclingController baseRecyclingController, IParentRecycleScrollModel? parentData)
    {
        base.Initialize(baseRecyclingController, parentData);
        _popup = (ItemCollectionPopup)parentData!;
    }

    public override void OnScrollRecycle(int index, BaseRecycleScrollModel model)
    {
        var set = ((CollectionItemModel)model).Set;
        SetName.Text = Localizer.Instance.GetLocalizedBoardItemSetSting(set);
        foreach (var item in set.Items)
        {
            var sticker = _popup.GetSticker(Layout);
            // The flag marks the last item of the set. Each item must be in the album, since a
            // missing one is not handled here.
            sticker.Show(_popup.Album.GetItemCollectionElement(item.ToItemInfo())!, item == set.Items[^1], _popup.Claim);
            _stickers.Add(sticker);
        }
    }

    public override void OnScrollReturn()
    {
        _stickers.ForEach(_popup.Restore);
        // Without this, the next return would give back the same stickers twice.
        _stickers.Clear();
    }
}
