namespace RibbonRoom;

/// <summary>The config for rating the player's skill.</summary>
public class GlickoRatingConfig
{
    public List<RatingChangeFactorForPlayerLevelRange>? KFactorBuckets;
    public List<AssumedPlayerCountForLevelRange>? InitialUserBuckets;
    public int DefaultXpRating = 1000;
    public int DefaultTaskRating = 1000;
}

/// <summary>How strongly completing a level changes the player's rating. Applies to a range of levels, including both ends.</summary>
public class RatingChangeFactorForPlayerLevelRange
{
    public int MinLevel;
    public int MaxLevel;
    public int KFactor;
}

/// <summary>The number of players that the rating service assumes for a range of levels.</summary>
public class AssumedPlayerCountForLevelRange
{
    public int MinLevel;
    public int MaxLevel;
    public int InitialUserCount;
}
