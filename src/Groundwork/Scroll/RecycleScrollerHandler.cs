namespace Groundwork;

/// <summary>Scrolls a recycling list to its rows. A speed of 1 means that the movement takes one second, whatever its length.</summary>
public sealed class RecycleScrollerHandler(BaseRecyclingController list)
{
    /// <summary>
    /// Scrolls to a row. If <paramref name="seconds"/> is 0 or negative, this happens immediately. The row is only centered if the time is
    /// negative.
    /// </summary>
    public void ScrollToRow(int index, float seconds, bool isCenter)
    {
        if (seconds > 0)
            AnimateScrollToRow(index, 1 / seconds, ease: Ease.Linear).FireAndForget();
        else
            SetNormalizedPosition(GetTargetNormalizedPosition(index, isCenter && seconds < 0));
    }

    public void SetScrollVelocity(float velocity) => list.ScrollView.Velocity = list.WithAxisValue(vector: default, velocity);

    public void SetNormalizedPosition(float normalizedPosition)
    {
        SetScrollVelocity(0);
        list.SetNormalizedPosition(normalizedPosition);
    }

    public float GetTargetNormalizedPosition(int index, bool isCenter = false)
    {
        float spaceBeforeRow = isCenter ? (list.ViewLength - list.GetRowSize(index)[list.ScrollAxisIndex]) / 2 : list.Padding;
        return ToNormalizedPosition(list.GetRowStart(index) - spaceBeforeRow);
    }

    public async Task AnimateScrollToRow(
        int index,
        float speed,
        Action? callback = null,
        Ease ease = Ease.InOutQuad,
        bool isCenter = false,
        Action<float>? updateCallback = null
    )
    {
        var target = list.WithAxisValue(list.ScrollView.NormalizedPosition, GetTargetNormalizedPosition(index, isCenter));
        await list.ScrollView.ScrollToNormalizedPosition(target, speed, ease, updateCallback);
        list.ShowRowsInView();
        callback?.Invoke();
    }

    private float ToNormalizedPosition(float distance)
    {
        float share = Maths.InverseLerp(0, list.MaxScrollOffset, distance);
        return list.ScrollAxisIndex == 1 ? 1 - share : share;
    }
}
