namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>0 before the first tap.</summary>
    public int LuckyTapsUntilGem;
}
