/*
 * Plays one event of the calendar in a running game, for tests that treat timed features alike.
 * The constructor finds the event's ID and start by name, starts the game at level 9 at that time
 * and waits until a popup of the event appears. Join must come before rewards are earned and
 * claimed, because an event that was not started reports no unclaimed rewards. The type of the
 * handler decides how progress is earned and how rewards are named, and ComeForNextTurn uses the
 * time of arrival to reach the next run.
 */
using Newtonsoft.Json.Linq;
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

internal sealed class TimedEvent : TimedFeatureGame
{
    /// <summary>The event's id, and the seconds from the start of the test to the event's start in the calendar.</summary>
    public static readonly Dictionary<string, (int ID, double SecondsLater)> EventsByName = new()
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

    /// <summary>
    /// Four weeks in seconds, which is 2,419,200.
    /// </summary>
    private const double Cycle = 4 * 7 * 86400;

    private readonly int _id;
    /// <summary>
    /// The clock of the game when the first popup was showing, in milliseconds.
    /// </summary>
    private readonly long _arrived;

    public TimedEvent(string name)
    {
        (_id, var secondsLater) = EventsByName[name];
        EnableFeatures(name);
        StartReportJournal();
        this.StartAtLevel(9, secondsLater);
        this.GoHomeAndClosePopupsUntil(() => Form != null);
        // The handler exists only in the started game, so the name can't be read earlier.
        ReportName = Handler.GetReportName();
        _arrived = DateUtils.GetCurrentMilliseconds();
    }

    /// <summary>
    /// Milliseconds are divided by 1000d to keep fractions of a second. The result is negative
    /// after the end.
    /// </summary>
    public override double SecondsLeft => (Handler.RecurringEventEntity.EndUnix - DateUtils.GetCurrentMilliseconds()) / 1000d;

    protected override string ReportName { get; }

    /// <summary>
    /// Also false if there is no handler, because the pattern does not match null.
    /// </summary>
    public bool IsJoined => Handler is { IsActive: true, IsStarted: true };

    /// <summary>All saved data of the event as text, without the random opponents of a race.</summary>
    public string SavedData
    {
        get
        {
            var record = Handler.RecurringEventEntity;
            var besides = JObject
                .FromObject(Master.BoardEntity.FeatureEntity!)
                .Properties()
                .Where(part => part.Name.EndsWith("ExtraEntity"));
            // Opponents are random, so for a race only the player's entity is taken. Other
            // entities lack this path and are used whole.
            var text = besides.Select(part => part.Value.SelectToken("RaceEntity.RaceUserEntity") ?? part.Value);
            return $"{record.Step} {record.Progress} {record.EventCurrency} {string.Join('\n', text)}";
        }
    }

    protected override int EventID => _id;

    /// <summary>
    /// An event that was not started comes first, so that its type no longer matters. In the last
    /// arm, the second argument of Range is a count: from step 3 to step 5 after claiming, it is 2
    /// and covers steps 3 and 4.
    /// </summary>
    protected override IEnumerable<string> UnclaimedRewards =>
        Handler switch
        {
            { IsStarted: false } => [],
            RaceHandler race => race.CanOpenChest ? [$"{ReportName}_{race.Step}_1"] : [],
            IEventCurrencyHandler => [$"{ReportName}_Conversion"],
            MiniBoardHandlerBase board => board.GetUnclaimedRewards().Any()
                ? [$"{ReportName}_Conversion", $"{ReportName}_unclaimedrewards"]
                : [$"{ReportName}_Conversion"],
            _ => Enumerable.Range(Handler.Step, Handler.GetProgressAfterClaimingAll().Step - Handler.Step).SelectMany(PrizesOf),
        };

    /// <summary>
    /// Found anew at each use, because a restart can replace the handler.
    /// </summary>
    private RecurringEventHandlerBase Handler => Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(_id)!;

    /// <summary>The state that the event's popup shows, or null if the popup is closed.</summary>
    private static EventState? Form => (PopupManager.FindTopLayerPopup<BasePopup>() as RecurringEventPopupBase)?.State;

    /// <summary>Restarts the game when the calendar brings the event again.</summary>
    public void ComeForNextTurn()
    {
        // The time since the arrival is subtracted, so the game lands at the same point of the
        // next run. After one hour of play, 2,415,600 seconds remain.
        Restart(Cycle - (DateUtils.GetCurrentMilliseconds() - _arrived) / 1000d);
        this.GoHomeAndClosePopupsUntil(() => Form != null);
    }

