namespace RibbonRoom;

/// <summary>The extra reward that the balance ties to one makeover task.</summary>
public class MetaRewardConfig
{
    public int CharacterLevel;
    public int TaskNo;
    public GameMainReward? MetaCharacterReward;
}
