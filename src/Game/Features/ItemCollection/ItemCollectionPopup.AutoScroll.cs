namespace RibbonRoom.TimedFeatures;

// The list finds the next gem by itself.
public sealed partial class ItemCollectionPopup
{
    /// <summary>Far sets are reached faster: each row above adds this many screen units a second.</summary>
    private const float SpeedPerRow = 100;

    public AutoScrollInputReceiver AutoScrollInputReceiver = null!;

    /// <summary>The wait before a scroll, and then the scroll.</summary>
    private Tween? _autoScroll;

    private void AutoScrollAfter(float seconds)
    {
        TryStopAutoScroll();
        _autoScroll = Tween.After(seconds, TryToAutoScrollNext, Node);
    }

    private void TryToAutoScrollNext()
    {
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
        AutoScrollInputReceiver.Node.SetActive(true);
        float seconds = distance / (row * SpeedPerRow + Album.Data.AutoScrollPixelSpeed);
        _autoScroll = Tween
            .Value(from, to, seconds, list.Scroller.SetNormalizedPosition, Node)
            .With(Ease.InOutSine)
            .OnComplete(TryStopAutoScroll);
    }

    // A retired chain's sets carry another id than the album's list of them.
    private static bool IsSame(int shownSetID, int listedSetID) =>
        ItemChainManager.GetSetIDFromArchivedID(shownSetID) == ItemChainManager.GetSetIDFromArchivedID(listedSetID);

    private void TryStopAutoScroll()
    {
        _autoScroll?.Kill();
        AutoScrollInputReceiver.Node.SetActive(false);
    }
}
