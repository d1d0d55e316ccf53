/*
 * Drives a running game through one calendar event, so that shared tests can join it, earn and
 * claim its rewards, and meet it again in its next run. The constructor looks the event up by
 * name, starts the game at level 9 at the matching moment and waits until the event's popup shows.
 * Later calls reach the event through Handler and branch on its type, because races, events with
 * their own currency, the mini board and plain step events earn and name rewards differently. The
 * invitation has to be accepted first, since nothing counts as unclaimed before the player has
 * started.
 */
using Newtonsoft.Json.Linq;
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

internal sealed class RecurringEventTestGame : TimedFeatureTestGame
{
    /// <summary>The seconds count from the start of the test to the start of the event.</summary>
    public static readonly Dictionary<string, (int ID, double SecondsLater)> EventIdsAndSecondsUntilStartByName = new()
    {
        ["PinataParty"] = (FeatureIDs.PinataParty, 80_000),
        ["DateNight"] = (FeatureIDs.DateNight, 684_800),
        ["ArtStudio"] = (FeatureIDs.ArtStudio, 1_289_600),
        ["Rush"] = (FeatureIDs.Rush, 1_894_400),
        ["GalacticDream"] = (FeatureIDs.GalacticDream, 166_400),
        ["PoolRace"] = (FeatureIDs.PoolRace, 511_400),
        ["AirRace"] = (FeatureIDs.AirRace, 1_721_400),
        ["HatTrick"] = (FeatureIDs.HatTrick, 0),
        ["GuessWho"] = (FeatureIDs.GuessWho, 1_376_400),
        ["MiniBoardProgression"] = (FeatureIDs.MiniBoardProgression, 1_980_400),
    };

    private const double SecondsBetweenEventRunStarts = 4 * 7 * 86400;

    private readonly int _eventId;
    /// <summary>
    /// Taken when the first popup is already showing, so that the time the test has used since then
    /// can be subtracted from the wait for the next run.
    /// </summary>
    private readonly long _firstInvitationTimeMs;

    public RecurringEventTestGame(string name)
    {
        (_eventId, var secondsLater) = EventIdsAndSecondsUntilStartByName[name];
        EnableGameFeatures(name);
        StartAnalyticsReportJournal();
        this.StartAtLevel(9, secondsLater);
        this.GoHomeAndClosePopupsUntil(() => ShownEventState != null);
        // The prefix comes from the handler of the running game, so it can only be read after the
        // start.
        RewardNamePrefixForAnalytics = Handler.GetFeatureNameForAnalytics();
        _firstInvitationTimeMs = DateUtils.GetCurrentUnixMilliseconds();
    }

    /// <summary>
    /// Becomes negative once the end of the run has passed.
    /// </summary>
    public override double SecondsUntilFeatureEnds =>
        (Handler.CurrentRun.SavedEvent.EndUnix - DateUtils.GetCurrentUnixMilliseconds()) / 1000d;

    protected override string RewardNamePrefixForAnalytics { get; }

    /// <summary>
    /// A missing handler or run gives false instead of an exception, because the pattern does not
    /// match null.
    /// </summary>
    public bool IsEventJoined => Handler is { IsActive: true, CurrentRun.HasPlayerStarted: true };

    /// <summary>Leaves out the random opponents of a race.</summary>
    public string SavedEventAsText
    {
        get
        {
            var record = Handler.CurrentRun.SavedEvent;
            var besides = JObject
                .FromObject(GameRoot.PlayerSave.FeatureEntity!)
                .Properties()
                .Where(part => part.Name.EndsWith("ExtraEntity"));
            // For a race, only the player's own part is kept. Where that path does not exist,
            // SelectToken gives null and the whole entity is used.
            var text = besides.Select(part => part.Value.SelectToken("RaceEntity.RaceUserEntity") ?? part.Value);
            return $"{record.Step} {record.Progress} {record.EventCurrency} {string.Join('\n', text)}";
        }
    }

    protected override int EventId => _eventId;

    /// <summary>
    /// The order of the arms matters: an event that was not joined has no rewards, whatever its
    /// type, and the last arm takes the events that award whole steps. There the end of the range
    /// is exclusive, so with current step 2 and step 4 after claiming, the names of steps 2 and 3
    /// are returned.
    /// </summary>
    protected override IEnumerable<string> UnclaimedRewardNames =>
        Handler switch
        {
            { CurrentRun.HasPlayerStarted: false } => [],
            RaceHandler race => race.CanOpenChest ? [$"{RewardNamePrefixForAnalytics}_{race.Progress.CurrentStepNumber}_1"] : [],
            IEventWithOwnCurrency => [$"{RewardNamePrefixForAnalytics}_Conversion"],
            MiniBoardProgressionHandler board => board.GetUnclaimedRewards().Any()
                ? [$"{RewardNamePrefixForAnalytics}_Conversion", $"{RewardNamePrefixForAnalytics}_unclaimedrewards"]
                : [$"{RewardNamePrefixForAnalytics}_Conversion"],
            _ => Enumerable
                .Range(
                    Handler.Progress.CurrentStepNumber,
                    Handler.Progress.GetProgressAfterClaims().Step - Handler.Progress.CurrentStepNumber
                )
                .SelectMany(GetRewardNamesOfStep),
        };

    /// <summary>
    /// Looked up at each use instead of being stored, so that it belongs to the current GameRoot
    /// after a restart.
    /// </summary>
    private RecurringEventHandlerBase Handler => GameRoot.FeatureManager.FindRecurringEvent<RecurringEventHandlerBase>(_eventId)!;

