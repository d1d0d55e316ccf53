namespace VevazAzovaz.RecurringEvents.RaceEvent;

/// <summary>A race on the strip: the player's way to the goal, and her rank.</summary>
public sealed class RaceIcon
    : CoinEventIcon,
        IEventReceiver<RecurringEvent.RaceStatusChanged>,
        IEventReceiver<RecurringEvent.RaceUpdateRank>
{
    public Node RankParent = null!;
    public Label RankText = null!;

    private RaceHandler Racing => (RaceHandler)Handler;

    public override void UpdateUI()
    {
        base.UpdateUI();
        ShowRank();
    }

    public void OnEvent(RecurringEvent.RaceStatusChanged e)
    {
        if (e.ID == Handler.ID)
            UpdateUI();
    }

    public void OnEvent(RecurringEvent.RaceUpdateRank e)
    {
        if (e.ID == Handler.ID)
            ShowRank();
    }

    /// <summary>The race itself opens the chest, also the last one.</summary>
    protected override void ClaimReward() => Handler.ShowGenericPopup(false, true);

    private void ShowRank()
    {
        RankParent.SetActive(Racing.Race is { IsActive: true });
        RankText.Text = $"{Racing.Race?.UserRank ?? 1}";
    }
}

/// <summary>A race at home, with the player's rank.</summary>
public sealed class RaceHomeIcon
    : RecurringEventHomeIcon,
        IEventReceiver<RecurringEvent.RaceStatusChanged>,
        IEventReceiver<RecurringEvent.RaceUpdateRank>
{
    public Node RankParent = null!;
    public Label RankText = null!;

    public void OnEvent(RecurringEvent.RaceStatusChanged e)
    {
        if (e.ID == Handler.ID)
            ShowRank();
    }

    public void OnEvent(RecurringEvent.RaceUpdateRank e)
    {
        if (e.ID == Handler.ID)
            ShowRank();
    }

    /// <summary>There is never more than one chest to open.</summary>
    protected override bool IsNotificationText() => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        ShowRank();
    }

    private void ShowRank()
    {
        var race = ((RaceHandler)Handler).Race;
        RankParent.SetActive(race is { IsActive: true });
        RankText.Text = $"{race?.UserRank ?? 1}";
    }
}
