namespace RibbonRoom;

public class SeasonPassConfig : RemoteConfig<SeasonPassConfig>
{
    protected override string ConfigName => "default_season_pass_config";

    protected override bool HasAllRequiredValues => SeasonPasses.TrueForAll(season => season.JsonData.ArePhasesNumberedWithoutGaps);

    public List<SeasonConfig> SeasonPasses = [];

    /// <summary>Returns the season with the latest start, or the first of several such seasons.</summary>
    public SeasonConfig? GetSeasonWithLatestStart() => SeasonPasses.MaxBy(season => season.StartTime);
}

public class SeasonConfig
{
    public int ID;

    [JsonProperty("AddressableLabel")]
    [ContentReference(ContentReferenceKind.Season)]
    public string ContentLabel = "";
    public int MinimumLevel;

    /// <summary>The start and end in UTC Unix milliseconds. The end is the first moment after the season.</summary>
    public long StartTime;
    public long EndTime;
    public bool Enabled;
    public SeasonTrackConfig JsonData = new();
    public List<SeasonPointsForCoinsConfig>? CoinToSeasonPointMap = [];

    /// <summary>
    /// True if the season is running according to both the device and the server. False if the server time is unknown (0).
    /// </summary>
    public bool IsSeasonRunningAt(long localTimeMs, long serverTimeMs) =>
        IsTimeWithinSeason(localTimeMs) && IsTimeWithinSeason(serverTimeMs);

    public int GetSeasonPointsForCoins(int coins)
    {
        if (CoinToSeasonPointMap is not { Count: > 0 } entries)
            return 0;
        var matchingEntry = entries.Find(entry => entry.MinCoin <= coins && coins <= entry.MaxCoin);
        if (matchingEntry != null)
            return matchingEntry.SeasonPoints;
        var lastEntry = entries[^1];
        return coins > lastEntry.MaxCoin ? lastEntry.SeasonPoints : 0;
    }

    private bool IsTimeWithinSeason(long timeMs) => StartTime <= timeMs && timeMs < EndTime;
}

/// <summary>The season points of tasks whose coin reward is within a range, including both ends.</summary>
public class SeasonPointsForCoinsConfig
{
    public int MinCoin;
    public int MaxCoin;
    public int SeasonPoints;
}
