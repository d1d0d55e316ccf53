namespace Groundwork;

/// <summary>
/// Scrolls a recycling list to its rows. Speeds are fractions of the distance per second: at 1, any movement takes one second.
/// </summary>
public sealed class RecyclingListScroller(RecyclingList list)
{
    /// <summary>
    /// Scrolls to a row, immediately if <paramref name="seconds"/> is 0 or negative. The row is only centered if <paramref name="seconds"/>
    /// is negative and <paramref name="centersRow"/> is true.
    /// </summary>
    public void ScrollToRow(int index, float seconds, bool centersRow)
    {
        if (seconds > 0)
            AnimateScrollToRow(index, 1 / seconds, ease: Ease.Linear).FireAndForget();
        else
            SetNormalizedScrollPosition(GetNormalizedScrollPositionOfRow(index, centersRow && seconds < 0));
    }

    public void SetScrollVelocity(float velocity) => list.ScrollView.Velocity = list.ReplaceScrollAxisComponent(vector: default, velocity);

    public void SetNormalizedScrollPosition(float normalizedPosition)
    {
        SetScrollVelocity(0);
        list.SetNormalizedScrollPosition(normalizedPosition);
    }

    public float GetNormalizedScrollPositionOfRow(int index, bool centersRow = false)
    {
        float spaceBeforeRow = centersRow ? (list.ViewLength - list.GetRowSize(index)[list.ScrollAxisIndex]) / 2 : list.Padding;
        return ToNormalizedPosition(list.GetRowStartOffset(index) - spaceBeforeRow);
    }

    public async Task AnimateScrollToRow(
        int index,
        float distanceFractionPerSecond,
        Action? onCompleted = null,
        Ease ease = Ease.InOutQuad,
        bool centersRow = false,
        Action<float>? onUpdate = null
    )
    {
        var target = list.ReplaceScrollAxisComponent(
            list.ScrollView.NormalizedPosition,
            GetNormalizedScrollPositionOfRow(index, centersRow)
        );
        await list.ScrollView.ScrollToNormalizedPosition(target, distanceFractionPerSecond, ease, onUpdate);
        list.ShowRowsInView();
        onCompleted?.Invoke();
    }

    private float ToNormalizedPosition(float scrollOffset)
    {
        float share = Maths.InverseLerp(0, list.MaxScrollOffset, scrollOffset);
        return list.ScrollAxisIndex == 1 ? 1 - share : share;
    }
}
