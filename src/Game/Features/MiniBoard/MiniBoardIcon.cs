namespace RibbonRoom;

/// <summary>The strip icon of an event on a small board. Its badge shows what waits there, less what is still on its way.</summary>
public sealed class MiniBoardIcon : RecurringEventIcon
{
    private const float DropRise = 1.1f;

    public NotificationBadge ItemBadge = null!;

    /// <summary>The longest that a piece from a task can take. One that got lost counts as arrived.</summary>
    public float LongestFlight = 5;

    private int _flying;
    private float _sinceTakeOff;

    private MiniBoardHandlerBase Board => (MiniBoardHandlerBase)Handler;

    /// <summary>At the end nothing can be placed any more.</summary>
    public override void UpdateUI() => ItemBadge.ShowCount(IsFinished ? 0 : Board.GetActiveItemCount() - _flying);

    /// <summary>So many are on their way.</summary>
    public void Await(int amount) => (_flying, _sinceTakeOff) = (_flying + amount, 0);

    /// <summary>A spawner of the main board has dropped some of them.</summary>
    public void ShowDrop(int amount, Coordinate spawner) =>
        RecurringEventCurrencyGain.Start(
            this,
            Board.Content.MiniBoardItemSprite,
            amount,
            CurrentGame.ShownBoard!.GetWorldPosition(spawner),
            DropRise,
            GoalImage.Node,
            () => Arrive(amount)
        );

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (_flying > 0 && (_sinceTakeOff += Time.Delta) > LongestFlight)
            Arrive(_flying);
        UpdateUI();
    }

    public override void Hit(int amount = 0)
    {
        Effects.Play("HitBurst", GoalImage.Node.WorldPosition);
        Arrive(amount);
    }

    protected override void CountUp(int points, int impact) { }

    private void Arrive(int amount) => _flying = Math.Max(0, _flying - amount);
}
