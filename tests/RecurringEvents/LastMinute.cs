using Tests.TasksTests;
using VevazAzovaz.RecurringEvents;

namespace Tests.RecurringEventsTests;

/// <summary>Any event in the hours of its turn, with the player at home.</summary>
public sealed class LastMinute : EnergyEventPlay
{
    public static readonly Dictionary<string, (int ID, double SecondsLater)> Events = new()
    {
        ["PinataParty"] = (FeatureIDs.OrlensPinataParty, 80_000),
        ["DateNight"] = (FeatureIDs.OrlensDateNight, 684_800),
        ["ArtStudio"] = (FeatureIDs.OrlensArtStudioRenovation, 1_289_600),
        ["Rush"] = (FeatureIDs.OrlensRush, 1_894_400),
        ["GalacticDream"] = (FeatureIDs.GalacticDream, 166_400),
        ["PoolRace"] = (FeatureIDs.PoolRace, 511_400),
        ["AirRace"] = (FeatureIDs.AirRace, 1_721_400),
        ["HatTrick"] = (FeatureIDs.HatTrick, 0),
        ["GuessWho"] = (FeatureIDs.GuessWho, 1_376_400),
        ["MiniBoardProgression"] = (FeatureIDs.MiniBoardProgression, 1_980_400),
    };

    private readonly int _id;

    public LastMinute(string name)
        : base(name, Events[name].ID, 0, Events[name].SecondsLater, lessons: false, isReported: true)
    {
        _id = Events[name].ID;
        Code = Handler.GetFireBaseCodeName();
    }

    public RecurringEventHandlerBase Handler => Master.MasterFeatureHandler.GetHandlerWithoutCheck<RecurringEventHandlerBase>(_id)!;

    public double SecondsLeft => (Handler.RecurringEventEntity.EndUnix - DateUtils.CurrentMillisecond()) / 1000d;

    /// <summary>How often the event has said farewell.</summary>
    public int Farewells =>
        Journal!.Entries.Count(entry => entry.Name == "screen_shown" && Equals(entry["type"], $"feature_finished_{Code}"));

    /// <summary>What the event has paid, with the number of times.</summary>
    public string Paid =>
        string.Join(
            ' ',
            Journal!
                .Entries.Where(entry => entry.Name.EndsWith("_get", StringComparison.Ordinal))
                .Select(entry => (entry.Name, Trigger: $"{entry["trigger"]}"))
                .Where(paid => paid.Trigger.StartsWith(Code, StringComparison.Ordinal))
                .GroupBy(paid => paid)
                .Select(times => times.Key.Trigger + (times.Count() > 1 ? $" x{times.Count()}" : ""))
                .Distinct()
                .Order(StringComparer.Ordinal)
        );

    /// <summary>What the event will have paid in the end.</summary>
    public string Reached =>
        string.Join(' ', Paid.Split(' ', StringSplitOptions.RemoveEmptyEntries).Concat(Owed).Distinct().Order(StringComparer.Ordinal));

    private string Code { get; }

    private IEnumerable<string> Owed =>
        Handler switch
        {
            { IsStarted: false } => [],
            VevazAzovaz.RecurringEvents.RaceEvent.RaceHandler race => race.IsChestDue ? [$"{Code}_{race.Step}_1"] : [],
            IEventCurrencyHandler => [$"{Code}_Conversion"],
            MiniBoardHandlerBase board => board.GetUnclaimedRewardList().Any()
                ? [$"{Code}_Conversion", $"{Code}_unclaimedrewards"]
                : [$"{Code}_Conversion"],
            _ => Enumerable.Range(Handler.Step, Handler.CalculateClaimableStepCount()).SelectMany(PrizesOf),
        };

    /// <summary>Enough for two steps, a sprint or a few hats.</summary>
    public void Earn()
    {
        if (Handler is VevazAzovaz.RecurringEvents.RaceEvent.RaceHandler)
            User.ChangeCoin(Handler.CurrentRewardData!.NeededPoint);
        else if (Handler is IEventCurrencyHandler)
            GiveCurrency(9);
        else if (Handler is MiniBoardHandlerBase)
            CallCheat("AddDollItem", "ItemLevel=3");
        else
            CallCheat("AddEventPoints", $"eventID={_id}", $"points={PointsOf(Handler.Step) + PointsOf(Handler.Step + 1)}");
        Step(1);
    }

    public void SkipToLastStep()
    {
        if (Handler is IEventCurrencyHandler or MiniBoardHandlerBase)
            return;
        Handler.IncrementStep(Handler.Rewards.Count - Handler.Step);
        Handler.SetCurrentRewardData();
    }

    /// <summary>Goes to where the event pays, and stops in the middle of the show.</summary>
    public void BeginClaim()
    {
        if (_id <= FeatureIDs.GalacticDream)
        {
            GoToBoard();
            this.TapOn(((RecurringEventIcon)Board.BoardScrollableAreaController.GetFeatureIcon(_id)!).PopupButton.Node);
        }
        else
            this.TapOn(Visible<RecurringEventHomeIcon>(icon => icon.Handler == Handler).ButtonRectTransform);
        Step(2);
    }

    public void GoToBoard()
    {
        Tap("PlayButtonView/PlayButton");
        StepUntil(() => ScreenName == "board" && TakesInput);
        BeQuiet();
    }

    /// <summary>Goes home and answers all that comes, twice, as two popups may be others'.</summary>
    public void ComeHome()
    {
        for (var times = 0; times < 2; times++)
        {
            if (ScreenName == "home")
                GoToBoard();
            Tap("HomeButton");
            StepUntil(() => ScreenName == "home");
            BeQuiet();
        }
    }

    /// <summary>Sees all shows and popups to their end.</summary>
    public void BeQuiet()
    {
        for (var quiet = 0; quiet < 4; Step(0.7f))
        {
            quiet = TakesInput && PopupName == "none" ? quiet + 1 : 0;
            if (TakesInput && quiet == 0)
                this.Dismiss();
        }
    }

    private int PointsOf(int step) => step > Handler.Rewards.Count ? 0 : Handler.ModelData.GetReward(step)!.NeededPoint;

    private IEnumerable<string> PrizesOf(int step) =>
        Enumerable
            .Range(1, _id == FeatureIDs.OrlensRush ? Handler.ModelData.GetReward(step)!.SupRewards?.Count ?? 0 : 0)
            .Select(small => $"{Code}_{step}_{small}")
            .Prepend($"{Code}_{step}");

    private static T Visible<T>(Predicate<T> match)
        where T : Component => Node.Root.GetAllInChildren<T>(activeOnly: true).Find(match)!;
}
