namespace VevazAzovaz.RemoteConfig;

/// <summary>The seasons of the season pass.</summary>
public class VeskModelSeasonPassConfig : RemoteRecord<VeskModelSeasonPassConfig>
{
    protected override string Resource => "default_season_pass_config";

    public List<VeskModelSeasonPassItem> SeasonPasses = [];
}

/// <summary>One season.</summary>
public class VeskModelSeasonPassItem
{
    public int ID;
    public string AddressableLabel = "";
    public int MinimumLevel;
    public long StartTime;
    public long EndTime;
    public bool Enabled;
    public SeasonPassJsonData JsonData = new();
    public List<CoinToSeasonPointEntry> CoinToSeasonPointMap = [];

    public int GetSeasonPointsForCoin(int coin) =>
        CoinToSeasonPointMap.Find(entry => entry.MinCoin <= coin && coin <= entry.MaxCoin)?.SeasonPoints
        ?? (CoinToSeasonPointMap is [.., var last] && coin > last.MaxCoin ? last.SeasonPoints : 0);
}

/// <summary>The season points of tasks that pay a span of coins, both ends included.</summary>
public class CoinToSeasonPointEntry
{
    public int MinCoin;
    public int MaxCoin;
    public int SeasonPoints;
}

/// <summary>The track and rules of a season.</summary>
public class SeasonPassJsonData
{
    public bool SuperPassActive;
    public List<SeasonPassPhaseData> Phases = [];
    public SeasonPassPhaseData FreePhase = new();
    public int BonusBankTotalGem;
    public int BonusBankPerPhasePoint;
    public int BonusBankPhaseGainedGem;
    public float DefaultPointMultiplier;
    public float SuperPointMultiplier;
    public int SuperPointInitialReward;
}

/// <summary>One step of a season's track.</summary>
public class SeasonPassPhaseData
{
    public int PhaseID;
    public int TotalPoint;
    public EndlessTreasureOfferData? Reward;
    public EndlessTreasureOfferData? PaidReward;
    public bool IsBankPhase;
}
