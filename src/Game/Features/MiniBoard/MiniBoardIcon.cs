namespace RibbonRoom;

/// <summary>The strip icon of an event on a small board. Its badge shows what waits there, less what is still on its way.</summary>
public sealed class MiniBoardIcon : RecurringEventIcon
{
    private const float DropFlightHeight = 1.1f;

    public NotificationBadge WaitingItemsBadge = null!;

    /// <summary>The longest that a piece from a task can take. One that got lost counts as arrived.</summary>
    public float MaxFlightSeconds = 5;

    private int _flyingItemCount;
    private float _secondsSinceTakeOff;

    private MiniBoardHandlerBase MiniBoardHandler => (MiniBoardHandlerBase)Handler;

    /// <summary>At the end nothing can be placed any more.</summary>
    public override void UpdateUI() =>
        WaitingItemsBadge.ShowCount(IsFinished ? 0 : MiniBoardHandler.GetWaitingItemCount() - _flyingItemCount);

    /// <summary>So many are on their way.</summary>
    public void AddFlyingItems(int amount)
    {
        _flyingItemCount += amount;
        _secondsSinceTakeOff = 0;
    }

    /// <summary>A spawner of the main board has dropped some of them.</summary>
    public void ShowSpawnerDrop(int amount, Coordinate spawner) =>
        GainedCurrencyFlight.FlyToIcon(
            this,
            MiniBoardHandler.Content.MiniBoardItemSprite,
            amount,
            CurrentGame.ShownBoard!.GetWorldPosition(spawner),
            DropFlightHeight,
            GoalImage.Node,
            () => RemoveFlyingItems(amount)
        );

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (_flyingItemCount > 0)
        {
            _secondsSinceTakeOff += Time.DeltaSeconds;
            if (_secondsSinceTakeOff > MaxFlightSeconds)
                RemoveFlyingItems(_flyingItemCount);
        }
        UpdateUI();
    }

    public override void OnPieceArrived(int amount = 0)
    {
        Effects.Play("HitBurst", GoalImage.Node.WorldPosition);
        RemoveFlyingItems(amount);
    }

    protected override void AnimatePoints(int points, int hitStrength) { }

    private void RemoveFlyingItems(int amount) => _flyingItemCount = Math.Max(0, _flyingItemCount - amount);
}
