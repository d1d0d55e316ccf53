namespace RibbonRoom;

/// <summary>The config of the difficulty rating.</summary>
public class GlickoRatingConfig
{
    public List<GlickoKFactorBucket>? KFactorBuckets;
    public List<GlickoInitialUserBucket>? InitialUserBuckets;
    public int DefaultXpRating = 1000;
    public int DefaultTaskRating = 1000;
}

/// <summary>How strongly a completed level changes the rating, for a range of levels. Both ends are included.</summary>
public class GlickoKFactorBucket
{
    public int MinLevel;
    public int MaxLevel;
    public int KFactor;
}

/// <summary>The number of players that the rating service assumes for a range of levels.</summary>
public class GlickoInitialUserBucket
{
    public int MinLevel;
    public int MaxLevel;
    public int InitialUserCount;
}
