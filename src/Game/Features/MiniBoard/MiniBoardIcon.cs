namespace RibbonRoom;

/// <summary>The strip icon of an event on a small board. Its badge shows what waits there, less what is still on its way.</summary>
public sealed class MiniBoardIcon
    : RecurringEventIcon,
        IEventReceiver<BaseMiniBoardRewardEvent.UpdateRewardAreaCount>,
        IEventReceiver<BaseMiniBoardAnimationEvent.GainItemFromSpawnerAnimation>
{
    private const float DropRise = 1.1f;

    public NotificationBadge ItemBadge = null!;

    /// <summary>The longest that a piece from a task can take. One that got lost counts as arrived.</summary>
    public float LongestFlight = 5;

    private int _flying;
    private float _sinceTakeOff;

    private MiniBoardHandlerBase Board => (MiniBoardHandlerBase)Handler;

    public override void UpdateUI() => ItemBadge.ShowCount(IsFinished ? 0 : Board.GetActiveItemCount() - _flying);

    public void OnEvent(BaseMiniBoardRewardEvent.UpdateRewardAreaCount e)
    {
        if (e.EventID != Handler.ID)
            return;
        (_flying, _sinceTakeOff) = (_flying + e.Flying, 0);
        UpdateUI();
    }

    public void OnEvent(BaseMiniBoardAnimationEvent.GainItemFromSpawnerAnimation e)
    {
        if (e.EventID == Handler.ID)
            RecurringEventCurrencyGain.Start(
                this,
                Board.Content.MiniBoardItemSprite,
                e.Amount,
                Live.ShownBoard!.GetWorldPosition(e.Spawner),
                DropRise,
                GoalImage.Node,
                () => Arrive(e.Amount)
            );
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (_flying > 0 && (_sinceTakeOff += Time.Delta) > LongestFlight)
            Arrive(_flying);
    }

    /// <summary>Nothing can be placed any more.</summary>
    protected override void SetFinishedIcon()
    {
        base.SetFinishedIcon();
        ItemBadge.StopNotification();
    }

    protected override void CurrencyHitIconAnimation(int impactLevel, int rewardAmount)
    {
        Effects.Play("HitBurst", GoalImage.Node.WorldPosition);
        Arrive(rewardAmount);
    }

    protected override void CurrencyHitIconAnimationFirstItemHit(int updateText, int impactLevel) { }

    private void Arrive(int amount)
    {
        _flying = Math.Max(0, _flying - amount);
        if (!IsDestroyed)
            UpdateUI();
    }
}
