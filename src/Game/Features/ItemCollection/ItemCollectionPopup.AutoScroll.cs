namespace RibbonRoom;

// Scrolls to the next unclaimed gem automatically when none is visible.
public sealed partial class ItemCollectionPopup
{
    /// <summary>The further down the target row is, the faster the list scrolls: each row adds this many screen units per second.</summary>
    private const float ExtraScrollSpeedPerRow = 100;

    /// <summary>
    /// The fraction of a sticker that must be visible. With less, the player would not notice the sticker, so the list scrolls to it.
    /// </summary>
    private const float MinVisibleStickerFraction = 0.3f;

    /// <summary>The current step of the automatic scrolling: first the delay before it, and then the movement.</summary>
    private Tween? _autoScrollTween;

    private bool _isAutoScrolling;

    /// <summary>A touch stops the scrolling, and is still handled normally.</summary>
    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (_isAutoScrolling && Pointer.WasPressedThisFrame && !Pointer.IsBlocked)
            StopAutoScroll();
    }

    private void ScheduleScrollToNextGem(float delaySeconds)
    {
        StopAutoScroll();
        _autoScrollTween = Tween.CallAfter(
            delaySeconds,
            () =>
            {
                if (!IsClaimableGemVisible())
                    ScrollToNextGem();
            },
            Node
        );
    }

    private bool IsClaimableGemVisible()
    {
        var view = ActiveTabPage.Node.WorldRect.Expand(-MinVisibleStickerFraction);
        return ActiveTabPage
            .Node.GetComponentsInChildren<ItemCollectionItemView>(activeOnly: true)
            .Exists(sticker => sticker.ClaimGemButton.Node.Active && sticker.Node.WorldRect.Overlaps(view));
    }

    private void ScrollToNextGem()
    {
        StopAutoScroll();
        var list = ActiveTabPage;
        var itemSetIds = CollectionHandler.GetItemSetIdsWithClaimableGem(ActiveTabIndex);
        if (list.ScrollView.IsDragging || itemSetIds.Count == 0)
            return;
        int row = FindRowOfItemSet(list, itemSetIds[0]);
        if (row >= 0)
            StartAutoScrollToRow(list, row);
    }

    private void StartAutoScrollToRow(MultiTemplateRecyclingList list, int row)
    {
        float from = list.GetNormalizedScrollPosition();
        float to = list.Scroller.GetNormalizedScrollPositionOfRow(row);
        float distance = MathF.Abs(to - from) * list.MaxScrollOffset;
        if (distance < 1)
            return;
        _isAutoScrolling = true;
        float speed = row * ExtraScrollSpeedPerRow + CollectionHandler.CollectionData.AutoScrollPixelSpeed;
        float seconds = distance / speed;
        _autoScrollTween = Tween
            .AnimateValue(from, to, seconds, list.Scroller.SetNormalizedScrollPosition, Node)
            .SetEase(Ease.InOutSine)
            .OnComplete(StopAutoScroll);
    }

    /// <summary>Returns -1 if no row shows the set.</summary>
    private static int FindRowOfItemSet(MultiTemplateRecyclingList list, int itemSetId)
    {
        for (int row = 0; row < list.RowCount; row++)
            if (list.FindRow(row) is ItemCollectionRowModel model && IsSameItemSetIgnoringArchiving(model.ItemSet.SetID, itemSetId))
                return row;
        return -1;
    }

    // Compares the original ids, because an item set gets another id when it is archived.
    private static bool IsSameItemSetIgnoringArchiving(int rowSetId, int wantedSetId) =>
        ItemChainManager.GetSetIdBeforeArchiving(rowSetId) == ItemChainManager.GetSetIdBeforeArchiving(wantedSetId);

    private void StopAutoScroll()
    {
        _autoScrollTween?.Kill();
        _isAutoScrolling = false;
    }
}
