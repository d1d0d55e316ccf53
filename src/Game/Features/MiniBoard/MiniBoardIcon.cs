namespace RibbonRoom;

/// <summary>The event's icon on the task strip. Its badge counts the items that have arrived in the reward bubble.</summary>
public sealed class MiniBoardIcon : RecurringEventTaskStripIcon
{
    private const float SpawnerDropFlightHeight = 1.1f;

    public NotificationBadge WaitingItemsBadge = null!;

    /// <summary>After this time, the badge counts a flying item as arrived.</summary>
    public float MaxFlightSeconds = 5;

    private int _flyingItemCount;
    private float _secondsSinceLastFlightStart;

    private MiniBoardHandlerBase MiniBoardHandler => (MiniBoardHandlerBase)Handler;

    /// <summary>Hides the badge when the event has ended.</summary>
    public override void UpdateEventIcon() =>
        WaitingItemsBadge.ShowCount(IsEventFinished ? 0 : MiniBoardHandler.GetWaitingItemCount() - _flyingItemCount);

    /// <summary>Excludes new items from the badge until they arrive.</summary>
    public void IncreaseFlyingItemCount(int addedCount)
    {
        _flyingItemCount += addedCount;
        _secondsSinceLastFlightStart = 0;
    }

    public void FlySpawnerDropToIcon(int itemCount, Coordinate spawnerCoordinate) =>
        EventCurrencyFlight.FlyToIcon(
            this,
            MiniBoardHandler.Content.MiniBoardItemSprite,
            itemCount,
            CurrentGame.ShownBoard!.GetWorldPosition(spawnerCoordinate),
            SpawnerDropFlightHeight,
            GoalImage.Node,
            () => DecreaseFlyingItemCount(itemCount)
        );

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (_flyingItemCount > 0)
        {
            _secondsSinceLastFlightStart += Time.DeltaSeconds;
            if (_secondsSinceLastFlightStart > MaxFlightSeconds)
                DecreaseFlyingItemCount(_flyingItemCount);
        }
        UpdateEventIcon();
    }

    public override void OnFlyingPieceArrived(int amount = 0)
    {
        VisualEffects.Play("HitBurst", GoalImage.Node.WorldPosition);
        DecreaseFlyingItemCount(amount);
    }

    protected override void PlayPointsAnimation(int points, int hitStrength) { }

    private void DecreaseFlyingItemCount(int landedCount) => _flyingItemCount = Math.Max(0, _flyingItemCount - landedCount);
}
