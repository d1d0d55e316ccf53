namespace RibbonRoom;

/// <summary>The extra reward that the balance ties to one makeover task.</summary>
public class MetaRewardConfig
{
    [RequiredContent("nobody gets it")]
    public int CharacterLevel;
    public int TaskNo;

    [RequiredContent("it pays nothing")]
    public GameMainReward? MetaCharacterReward;
}