    /// <summary>Null if the event's popup is closed.</summary>
    private static RecurringEventState? ShownEventState =>
        (PopupManager.FindPopupInTopLayer<BasePopup>() as RecurringEventPopupBase)?.ShownEventState;

    public void RestartAtNextEventRun()
    {
        // The runs start 2,419,200 seconds apart. If the test has used 100 seconds since the first
        // invitation, the game restarts 2,419,100 seconds later, at the same point of the next
        // run.
        Restart(SecondsBetweenEventRunStarts - (DateUtils.GetCurrentUnixMilliseconds() - _firstInvitationTimeMs) / 1000d);
        this.GoHomeAndClosePopupsUntil(() => ShownEventState != null);
    }

    public override void AcceptInvitation()
    {
        RunUntil(() => ShownEventState == RecurringEventState.StartTime && AcceptsInput);
        RunFor(1);
        this.TapNode(PopupManager.FindPopupInTopLayer<RecurringEventPopup>()!.PlayButton.Node);
        RunUntil(() => ShownEventState == RecurringEventState.Active && AcceptsInput);
    }

    /// <summary>Earns enough for two steps, one stage of a race, or a few hats.</summary>
    public override void EarnFeatureReward()
    {
        // A race advances by earned coins and the others by cheats. For plain step events, the
        // points of the current and the next step are added together, and on the last step the
        // second number is 0.
        if (Handler is RaceHandler)
            User.ChangeCoins(Handler.Progress.CurrentStep!.NeededPoint);
        else if (Handler is IEventWithOwnCurrency)
            CallCheat("AddEventCurrency", $"eventID={_eventId}", "amount=9");
        else if (Handler is MiniBoardProgressionHandler)
            CallCheat("AddDollItem", "ItemLevel=3");
        else
            CallCheat(
                "AddEventPoints",
                $"eventID={_eventId}",
                $"points={GetRequiredPointsOfStep(Handler.Progress.CurrentStepNumber) + GetRequiredPointsOfStep(Handler.Progress.CurrentStepNumber + 1)}"
            );
        RunFor(1);
    }

    public override void SkipToLastStep()
    {
        if (Handler is IEventWithOwnCurrency or MiniBoardProgressionHandler)
            return;
        // Only the step changes; the points already earned in the current step are carried over.
        Handler.Progress.JumpToStep(Handler.Progress.Steps.Count, Handler.Progress.PointsInCurrentStep);
    }

    public override void StartClaimingReward()
    {
        // Events with an ID up to that of GalacticDream are claimed at the task strip of the
        // board, the others at their icon on the home screen.
        if (_eventId <= FeatureIDs.GalacticDream)
        {
            GoToBoard();
            this.TapNode(((RecurringEventTaskStripIcon)CurrentGame.TaskStrip!.Icons.FindFeatureIcon(_eventId)!).PopupButton.Node);
        }
        else
            this.TapNode(
                Node.Root.GetComponentsInChildren<RecurringEventHomeIcon>(activeOnly: true)
                    .Find(icon => icon.Handler == Handler)!
                    .ButtonNode
            );
        RunFor(2);
    }

    protected override (string, JToken) CreateChangedConfig(EventConfigChangeKind change)
    {
        var key = FeatureList
            .EnabledFeatures.OfType<RecurringEventFeature>()
            .First(feature => feature.EventID == _eventId)
            .RemoteConfigs.First()
            .Key;
        var record = ReadBuiltInConfig(key);
        // Some configs nest their settings in MainConfig and others are flat. In a flat one, main
        // and record are the same object, and the comparison below uses this to return the switch
        // in the same shape.
        var main = record["MainConfig"] ?? record;
        if (change == EventConfigChangeKind.Off)
        {
            // A config that switches the event off contains only this switch.
            var off = new JObject { ["Disable"] = true };
            return (key, main == record ? off : new JObject { ["MainConfig"] = off });
        }
        // Level 30 is above the level 9 at which the constructor starts the game, so the player is
        // too young for the event and for its teaser.
        if (change == EventConfigChangeKind.ForOlderPlayers)
            main["MinimumLevel"] = main["MinimumLevelForTeaserShow"] = 30;
        if (change == EventConfigChangeKind.Unplayable && Handler is RaceHandler)
        {
            // Shortens the list of bots by one entry, and the reward list of each sprint by one as
            // well.
            record["BotConfig"]!["VeskRaceBotConfigItem"]!.Last!.Remove();
            foreach (var sprint in main["Rewards"]!)
                sprint["SupRewards"]!.Last!.Remove();
        }
        return (key, record);
    }

    protected override bool IsEndPopup(string popupName) => popupName == $"feature_finished_{RewardNamePrefixForAnalytics}";

    /// <summary>
    /// Steps past the end need 0 points. Without this check, GetStepOrLast would count the last
    /// step twice.
    /// </summary>
    private int GetRequiredPointsOfStep(int step) =>
        step > Handler.Progress.Steps.Count ? 0 : Handler.Progress.GetStepOrLast(step)!.NeededPoint;

    /// <summary>
    /// Only Rush has small rewards within a step. Step 2 with two of them gives the endings _2,
    /// _2_1 and _2_2; for other events the range is empty and only _2 remains.
    /// </summary>
    private IEnumerable<string> GetRewardNamesOfStep(int step) =>
        Enumerable
            .Range(1, _eventId == FeatureIDs.Rush ? Handler.Progress.GetStepOrLast(step)!.SupRewards?.Count ?? 0 : 0)
            .Select(small => $"{RewardNamePrefixForAnalytics}_{step}_{small}")
            .Prepend($"{RewardNamePrefixForAnalytics}_{step}");
}
