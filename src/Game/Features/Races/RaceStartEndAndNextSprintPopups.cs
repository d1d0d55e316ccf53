/*
 * Fills the smaller popups around a race. RaceNextSprintPopup stands between two sprints and sends
 * both the play click and closing to the event's popup. RacePopup supplies the texts before the
 * start and after the end, and adds a badge for each rank in the player's history.
 */
namespace RibbonRoom;

/// <summary>Announces the next sprint. Every button starts it.</summary>
public sealed class RaceNextSprintPopup : RecurringEventPopup
{
    protected override string ShownStateNameForAnalytics => "next_race";

    protected override string TopRewardTitleKey => "key_race_prize";

    protected override RecurringEventStepData? StepWithTopReward => Handler.Progress.CurrentStep;

    protected override void ShowMainContent()
    {
        InfoButton.Node.SetActive(false);
        ShowInformationText(Handler.GetEventText("key_next_race_sentence"));
        ShowTopReward();
        SetPlayButtonText("key_play");
    }

    /// <summary>
    /// Shares the closing path, so that the player can't leave without reaching the event's popup.
    /// </summary>
    protected override void OnPlayClickedDuringEvent() => ClosePopupOfTeaserOrActiveEvent();

    protected override void ClosePopupOfTeaserOrActiveEvent()
    {
        Close();
        Handler.OpenEventPopup(isAutomatic: true);
    }
}

/// <summary>The race's popups before the start and after the end.</summary>
public sealed class RacePopup : RecurringEventPopup
{
    public Layout SprintRankBadgesLayout = null!;

    /// <summary>The number of badges that fit in a row at full size.</summary>
    public int MaxSprintRankBadgesInRow = 5;

    protected override string TopRewardTitleKey => "key_race_prize";

    protected override RecurringEventStepData? StepWithTopReward => Handler.Progress.CurrentStep;

    protected override string GetLevelTooLowText() => Handler.GetEventText("key_unlocksatlevel");

    protected override (string Heading, string Won, string NotWon) EndPopupTextKeys =>
        ("key_event_finishedreward", "key_finish_completed_sentence", "key_finish_sentence");

    protected override void ShowEndContent()
    {
        var raceHandler = (RaceHandler)Handler;
        // A player who never started has no race, which gives an empty list and no badges.
        var ranks = raceHandler.Race?.Player.SavedRacer.HistoryRank ?? [];
        var badgeSprites = raceHandler.Content.Badges;
        base.ShowEndContent();
        foreach (var rank in ranks)
        {
            var badge = ViewFactory.Create<Picture>("RaceBadge", SprintRankBadgesLayout.Node);
            // Ranks 1 and 2 have their own sprites; each other rank gets the third, so Badges
            // needs three entries.
            badge.Sprite = rank switch
            {
                1 => badgeSprites[0],
                2 => badgeSprites[1],
                _ => badgeSprites[2],
            };
            // Up to 5 badges keep their size; 8 badges shrink to 5 / 8 = 0.625. Without the cast
            // to float, the integer division would give 0.
            badge.Node.SizeRelativeToAnchors *= Math.Min(1, (float)MaxSprintRankBadgesInRow / ranks.Count);
        }
    }

    /// <summary>Shows nothing, because a race has a badge for each sprint instead of a track of steps.</summary>
    protected override void ShowStepTrack() { }

    /// <summary>
    /// Only a popup opened before the start closes here. One that already shows the end stays open.
    /// </summary>
    protected override bool ShouldCloseWhenEventEnds(EventEndReason endReason) => ShownEventState == RecurringEventState.StartTime;
}
