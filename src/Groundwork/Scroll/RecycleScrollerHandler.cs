namespace Groundwork;

/// <summary>Moves a recycling list to its rows, along its own axis. A speed counts whole glides a second.</summary>
public sealed class RecycleScrollerHandler(BaseRecyclingController list)
{
    /// <summary>At once when <paramref name="time"/> is negative, and only then centred.</summary>
    public void ScrollCellFromTop(int index, float time, bool isCenter)
    {
        if (time > 0)
            LerpScrollCellFromTop(index, 1 / time, ease: Ease.Linear).Forget();
        else
            SetNormalizedPosition(GetTargetNormalizedPosition(index, isCenter && time < 0));
    }

    public void SetScrollVelocity(float velocity) => list.ScrollView.Velocity = list.OnAxis(vector: default, velocity);

    public void SetNormalizedPosition(float normalizedPosition)
    {
        SetScrollVelocity(0);
        list.SetNormalizedPosition(normalizedPosition);
    }

    public float GetTargetNormalizedPosition(int index, bool isCenter = false) =>
        Normalized(list.StartOf(index) - (isCenter ? (list.ViewLength - list.GetItemSize(index)[list.Axis]) / 2 : list.Padding));

    public async Task LerpScrollCellFromTop(
        int index,
        float speed,
        Action? callback = null,
        Ease ease = Ease.InOutQuad,
        bool isCenter = false,
        Action<float>? updateCallback = null
    )
    {
        var target = list.OnAxis(list.ScrollView.NormalizedPosition, GetTargetNormalizedPosition(index, isCenter));
        await list.ScrollView.FocusOnNormalizePositionAsync(target, speed, ease, updateCallback);
        list.ShowRowsInView();
        callback?.Invoke();
    }

    private float Normalized(float distance)
    {
        float share = Maths.InverseLerp(0, list.ScrollRange, distance);
        return list.Axis == 1 ? 1 - share : share;
    }
}
