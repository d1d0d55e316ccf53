namespace RibbonRoom;

/// <summary>The seasons of the season pass.</summary>
public class SeasonPassConfig : RemoteConfig<SeasonPassConfig>
{
    protected override string ConfigName => "default_season_pass_config";

    protected override bool IsComplete => SeasonPasses.TrueForAll(season => season.JsonData.ArePhasesInOrder);

    public List<SeasonPassConfigItem> SeasonPasses = [];

    /// <summary>The one that starts last; of several, the first in the list.</summary>
    public SeasonPassConfigItem? GetLatestSeason() => SeasonPasses.MaxBy(season => season.StartTime);
}

/// <summary>One season.</summary>
public class SeasonPassConfigItem
{
    public int ID;

    [JsonProperty("AddressableLabel")]
    [ContentReference(ContentReferenceKind.Season)]
    public string ContentLabel = "";
    public int MinimumLevel;

    /// <summary>In UTC Unix milliseconds; the end is the first moment after the season.</summary>
    public long StartTime;
    public long EndTime;
    public bool Enabled;
    public SeasonPassJsonData JsonData = new();
    public List<CoinToSeasonPointEntry>? CoinToSeasonPointMap = [];

    /// <summary>Both clocks must agree. A remote time of 0 is unknown, and never inside.</summary>
    public bool IsRunningAt(long localTime, long remoteTime) => IncludesTime(localTime) && IncludesTime(remoteTime);

    public int GetSeasonPointsForCoin(int coins)
    {
        if (CoinToSeasonPointMap is not { Count: > 0 } entries)
            return 0;
        var matchingEntry = entries.Find(entry => entry.MinCoin <= coins && coins <= entry.MaxCoin);
        if (matchingEntry != null)
            return matchingEntry.SeasonPoints;
        var lastEntry = entries[^1];
        return coins > lastEntry.MaxCoin ? lastEntry.SeasonPoints : 0;
    }

    private bool IncludesTime(long time) => StartTime <= time && time < EndTime;
}

/// <summary>The season points of tasks that pay a span of coins, both ends included.</summary>
public class CoinToSeasonPointEntry
{
    public int MinCoin;
    public int MaxCoin;
    public int SeasonPoints;
}
