namespace RibbonRoom;

/// <summary>A race on the strip: the player's way to the goal, and her rank.</summary>
public sealed class RaceIcon : CoinEventIcon, IEventReceiver<RecurringEvent.RaceStatusChanged>
{
    public void OnEvent(RecurringEvent.RaceStatusChanged e)
    {
        if (e.EventId == Handler.ID)
            UpdateUI();
    }
}

/// <summary>A race at home, with the player's rank.</summary>
public sealed class RaceHomeIcon : RecurringEventHomeIcon
{
    /// <summary>There is never more than one chest to open.</summary>
    protected override void ShowBadge(int count) => SetExclamationMarkVisible(count > 0);
}

/// <summary>The badge on either icon that tells the player's rank while she races.</summary>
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
