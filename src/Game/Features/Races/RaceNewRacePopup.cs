namespace RibbonRoom;

/// <summary>Between two sprints: the next one waits. Every way out of it leads to the start.</summary>
public sealed class RaceNewRacePopup : RecurringEventPopup
{
    protected override string StateName => "next_race";

    protected override string PrizeTitle => "key_race_prize";

    protected override void MainPopup()
    {
        InfoButton.Node.SetActive(false);
        Say(Handler.Text("key_next_race_sentence"));
        ShowPrize();
        SetPlayButtonText("key_play");
    }

    protected override void DefaultOnPlayButton() => ActiveClose();

    protected override void ActiveClose()
    {
        Close();
        Handler.ShowGenericPopup(byItself: true);
    }
}

/// <summary>All that is said around a race, and the farewell with the player's badges.</summary>
public sealed class RacePopup : RecurringEventPopup
{
    public Layout Badges = null!;

    /// <summary>So many fit in a row at full size.</summary>
    public int MaxItemCountOnRow = 5;

    protected override string PrizeTitle => "key_race_prize";

    protected override string GetLockedText() => Handler.Text("key_unlocksatlevel");

    protected override (string Heading, string Won, string Over) FarewellKeys =>
        ("key_event_finishedreward", "key_finish_completed_sentence", "key_finish_sentence");

    protected override void FinishedPopup()
    {
        var racing = (RaceHandler)Handler;
        var ranks = racing.Race?.User.Record.HistoryRank ?? [];
        base.FinishedPopup();
        foreach (var rank in ranks)
        {
            var badge = Views.Create<Picture>("RaceBadge", Badges.Node);
            badge.Sprite = racing.Content.Badges[rank is 1 or 2 ? rank - 1 : 2];
            badge.Node.SizeDelta *= Math.Min(1, (float)MaxItemCountOnRow / ranks.Count);
        }
    }

    /// <summary>The race has no steps to look back on, but badges.</summary>
    protected override void ShowSteps() { }

    protected override bool ClosesWithEvent(FeatureEndType featureEndType) => State == EventState.StartTime;
}
