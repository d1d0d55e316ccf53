/*
 * Keeps per-session tallies of interstitials, spending and bubbles and prints them as a text
 * report. InitializeSession opens a session by raising SessionCount and giving each list a zero
 * entry for it; Count then adds to the entry whose Session equals SessionCount. Until
 * InitializeSession has run, amounts go to the previous session, or nowhere if there is none.
 */
namespace VevazAzovaz.Model;

/// <summary>Counts kept for testers, session by session.</summary>
public class DpEntity
{
    public int SessionCount;
    public List<DpSessionBasedCounterModel> MetaInterstitialCount = [],
        NormalTaskInterstitialCount = [],
        DynamicTaskInterstitialCount = [];
    public List<DpSessionBasedCounterModel> GemSpendCount = [],
        EnergySpendCount = [],
        BubbleCount = [];

    public void InitializeSession()
    {
        SessionCount++;
        // A null list is replaced by an empty one and stored back in its field, so that Add works
        // on the list the field keeps. When SessionCount goes from 2 to 3, each list gains an
        // entry with Session 3 and Counter 0.
        foreach (
            var counts in new[]
            {
                MetaInterstitialCount ??= [],
                NormalTaskInterstitialCount ??= [],
                DynamicTaskInterstitialCount ??= [],
                GemSpendCount ??= [],
                EnergySpendCount ??= [],
                BubbleCount ??= [],
            }
        )
        {
            counts.Add(new DpSessionBasedCounterModel { Session = SessionCount });
        }
    }

    /// <summary>Adds to a count of the current session.</summary>
    public void Count(Func<DpEntity, List<DpSessionBasedCounterModel>?> counts, int amount)
    {
        // A null list, or one without an entry for this session, leaves the amount uncounted.
        if (counts(this)?.Find(count => count.Session == SessionCount) is { } current)
            current.Counter += amount;
    }

    /// <summary>The report for testers.</summary>
    public override string ToString() =>
        $"*Total Session Count: {SessionCount}\n"
        + Report("Meta Interstitial Count", MetaInterstitialCount)
        + Report("Normal Task Interstitial Count", NormalTaskInterstitialCount)
        + Report("Dynamic Task Interstitial Count", DynamicTaskInterstitialCount)
        + Report("Gem Spend Count", GemSpendCount)
        + Report("Energy Spend Count", EnergySpendCount)
        + Report("Bubble Count", BubbleCount);

    /// <summary>
    /// A null list gives the title and a total of 0, with no session lines.
    /// </summary>
    private static string Report(string title, List<DpSessionBasedCounterModel>? counts) =>
        $"*{title}:\n"
        + string.Concat((counts ?? []).Select(count => $"Session {count.Session}: {count.Counter}\n"))
        + $"Session Total: {counts?.Sum(count => count.Counter) ?? 0}\n";

    /// <summary>One count in one session.</summary>
    public class DpSessionBasedCounterModel
    {
        public int Session;
        public int Counter;
    }
}
