namespace VevazAzovaz.TimedFeatures;

/// <summary>The seasons that the player has met.</summary>
public partial class SeasonPassEntity
{
    public List<SeasonPassItemEntity> Seasons = [];
    public bool IsSeasonPassScrollableSeen;

    public SeasonPassEntity() { }

    public SeasonPassEntity(bool init) { }
}

/// <summary>How far the player came in one season.</summary>
public partial class SeasonPassItemEntity
{
    public int ID;
    public bool IsFinished;
    public bool Removed;
    public int Point;
    public int Phase;
    public int WaitingPoint;
    public int WaitingPopupPoint;
    public List<int> ClaimedRegularPhases = [];
    public List<int> ClaimedPaidPhases = [];
    public bool IsPaid;
    public bool IsPaidSuper;
    public bool IsBonusBankFull;
    public bool IsOpenedBefore;
    public bool IsPaidAnimationWaiting;
    public bool AllRewardsClaimed;
    public bool IsFinishPopupShown;
}

/// <summary>The season in force, if there is one.</summary>
public partial class ActiveSeason
{
    public SeasonPassItemEntity? SeasonPassItemEntity { get; set; }

    public VeskModelSeasonPassItem? ActiveSeasonData { get; set; }

    public bool Available => SeasonPassItemEntity != null;

    public float GetPointMultiplier() => 1;
}
