using Newtonsoft.Json.Linq;

namespace Tests.RecurringEventsTests;

/// <summary>Something that lasts only for a time, with the player at home before its invitation.</summary>
public abstract class LastMinute : HeadlessGame
{
    /// <summary>All that has an end.</summary>
    public static IEnumerable<string> Names => [.. TimedEvent.Turns.Keys, "Garden", "Season", "Party"];

    public abstract double SecondsLeft { get; }

    /// <summary>How often it has to say farewell, to whoever joined or only saw the invitation.</summary>
    public virtual int CountDueFarewells(bool hasJoined) => 1;

    public virtual int Farewells => Journal!.Entries.Count(entry => entry.Name == "screen_shown" && IsFarewell($"{entry["type"]}"));

    /// <summary>What it has paid, with the number of times.</summary>
    public virtual IReadOnlyList<string> Paid =>
        [
            .. Payments
                .GroupBy(paid => (paid.Name, Trigger: $"{paid["trigger"]}"))
                .Select(times => times.Key.Trigger + (times.Count() > 1 ? $" x{times.Count()}" : ""))
                .Distinct()
                .Order(StringComparer.Ordinal),
        ];

    /// <summary>What it will have paid in the end.</summary>
    public virtual IReadOnlyList<string> Reached => [.. Paid.Union(Owed).Order(StringComparer.Ordinal)];

    protected IEnumerable<ReportJournal.Entry> Payments =>
        Journal!.Entries.Where(entry =>
            entry.Name.EndsWith("_get", StringComparison.Ordinal) && $"{entry["trigger"]}".StartsWith(Payer, StringComparison.Ordinal)
        );

    /// <summary>With this begins what it pays under, in reports.</summary>
    protected abstract string Payer { get; }

    protected virtual IEnumerable<string> Owed => [];

    /// <summary>By which the calendar knows it.</summary>
    protected virtual int EventID => 0;

    public static LastMinute Of(string name) =>
        name switch
        {
            "Garden" => new TimedGarden(),
            "Season" => new TimedSeason(),
            "Party" => new TimedParty(),
            "Album" => new TimedAlbum(),
            "Trail" => new TimedTrail(),
            _ => new TimedEvent(name),
        };

    /// <summary>Accepts the invitation.</summary>
    public abstract void Join();

    /// <summary>The next claim will be the last.</summary>
    public virtual void SkipToLastStep() { }

    /// <summary>Reaches something that it pays.</summary>
    public abstract void Earn();

    /// <summary>Goes to where it pays, and stops in the middle of the show.</summary>
    public abstract void BeginClaim();

    /// <summary>To the board on which it is played.</summary>
    public virtual void GoToBoard()
    {
        Tap("PlayButtonView/PlayButton");
        RunUntil(() => ScreenName == "board" && AcceptsInput);
        BeQuiet();
    }

    /// <summary>Goes home and answers all that comes, twice, as two popups may be others'.</summary>
    public void ComeHome()
    {
        BeQuiet();
        for (var times = 0; times < 2; times++)
        {
            if (ScreenName == "home")
            {
                Tap("PlayButtonView/PlayButton");
                RunUntil(() => ScreenName == "board" && AcceptsInput);
                BeQuiet();
            }
            if (ScreenName == "board")
                Tap("HomeButton");
            RunUntil(() => ScreenName == "home");
            BeQuiet();
        }
    }

    /// <summary>Sees all shows and popups to their end.</summary>
    public void BeQuiet()
    {
        for (var quiet = 0; quiet < 4; RunFor(0.7f))
        {
            quiet = AcceptsInput && PopupName == "none" ? quiet + 1 : 0;
            if (AcceptsInput && quiet == 0)
                this.CloseTopPopup();
        }
    }

    /// <summary>Taps all shows away, and leaves a popup under them open.</summary>
    public void SeeShows()
    {
        while (PopupName is nameof(RewardsShowPopup) or nameof(RecurringEventUniqueRewardPopup))
        {
            this.CloseTopPopup();
            RunFor(1);
            RunUntil(() => AcceptsInput);
        }
    }

