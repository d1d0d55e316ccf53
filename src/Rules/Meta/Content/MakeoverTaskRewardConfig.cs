namespace RibbonRoom;

/// <summary>The extra reward of a makeover task in the balance config.</summary>
public class MakeoverTaskRewardConfig
{
    [RequiredContent("no makeover gives this reward")]
    public int CharacterLevel;
    public int TaskNo;

    [RequiredContent("the makeover task gives no reward")]
    public CombinedReward? MetaCharacterReward;
}
