namespace RibbonRoom;

/// <summary>The extra reward of a makeover task in the balance config.</summary>
public class MetaRewardConfig
{
    [RequiredContent("nobody gets it")]
    public int CharacterLevel;
    public int TaskNo;

    [RequiredContent("it pays nothing")]
    public GameMainReward? MetaCharacterReward;
}