    /// <summary>From the next start on all is delivered as it is now said.</summary>
    public void Deliver(Plan plan)
    {
        if (plan is Plan.NoCalendar or Plan.NextWeek or Plan.EachWeek or Plan.AsItWas)
        {
            var calendar = (JObject)RemoteFeatures.FeatureCalendar.BuiltInJson.DeepClone();
            var weeks = (JArray)calendar["WeeklyRotation"]!["Weeks"]!;
            if (plan == Plan.NoCalendar)
                weeks.Clear();
            foreach (var week in weeks.Where(_ => plan == Plan.NextWeek))
                week["WeekIndex"] = ((int)week["WeekIndex"]! + 1) % weeks.Count;
            foreach (var week in weeks.Where(_ => plan == Plan.EachWeek))
                (week["Parts"], week["FullWeekEvents"]) = (new JArray(), new JArray(new JObject { ["EventID"] = EventID }));
            StartFakeServices().PublishFeature(RemoteFeatures.FeatureCalendar.Key, calendar);
        }
        if (plan is not (Plan.NoCalendar or Plan.NextWeek or Plan.EachWeek))
        {
            var (key, record) = ChangeRecord(plan);
            StartFakeServices().PublishFeature(key, record);
        }
    }

    /// <summary>From the next start on all that has an end lasts longer or less long, or begins at another time.</summary>
    /// <param name="share">Of the present length.</param>
    /// <param name="hours">By so many later.</param>
    public void Reschedule(double share, int hours)
    {
        var calendar = (JObject)RemoteFeatures.FeatureCalendar.BuiltInJson.DeepClone();
        foreach (var cycle in new[] { calendar["SeasonPassCycle"]!, calendar["CardCollectionCycle"]! })
            (cycle["SeasonDurationDays"], cycle["StartHourUTC"]) = ((int)(share * (int)cycle["SeasonDurationDays"]!), hours + 8);
        calendar["WeeklyRotation"]!["StartHourUTC"] = hours + 8;
        foreach (var part in calendar.SelectTokens("WeeklyRotation.Weeks[*].Parts[*]"))
            part["DurationDays"] = Math.Max(1, (int)(share * (int)part["DurationDays"]!));
        StartFakeServices().PublishFeature(RemoteFeatures.FeatureCalendar.Key, calendar);

        var trail = EndlessTreasureFeature.Config.BuiltInJson.DeepClone();
        (trail["DurationMs"], trail["StartTimeMs"]) = (
            (long)(share * (long)trail["DurationMs"]!),
            (long)trail["StartTimeMs"]! + hours * DateUtils.OneHourInMilliSeconds
        );
        StartFakeServices().PublishFeature(EndlessTreasureFeature.Config.Key, trail);

        var challenge = ReadDelivered(DailyChallengeFeature.Config.Key);
        challenge["NewDayStartTime"] = hours;
        if (share < 1)
            (challenge["DayConfigDictionary"], challenge["WeekConfigDictionary"]) = (new JObject(), new JObject());
        StartFakeServices().PublishFeature(DailyChallengeFeature.Config.Key, challenge);
    }

    /// <summary>Its own configuration, switched off, for older players or unplayable.</summary>
    protected virtual (string Key, JToken Record) ChangeRecord(Plan plan) => throw new NotSupportedException();

    /// <summary>Where reports don't say which present it was.</summary>
    protected static IReadOnlyList<string> Sum(IEnumerable<ReportJournal.Entry> paid, IEnumerable<IReward> owed) =>
        [
            .. paid.Select(each => (each.Name, Amount: Convert.ToInt32(each["amount"])))
                .Concat(
                    owed.GetValidEntries()
                        .SelectMany(prize => prize.Kind == GameRewardType.RangeBasedChest ? prize.Contents! : [prize])
                        .Where(prize => prize.Kind == GameRewardType.Collectable)
                        .Select(prize => (Name: $"{(CollectableType)prize.Id}_get".ToLowerInvariant(), prize.Amount))
                )
                .GroupBy(each => each.Name, each => each.Amount)
                .Select(currency => $"{currency.Key} {currency.Sum()}")
                .Order(StringComparer.Ordinal),
        ];

    /// <summary>A record as it ships.</summary>
    protected static JObject ReadDelivered(string key) =>
        (JObject)JObject.Parse(Assets.ReadText($"service/default/{key}.json"))["Rules"]![0]!["Force"]!;

    protected abstract bool IsFarewell(string screen);
}

/// <summary>What designers may do while a turn runs.</summary>
public enum Plan
{
    AsItWas,
    Off,
    ForOlderPlayers,

    /// <summary>Something is missing or wrong without which nobody could begin.</summary>
    Unplayable,
    NoCalendar,
    NextWeek,
    EachWeek,
}
