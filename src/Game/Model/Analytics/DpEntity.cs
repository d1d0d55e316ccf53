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

    /// <summary>One count in one session.</summary>
    public class DpSessionBasedCounterModel
    {
        public int Session;
        public int Counter;
    }
}
