namespace RibbonRoom;

/// <summary>The race's icon on the task strip, with the player's progress and rank.</summary>
public sealed class RaceIcon : CoinEarningEventIcon, IEventReceiver<RecurringEvent.RaceStatusChanged>
{
    public void OnEvent(RecurringEvent.RaceStatusChanged e)
    {
        if (e.EventId == Handler.ID)
            UpdateEventIcon();
    }
}

/// <summary>The race's icon on the home screen, with the player's rank.</summary>
public sealed class RaceHomeIcon : RecurringEventHomeIcon
{
    /// <summary>Shows an exclamation mark, because there is never more than one chest to open.</summary>
    protected override void ShowBadge(int countOnBadge) => SetExclamationMarkVisible(countOnBadge > 0);
}

/// <summary>The badge with the player's rank, shown while the race is active.</summary>
public sealed class RaceRankBadge
    : GameComponent,
        IEventReceiver<RecurringEvent.RaceStatusChanged>,
        IEventReceiver<RecurringEvent.PlayerRankChanged>
{
    public Label RankText = null!;

    private RaceHandler RaceHandler => (RaceHandler)Node.GetComponentInParents<IFeatureIcon>()!.Feature!;

    public void OnEvent(RecurringEvent.RaceStatusChanged e) => ShowRank();

    public void OnEvent(RecurringEvent.PlayerRankChanged e) => ShowRank();

    protected override void OnStart() => ShowRank();

    private void ShowRank()
    {
        Node.SetActive(RaceHandler.Race is { IsActive: true });
        RankText.Text = $"{RaceHandler.Race?.PlayerRank ?? 1}";
    }
}
