namespace RibbonRoom;

// The list finds the next gem by itself, once none is in view.
public sealed partial class ItemCollectionPopup
{
    /// <summary>Far sets are reached faster: each row above adds this many screen units a second.</summary>
    private const float SpeedPerRow = 100;

    /// <summary>Of what shows less at the edge, in cells, nobody takes notice.</summary>
    private const float MinVisibleCells = 0.3f;

    /// <summary>The wait before a scroll, and then the scroll.</summary>
    private Tween? _autoScroll;

    private bool _isScrolling;

    /// <summary>A touch stops the list, and still does what it was meant for.</summary>
    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (_isScrolling && Pointer.WasPressedThisFrame && !Pointer.IsBlocked)
            StopAutoScroll();
    }

    private void ScheduleAutoScroll(float seconds)
    {
        StopAutoScroll();
        _autoScroll = Tween.CallAfter(
            seconds,
            () =>
            {
                if (!IsGemVisible())
                    ScrollToNextGem();
            },
            Node
        );
    }

    private bool IsGemVisible()
    {
        var view = ActivePage.Node.WorldRect.Expand(-MinVisibleCells);
        return ActivePage
            .Node.GetComponentsInChildren<ItemCollectionElementView>(activeOnly: true)
            .Exists(sticker => sticker.ClaimButton.Node.Active && sticker.Node.WorldRect.Overlaps(view));
    }

    private void ScrollToNextGem()
    {
        StopAutoScroll();
        var list = ActivePage;
        var itemSetIds = CollectionHandler.GetItemSetIdsWithClaimableGem(ActiveTabIndex);
        if (list.ScrollView.IsDragging || itemSetIds.Count == 0)
            return;
        int row = FindRowOfItemSet(list, itemSetIds[0]);
        if (row < 0)
            return;
        float from = list.GetNormalizedPosition();
        float to = list.Scroller.GetTargetNormalizedPosition(row);
        float distance = MathF.Abs(to - from) * list.MaxScrollOffset;
        if (distance < 1)
            return;
        _isScrolling = true;
        float seconds = distance / (row * SpeedPerRow + CollectionHandler.Data.AutoScrollPixelSpeed);
        _autoScroll = Tween
            .AnimateValue(from, to, seconds, list.Scroller.SetNormalizedPosition, Node)
            .SetEase(Ease.InOutSine)
            .OnComplete(StopAutoScroll);
    }

    /// <summary>Returns -1 if no row shows the set.</summary>
    private static int FindRowOfItemSet(MultiRecyclingController list, int setID)
    {
        for (int row = 0; row < list.RowCount; row++)
            if (list.FindRowModel(row) is ItemCollectionRowModel model && IsSameItemSet(model.ItemSet.SetID, setID))
                return row;
        return -1;
    }

    // A retired chain's sets carry another id than the album's list of them.
    private static bool IsSameItemSet(int shownSetID, int listedSetID) =>
        ItemChainManager.GetSetIDFromArchivedID(shownSetID) == ItemChainManager.GetSetIDFromArchivedID(listedSetID);

    private void StopAutoScroll()
    {
        _autoScroll?.Kill();
        _isScrolling = false;
    }
}
