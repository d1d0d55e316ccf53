/*
 * Fills a recycled list row with the name of an item set and an item view from the popup's pool
 * for each item. OnRowHidden gives the views back; without that, the next set shown in this row
 * would appear beside the old one.
 */
namespace RibbonRoom;

/// <summary>Shows a row of the collection: the name of an item set, and a sticker for each of its levels.</summary>
public sealed class ItemCollectionRowView : RecyclingListCell
{
    public Label ItemSetNameText = null!;
    public Node ItemGrid = null!;

    private readonly List<ItemCollectionItemView> _itemViews = [];
    private ItemCollectionPopup _popup = null!;

    public override void Initialize(RecyclingList recyclingList, IRecyclingListOwner? listOwner)
    {
        base.Initialize(recyclingList, listOwner);
        // The cast requires the popup as the list's owner, which AddTab passes to the page.
        _popup = (ItemCollectionPopup)listOwner!;
    }

    public override void OnRowShown(int index, RecyclingListRowModel model)
    {
        var set = ((ItemCollectionRowModel)model).ItemSet;
        ItemSetNameText.Text = Localizer.Instance.GetItemSetName(set);
        foreach (var item in set.Items)
        {
            var sticker = _popup.TakeItemViewFromPool(ItemGrid);
            // The set's last item counts as its highest level and gets no arrow.
            sticker.ShowItem(_popup.CollectionHandler.FindDiscoverableItem(item.ToItemInfo())!, item == set.Items[^1], _popup.ClaimGem);
            _itemViews.Add(sticker);
        }
    }

    public override void OnRowHidden()
    {
        _itemViews.ForEach(_popup.ReturnItemViewToPool);
        // Views left in the list would be returned a second time when the row is next hidden.
        _itemViews.Clear();
    }
}
