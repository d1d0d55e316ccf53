namespace RibbonRoom;

// The list finds the next gem by itself, once none is in view.
public sealed partial class ItemCollectionPopup
{
    /// <summary>Far sets are reached faster: each row above adds this many screen units a second.</summary>
    private const float SpeedPerRow = 100;

    /// <summary>Of what shows less at the edge, in cells, nobody takes notice.</summary>
    private const float LeastSeen = 0.3f;

    /// <summary>The wait before a scroll, and then the scroll.</summary>
    private Tween? _autoScroll;

    private bool _isScrolling;

    /// <summary>A touch stops the list, and still does what it was meant for.</summary>
    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (_isScrolling && Pointer.WentDown && !Pointer.Blocked)
            StopAutoScroll();
    }

    private void AutoScrollAfter(float seconds)
    {
        StopAutoScroll();
        _autoScroll = Tween.After(
            seconds,
            () =>
            {
                if (!SeesGem())
                    ScrollToNextGem();
            },
            Node
        );
    }

    private bool SeesGem()
    {
        var view = ActiveList.Node.WorldRect.Grown(-LeastSeen);
        return ActiveList
            .Node.GetAllInChildren<ItemCollectionElementView>(activeOnly: true)
            .Exists(sticker => sticker.RewardCollectableButton.Node.Active && sticker.Node.WorldRect.Overlaps(view));
    }

    private void ScrollToNextGem()
    {
        StopAutoScroll();
        var list = ActiveList;
        if (list.ScrollView.IsDragging || Album.GetTargetSets(ActiveTabIndex) is not [var setID, ..])
            return;
        int row = Enumerable
            .Range(0, list.TotalCount)
            .FirstOrDefault(index => list.GetContentModel(index) is CollectionItemModel model && IsSame(model.Set.SetID, setID), -1);
        if (row < 0)
            return;
        float from = list.GetNormalizedPosition(),
            to = list.Scroller.GetTargetNormalizedPosition(row);
        float distance = MathF.Abs(to - from) * list.ScrollRange;
        if (distance < 1)
            return;
        _isScrolling = true;
        float seconds = distance / (row * SpeedPerRow + Album.Data.AutoScrollPixelSpeed);
        _autoScroll = Tween
            .Value(from, to, seconds, list.Scroller.SetNormalizedPosition, Node)
            .With(Ease.InOutSine)
            .OnComplete(StopAutoScroll);
    }

    // A retired chain's sets carry another id than the album's list of them.
    private static bool IsSame(int shownSetID, int listedSetID) =>
        ItemChainManager.GetSetIDFromArchivedID(shownSetID) == ItemChainManager.GetSetIDFromArchivedID(listedSetID);

    private void StopAutoScroll()
    {
        _autoScroll?.Kill();
        _isScrolling = false;
    }
}
