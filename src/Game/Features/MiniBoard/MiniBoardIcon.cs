namespace RibbonRoom;

/// <summary>The event's icon on the task strip. Its badge counts the items that have arrived in the reward bubble.</summary>
public sealed class MiniBoardIcon
    : RecurringEventTaskStripIcon,
        IEventReceiver<MiniBoardRewardEvents.RewardBubbleItemsChanged>,
        IEventReceiver<RecurringEvent.EventItemsDroppedBySpawner>
{
    private const float FlightArcHeight = 1.1f;

    public NotificationBadge RewardBubbleItemCountBadge = null!;

    /// <summary>After this time, the badge counts a flying item as arrived.</summary>
    public float ItemFlightTimeoutSeconds = 5;

    private int _flyingItemCount;
    private float _secondsSinceLastFlightStart;

    private MiniBoardProgressionHandler ProgressionHandler => (MiniBoardProgressionHandler)Handler;

    /// <summary>Hides the badge when the event has ended.</summary>
    public override void UpdateEventIcon() =>
        RewardBubbleItemCountBadge.ShowCount(IsEventFinished ? 0 : ProgressionHandler.GetRewardBubbleItemCount() - _flyingItemCount);

    /// <summary>Excludes new items from the badge until they arrive.</summary>
    public void OnEvent(MiniBoardRewardEvents.RewardBubbleItemsChanged e)
    {
        if (e.EventID != Handler.ID)
            return;
        _flyingItemCount += e.FlyingItemCount;
        _secondsSinceLastFlightStart = 0;
    }

    public void OnEvent(RecurringEvent.EventItemsDroppedBySpawner e)
    {
        if (e.EventId != Handler.ID)
            return;
        EventCurrencyFlight.FlyToIcon(
            this,
            ProgressionHandler.Content.MiniBoardItemSprite,
            e.Amount,
            CurrentGame.ShownBoard!.Grid.GetWorldPosition(e.SpawnerCoordinate),
            FlightArcHeight,
            GoalImage.Node,
            () => DecreaseFlyingItemCount(e.Amount)
        );
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (_flyingItemCount > 0)
        {
            _secondsSinceLastFlightStart += Time.DeltaSeconds;
            if (_secondsSinceLastFlightStart > ItemFlightTimeoutSeconds)
                DecreaseFlyingItemCount(_flyingItemCount);
        }
        UpdateEventIcon();
    }

    public override void OnFlyingPieceArrived(int amount = 0)
    {
        VisualEffects.Play("HitBurst", GoalImage.Node.WorldPosition);
        DecreaseFlyingItemCount(amount);
    }

    protected override void AnimateProgressToPoints(int points, int hitStrength) { }

    private void DecreaseFlyingItemCount(int landedCount) => _flyingItemCount = Math.Max(0, _flyingItemCount - landedCount);
}
