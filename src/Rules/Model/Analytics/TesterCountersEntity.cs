/*
 * Keeps a separate list for each tracked quantity, with one entry per session.
 * StartSessionCounters has to run first in a session, because it raises SessionCount and appends
 * the entries that AddToCurrentSessionCounter later finds by that number. ToString prints the
 * lists with their totals.
 */
namespace RibbonRoom;

/// <summary>Counts ads, spent currencies and bubbles in each session, for testers.</summary>
public class TesterCountersEntity
{
    public int SessionCount;
    public List<SessionCounter> MetaInterstitialCount = [],
        NormalTaskInterstitialCount = [];

    /// <summary>
    /// Saves and the text for testers call these counts "Dynamic", while the code calls them short
    /// tasks. The key must stay for existing saves to load.
    /// </summary>
    [JsonProperty("DynamicTaskInterstitialCount")]
    public List<SessionCounter> ShortTaskInterstitialCount = [];
    public List<SessionCounter> GemSpendCount = [],
        EnergySpendCount = [],
        BubbleCount = [];

    public void StartSessionCounters()
    {
        // Must be raised before the counters are added, since they take their session number from
        // it. The first call on a new object creates entries for session 1.
        SessionCount++;
        AddCounterForCurrentSession(ref MetaInterstitialCount);
        AddCounterForCurrentSession(ref NormalTaskInterstitialCount);
        AddCounterForCurrentSession(ref ShortTaskInterstitialCount);
        AddCounterForCurrentSession(ref GemSpendCount);
        AddCounterForCurrentSession(ref EnergySpendCount);
        AddCounterForCurrentSession(ref BubbleCount);
    }

    /// <summary>
    /// Takes the field by reference so that a list created for a null field is kept in the object.
    /// </summary>
    private void AddCounterForCurrentSession(ref List<SessionCounter> counters)
    {
        counters ??= [];
        counters.Add(new SessionCounter { Session = SessionCount });
    }

    /// <summary>
    /// The caller picks the list with a function, such as counters =&gt; counters.GemSpendCount. If
    /// that list is null or has no entry for the current session, the amount is dropped.
    /// </summary>
    public void AddToCurrentSessionCounter(Func<TesterCountersEntity, List<SessionCounter>?> getCounters, int amount)
    {
        if (getCounters(this)?.Find(count => count.Session == SessionCount) is { } current)
            current.Counter += amount;
    }

    /// <summary>Returns all counters as a text for testers.</summary>
    public override string ToString() =>
        $"*Total Session Count: {SessionCount}\n"
        + FormatSessionCounts("Meta Interstitial Count", MetaInterstitialCount)
        + FormatSessionCounts("Normal Task Interstitial Count", NormalTaskInterstitialCount)
        + FormatSessionCounts("Dynamic Task Interstitial Count", ShortTaskInterstitialCount)
        + FormatSessionCounts("Gem Spend Count", GemSpendCount)
        + FormatSessionCounts("Energy Spend Count", EnergySpendCount)
        + FormatSessionCounts("Bubble Count", BubbleCount);

    /// <summary>
    /// The total covers all listed sessions: counts of 3 and 5 give two lines and "Session Total:
    /// 8". A null list gives only the title and a total of 0.
    /// </summary>
    private static string FormatSessionCounts(string title, List<SessionCounter>? counters) =>
        $"*{title}:\n"
        + string.Concat((counters ?? []).Select(count => $"Session {count.Session}: {count.Counter}\n"))
        + $"Session Total: {counters?.Sum(count => count.Counter) ?? 0}\n";

    public class SessionCounter
    {
        public int Session;
        public int Counter;
    }
}
