/*
 * Runs a feature of limited duration through one common scenario, so that the same test can cover
 * each feature by its name. CreateGame picks the subclass, which supplies the steps: accept the
 * invitation, earn a reward, start to claim it. The results are read from the journal of analytics
 * reports, which must therefore be started before the game reports anything of interest. The two
 * Publish methods derive changed configs from the built-in ones and put them on the fake online
 * services.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RecurringEventsTests;

/// <summary>Starts with the invitation to a feature of limited duration, such as an event, a season or an album.</summary>
public abstract class TimedFeatureTestGame : HeadlessGame
{
    /// <summary>
    /// CreateGame also knows "Album" and "Trail", which are not added here.
    /// </summary>
    public static IEnumerable<string> FeatureNames =>
        [.. RecurringEventTestGame.EventIdsAndSecondsUntilStartByName.Keys, "Garden", "Season", "Party"];

    public abstract double SecondsUntilFeatureEnds { get; }

    public virtual int GetExpectedEndPopupCount(bool hasJoined) => 1;

    /// <summary>
    /// Counts reports and not open popups, so a popup that was closed still counts, and one that
    /// opened twice counts twice.
    /// </summary>
    public virtual int ShownEndPopupCount =>
        AnalyticsReportJournal!.Reports.Count(entry => entry.Name == "screen_shown" && IsEndPopup($"{entry["type"]}"));

    /// <summary>"x2" follows the names of rewards that were granted twice.</summary>
    public virtual IReadOnlyList<string> GrantedRewardNames =>
        [
            .. RewardReports
                .GroupBy(paid => (paid.Name, Trigger: $"{paid["trigger"]}"))
                .Select(times => times.Key.Trigger + (times.Count() > 1 ? $" x{times.Count()}" : ""))
                .Distinct()
                .Order(StringComparer.Ordinal),
        ];

    /// <summary>
    /// Evaluated on each read from the rewards granted so far, so read it before the feature ends.
    /// Granted "a" with unclaimed "a" and "b" gives "a" and "b", but a double grant stays visible
    /// as "a x2" beside "a".
    /// </summary>
    public virtual IReadOnlyList<string> ExpectedRewardNames =>
        [.. GrantedRewardNames.Union(UnclaimedRewardNames).Order(StringComparer.Ordinal)];

    /// <summary>
    /// The trigger tells which feature paid the reward. A report without a trigger yields an empty
    /// text, which matches no prefix that has characters.
    /// </summary>
    protected IEnumerable<AnalyticsReportJournal.RecordedReport> RewardReports =>
        AnalyticsReportJournal!.Reports.Where(entry =>
            entry.Name.EndsWith("_get", StringComparison.Ordinal)
            && $"{entry["trigger"]}".StartsWith(RewardNamePrefixForAnalytics, StringComparison.Ordinal)
        );

    protected abstract string RewardNamePrefixForAnalytics { get; }

    protected virtual IEnumerable<string> UnclaimedRewardNames => [];

    protected virtual int EventId => 0;

    /// <summary>
    /// A name without its own case is taken as the name of a recurring event, so a misspelled name
    /// is not rejected here.
    /// </summary>
    public static TimedFeatureTestGame CreateGame(string featureName) =>
        featureName switch
        {
            "Garden" => new TimedBoardWeekTestGame(),
            "Season" => new TimedSeasonTestGame(),
            "Party" => new TimedDailyChallengeTestGame(),
            "Album" => new TimedAlbumTestGame(),
            "Trail" => new TimedEndlessTreasureTestGame(),
            _ => new RecurringEventTestGame(featureName),
        };

    public abstract void AcceptInvitation();

    /// <summary>Makes the next claim the last one.</summary>
    public virtual void SkipToLastStep() { }

    public abstract void EarnFeatureReward();

    /// <summary>Returns while the reward is still being shown.</summary>
    public abstract void StartClaimingReward();

    public virtual void GoToBoard()
    {
        Tap("PlayButtonView/PlayButton");
        RunUntil(() => ScreenName == "board" && AcceptsInput);
        CloseAllPopups();
    }

    /// <summary>Closes all popups twice, because each visit opens at most two.</summary>
    public void GoHomeAndCloseAllPopups()
    {
        CloseAllPopups();
        // A pass that begins at home visits the board and returns; one that begins on the board
        // only goes home. Starting on the board, the first pass thus goes home and the second
        // makes the round trip.
        for (var times = 0; times < 2; times++)
        {
            if (ScreenName == "home")
            {
                Tap("PlayButtonView/PlayButton");
                RunUntil(() => ScreenName == "board" && AcceptsInput);
                CloseAllPopups();
            }
            if (ScreenName == "board")
                Tap("HomeButton");
            RunUntil(() => ScreenName == "home");
            CloseAllPopups();
        }
    }

    public void CloseAllPopups()
    {
        // Ends after four checks in a row without a popup, 0.7 seconds apart, so at least 2.8
        // seconds pass. A popup or blocked input sets the count back to 0, which also catches
        // popups that open shortly after another one closes.
        for (var quiet = 0; quiet < 4; RunFor(0.7f))
        {
            quiet = AcceptsInput && PopupName == "none" ? quiet + 1 : 0;
            if (AcceptsInput && quiet == 0)
                this.CloseTopPopup();
        }
    }

    /// <summary>Does not close the popup below the rewards.</summary>
    public void CloseRewardPresentations()
    {
        while (PopupName is nameof(RewardPresentationPopup) or nameof(RecurringEventUniqueRewardPopup))
        {
            this.CloseTopPopup();
            // Another reward may follow the closed one, so the popup's name is only checked again
            // after this wait.
            RunFor(1);
            RunUntil(() => AcceptsInput);
        }
    }

    /// <summary>The game uses the changed config from the next start on.</summary>
    public void PublishConfigChange(EventConfigChangeKind change)
    {
        // AsItWas passes both conditions: it publishes the unchanged calendar here and the
        // feature's own config below. The other three kinds skip the second block, so they also
        // work for features that do not override CreateChangedConfig.
        if (
            change
            is EventConfigChangeKind.NoCalendar
                or EventConfigChangeKind.NextWeek
                or EventConfigChangeKind.EachWeek
                or EventConfigChangeKind.AsItWas
        )
        {
            var calendar = (JObject)RemoteFeatures.FeatureCalendar.BuiltInJson.DeepClone();
            var weeks = (JArray)calendar["WeeklyRotation"]!["Weeks"]!;
            if (change == EventConfigChangeKind.NoCalendar)
                weeks.Clear();
            // The condition ignores the week, so the loop runs for all weeks or for none. The
            // remainder wraps the last week around: of four weeks, index 3 becomes 0.
            foreach (var week in weeks.Where(_ => change == EventConfigChangeKind.NextWeek))
                week["WeekIndex"] = ((int)week["WeekIndex"]! + 1) % weeks.Count;
            foreach (var week in weeks.Where(_ => change == EventConfigChangeKind.EachWeek))
                (week["Parts"], week["FullWeekEvents"]) = (new JArray(), new JArray(new JObject { ["EventID"] = EventId }));
            StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.FeatureCalendar.Key, calendar);
        }
        if (change is not (EventConfigChangeKind.NoCalendar or EventConfigChangeKind.NextWeek or EventConfigChangeKind.EachWeek))
        {
            var (key, record) = CreateChangedConfig(change);
            StartFakeOnlineServices().PublishRemoteFeature(key, record);
        }
    }

    /// <summary>The game uses the changed times from the next start on.</summary>
    /// <param name="durationFactor">The new duration as a factor of the current one.</param>
    public void PublishChangedSchedule(double durationFactor, int startDelayHours)
    {
        var calendar = (JObject)RemoteFeatures.FeatureCalendar.BuiltInJson.DeepClone();
        // The start hour is replaced and not shifted: a delay of 2 gives hour 10, whatever the
        // built-in hour is. The cast cuts off fractions, so half of 7 days is 3.
        foreach (var cycle in new[] { calendar["SeasonPassCycle"]!, calendar["CardCollectionCycle"]! })
            (cycle["SeasonDurationDays"], cycle["StartHourUTC"]) = (
                (int)(durationFactor * (int)cycle["SeasonDurationDays"]!),
                startDelayHours + 8
            );
        calendar["WeeklyRotation"]!["StartHourUTC"] = startDelayHours + 8;
        // Without the minimum, half of a one-day part would be cut to 0 days.
        foreach (var part in calendar.SelectTokens("WeeklyRotation.Weeks[*].Parts[*]"))
            part["DurationDays"] = Math.Max(1, (int)(durationFactor * (int)part["DurationDays"]!));
        StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.FeatureCalendar.Key, calendar);

        // The trail has a fixed start time in milliseconds, so here the delay is added to the
        // built-in value.
        var trail = EndlessTreasureFeature.RemoteConfig.BuiltInJson.DeepClone();
        (trail["DurationMs"], trail["StartTimeMs"]) = (
            (long)(durationFactor * (long)trail["DurationMs"]!),
            (long)trail["StartTimeMs"]! + startDelayHours * DateUtils.MsPerHour
        );
        StartFakeOnlineServices().PublishRemoteFeature(EndlessTreasureFeature.RemoteConfig.Key, trail);

        var challenge = ReadBuiltInConfig(DailyChallengeFeature.RemoteConfig.Key);
        challenge["NewDayStartTime"] = startDelayHours;
        if (durationFactor < 1)
            (challenge["DayConfigDictionary"], challenge["WeekConfigDictionary"]) = (new JObject(), new JObject());
        StartFakeOnlineServices().PublishRemoteFeature(DailyChallengeFeature.RemoteConfig.Key, challenge);
    }

    protected virtual (string Key, JToken Record) CreateChangedConfig(EventConfigChangeKind change) => throw new NotSupportedException();

    /// <summary>For features whose reports don't say which reward was granted.</summary>
    protected static IReadOnlyList<string> DescribeTotalRewardsByCurrency(
        IEnumerable<AnalyticsReportJournal.RecordedReport> grantReports,
        IEnumerable<IReward> unclaimedRewards
    ) =>
        [
            .. grantReports
                .Select(each => (each.Name, Amount: Convert.ToInt32(each["amount"])))
                .Concat(
                    unclaimedRewards
                        .GetValidRewards()
                        .SelectMany(prize => prize.Kind == RewardKind.RangeBasedChest ? prize.ChestContents! : [prize])
                        .Where(prize => prize.Kind == RewardKind.Collectable)
                        .Select(prize => (Name: $"{(CollectableType)prize.Id}_get".ToLowerInvariant(), prize.Amount))
                )
                .GroupBy(each => each.Name, each => each.Amount)
                .Select(currency => $"{currency.Key} {currency.Sum()}")
                .Order(StringComparer.Ordinal),
        ];

    /// <summary>
    /// Parses the asset anew on each call, so callers may edit the result without cloning it.
    /// </summary>
    protected static JObject ReadBuiltInConfig(string key) =>
        (JObject)JObject.Parse(Assets.ReadText($"service/default/{key}.json"))["Rules"]![0]!["Force"]!;

    /// <summary>
    /// Gets the "type" of a "screen_shown" report, which need not be the name of the popup's class.
    /// </summary>
    protected abstract bool IsEndPopup(string popupName);
}

/// <summary>Changes that designers may publish during an event.</summary>
public enum EventConfigChangeKind
{
    AsItWas,
    Off,
    /// <summary>
    /// The configs of the board week, the season and the album raise the required level to 30,
    /// above the level 9 or 12 of their players.
    /// </summary>
    ForOlderPlayers,

    /// <summary>The event cannot be played with this config.</summary>
    Unplayable,
    NoCalendar,
    NextWeek,
    EachWeek,
}