    public override void Join()
    {
        // The popup must show the invitation and accept input, or the tap on the play button would
        // have no effect. The last wait makes sure that the event is active when the method
        // returns.
        RunUntil(() => Form == EventState.StartTime && AcceptsInput);
        RunFor(1);
        this.TapOn(PopupManager.FindTopLayerPopup<RecurringEventPopup>()!.PlayButton.Node);
        RunUntil(() => Form == EventState.Active && AcceptsInput);
    }

    /// <summary>Earns enough for two steps, one stage of a race, or a few hats.</summary>
    public override void EarnReward()
    {
        // Races count coins, so the player gets as many as the current stage needs. On the last
        // step of a plain event, PointsOf gives 0 for the step after it, and only the current one
        // is paid.
        if (Handler is RaceHandler)
            User.ChangeCoin(Handler.CurrentRewardData!.NeededPoint);
        else if (Handler is IEventCurrencyHandler)
            CallCheat("AddEventCurrency", $"eventID={_id}", "amount=9");
        else if (Handler is MiniBoardHandlerBase)
            CallCheat("AddDollItem", "ItemLevel=3");
        else
            CallCheat("AddEventPoints", $"eventID={_id}", $"points={PointsOf(Handler.Step) + PointsOf(Handler.Step + 1)}");
        RunFor(1);
    }

    public override void SkipToLastStep()
    {
        if (Handler is IEventCurrencyHandler or MiniBoardHandlerBase)
            return;
        // Advances by the difference, so at step 3 of 10 it moves 7 steps on and ends at the last
        // one.
        Handler.IncrementStep(Handler.Rewards.Count - Handler.Step);
    }

    public override void BeginClaim()
    {
        // The ID decides where the event's button is: on the board up to GalacticDream, otherwise
        // on the home screen, where the icon is found by its handler.
        if (_id <= FeatureIDs.GalacticDream)
        {
            GoToBoard();
            this.TapOn(((RecurringEventIcon)Board.TaskStripController.FindFeatureIcon(_id)!).PopupButton.Node);
        }
        else
            this.TapOn(
                Node.Root.GetComponentsInChildren<RecurringEventHomeIcon>(activeOnly: true)
                    .Find(icon => icon.Handler == Handler)!
                    .ButtonNode
            );
        RunFor(2);
    }

    protected override (string, JToken) CreateChangedConfig(ConfigChange plan)
    {
        var key = FeatureList
            .EnabledFeatures.OfType<RecurringEventFeature>()
            .First(feature => feature.EventID == _id)
            .RemoteConfigs.First()
            .Key;
        var record = ReadBuiltInConfig(key);
        // Without a MainConfig part the settings are at the top level, and main is then the same
        // object as record. Changes to main therefore end up in the returned record in both cases.
        var main = record["MainConfig"] ?? record;
        if (plan == ConfigChange.Off)
        {
            // A config that switches the event off contains only this switch.
            var off = new JObject { ["Disable"] = true };
            return (key, main == record ? off : new JObject { ["MainConfig"] = off });
        }
        // The game starts at level 9, so a minimum of 30 shuts the player out of the event and its
        // teaser.
        if (plan == ConfigChange.ForOlderPlayers)
            main["MinimumLevel"] = main["MinimumLevelForTeaserShow"] = 30;
        if (plan == ConfigChange.Unplayable && Handler is RaceHandler)
        {
            // Takes away the last bot and the last reward of each sprint, so the race has fewer of
            // both than its built-in config.
            record["BotConfig"]!["VeskRaceBotConfigItem"]!.Last!.Remove();
            foreach (var sprint in main["Rewards"]!)
                sprint["SupRewards"]!.Last!.Remove();
        }
        return (key, record);
    }

    protected override bool IsEndPopup(string screen) => screen == $"feature_finished_{ReportName}";

    /// <summary>
    /// A step after the last one costs nothing, which lets EarnReward ask for the next step without
    /// a check of its own.
    /// </summary>
    private int PointsOf(int step) => step > Handler.Rewards.Count ? 0 : Handler.GetReward(step)!.NeededPoint;

    /// <summary>
    /// The reward of the step itself comes first. Only Rush adds names for small rewards, numbered
    /// from 1, and a missing list counts as empty.
    /// </summary>
    private IEnumerable<string> PrizesOf(int step) =>
        Enumerable
            .Range(1, _id == FeatureIDs.Rush ? Handler.GetReward(step)!.SupRewards?.Count ?? 0 : 0)
            .Select(small => $"{ReportName}_{step}_{small}")
            .Prepend($"{ReportName}_{step}");
}
